#pragma once

#include "publisher/adverts/MarovoADPosition.h"
#include "publisher/session/MarovoMoveBehaviourSingleton.h"

#include <functional>

namespace Zephrun {

// Fetches and shows the adverts of one type. It asks the positions in the order of their ranks until one of
// them has an advert (a waterfall), and begins again after each advert. Every report of the SDK is about one
// position.
class MarovoADLogic : public MarovoBehaviour {
    REFLECTED
public:
    // Receives whether the player earned the reward, and the advert's position.
    using FinishAction = std::function<void(bool isEarned, const std::string& positionId)>;

    void Init() override;

    // --- Set by the configuration ---
    void AddADPosition(MarovoADPosition position) { MarovoADPositions.push_back(std::move(position)); }
    // Call this after the last position was added.
    void SortADPositionPriority();
    // Starts the search for an advert, unless it is running.
    void FetchAd();

    // --- Showing ---
    virtual bool IsADReady() const { return ADReady && m_state == ZNADStateEnum::adFetchSuccess; }
    // Returns false if there is no advert to show. OnAdFinshResult is then not called.
    virtual bool ShowAd();
    void SetAdFinshResult(FinishAction action) { OnAdFinshResult = std::move(action); }
    FinishAction OnAdFinshResult;

    void OnAdCallBack(const JsonTree& report);
    void ResetFetchTime();

protected:
    void OnFrame() override;

    // In seconds: how long a request may take, and the wait after no position had an advert.
    virtual float FetchTimeOut() const { return 20; }
    virtual float FetchAgainTime() const { return 20; }
    virtual void FethchAd(const MarovoADPosition& position) = 0;
    virtual void ShowAd(const MarovoADPosition& position) = 0;

    // The SDK's reports about the current position.
    virtual void AdFetchSuccess(float interval);
    virtual void AdShowSuccess(int32_t width, int32_t height);
    virtual void AdClose() { AdFinsh(m_report.IsComplete); }
    void AdFetchFail();
    void AdShowFail();
    virtual void AdFinsh(bool isEarned);

    const MarovoADPosition* CurrentPosition() const {
        return MarovoADPositions.empty() ? nullptr : &MarovoADPositions[CurrentAdIndex];
    }

    bool HaveADPos = false;
    bool ADReady = false; // an advert waits to be shown
    bool ADShow = false;  // an advert is on the screen, or was asked for
    ZNADStateEnum m_state = ZNADStateEnum::adNone;
    double CurrentTime = 0; // of the last successful request, in real time
    float WaitTime = 0;     // the interval of its position

private:
    enum class TimeOut { None, Fetch, Show };

    void ResetTimeOut(TimeOut guarded);
    void UpdateADTimeOut();
    void FethchNextAd();
    Routine WaitToFethchAd();
    MarovoADPosition* FindPosition(std::string_view id);

    std::vector<MarovoADPosition> MarovoADPositions;
    std::size_t CurrentAdIndex = 0;
    MarovoADState m_report; // of the last report
    RoutineHandle m_fetching;
    TimeOut m_timeOut = TimeOut::None;
    float CurrentofTimeOut = 0; // seconds that are left
};

} // namespace Zephrun
