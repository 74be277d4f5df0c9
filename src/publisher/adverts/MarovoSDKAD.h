#pragma once

#include "publisher/adverts/MarovoADPosition.h"
#include "publisher/session/MarovoMoveBehaviourSingleton.h"

#include <map>

namespace Zephrun {

// Loads the advert configuration after the login, starts the search for adverts and passes the SDK's reports
// on to the logic of their type.
class MarovoSDKAD : public MarovoMoveBehaviourSingleton<MarovoSDKAD> {
    REFLECTED
public:
    void Init() override;
    void InitData() override;

    // Fetches the first rewarded advert as soon as the configuration is loaded. The others wait until the
    // player has played for some minutes, and never come in the first session. `waitTime` is the time between
    // two checks, in seconds.
    void StartToFetchAd(bool haveBanner, bool haveInterstitial, bool haveReward, float waitTime, bool banner,
                        int32_t bannerWidth, int32_t bannerHeight) {
        StartRoutine(StartFetch(haveBanner, haveInterstitial, haveReward, waitTime, banner, bannerWidth,
                                bannerHeight));
    }

    // The SDK's answers.
    void OnLoadAdSuccess(const std::string& message);
    void OnLoadAdFail(const std::string& message);
    void OnAdCallBack(const std::string& message);

private:
    // The content of the configuration, before it is given to the logics.
    struct Configuration {
        std::vector<MarovoADPosition> Positions;
        std::map<std::pair<int32_t, int32_t>, int32_t> Priorities; // ranks, by advert type and sub type
        std::map<std::string, int32_t, std::less<>> Intervals;     // seconds, by position
    };

    Routine StartFetch(bool haveBanner, bool haveInterstitial, bool haveReward, float waitTime, bool banner,
                       int32_t bannerWidth, int32_t bannerHeight);
    void RequestConfiguration();
    static std::optional<Configuration> ReadConfiguration(const std::string& message);
    static void ReadPositions(const JsonTree& entry, Configuration& configuration);
    static void ReadPriorities(const JsonTree& list, Configuration& configuration);
    static void ReadIntervals(const JsonTree& list, Configuration& configuration);
    static void UpdataADPosition(Configuration configuration);
    Routine WaitToLogin();

    bool InitOnces = true;
    bool AdInit = false; // the configuration is loaded
    int32_t AdLoadAgainTimes = 5;
};

} // namespace Zephrun
