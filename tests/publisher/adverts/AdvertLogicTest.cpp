#include "core/time/PQTime.h"
#include "platform/text/Format.h"
#include "publisher/adverts/MarovoADBannerLogic.h"
#include "publisher/adverts/MarovoADInterstitialLogic.h"
#include "publisher/adverts/MarovoADRewardLogic.h"
#include "publisher/adverts/MarovoSDKAD.h"
#include "publisher/bridge/ZNSDK.h"
#include "tests/platform/EngineTest.h"

namespace {

using namespace Zephrun;

// Fixture for the adverts with a fake Java side that records every call and answers none.
class AdvertLogic : public EngineTest {
protected:
    AdvertLogic() {
        Register(JavaObject([this](std::string_view method, std::span<const JavaValue> values) {
            m_calls += method;
            for (const JavaValue& value : values) {
                const auto* const text = std::get_if<std::string>(&value);
                const auto* const flag = std::get_if<bool>(&value);
                m_calls += " " + (text ? *text : ToText(flag ? *flag : std::get<int32_t>(value)));
            }
            m_calls += "|";
            return JavaValue();
        }));
        ZNSDK::Instance().Init();
        MarovoSDKAD::Instance().InitData();
        Calls();
    }
    ~AdvertLogic() override { Register({}); }

    static void Register(JavaObject object) {
        JavaClass::Register("com.marovoplay.vessaCall.VessaCallImpl", "vessaCall", std::move(object));
    }
    std::string Calls() { return std::exchange(m_calls, {}); }
    void Receive(std::string message, std::string text) {
        m_engine.PostMessage("ZNSdk", std::move(message), std::move(text));
        RunFrames(2);
    }
    // `positions` are JSON, and `more` has the answer's other members.
    void Configure(std::string positions, const std::string& more = "") {
        for (std::size_t i = 0; (i = positions.find('"', i)) != std::string::npos; i += 2)
            positions.insert(i, "\\");
        Receive("load_ad_config_success",
                R"({"message":"success","data":[{"end_time":4102444800,"ad_position":"{)" + positions +
                    R"(}"}])" + more + "}");
    }
    void Report(const std::string& type, const std::string& position, const std::string& status,
                const std::string& more = "") {
        Receive("adStatus", R"({"ad_type":")" + type + R"(","ad_position_id":")" + position +
                                R"(","ad_status":")" + status + "\"" + more + "}");
    }
    void Wait(float seconds) { RunFrames(static_cast<int>(seconds * 60)); }

    std::string m_calls;
};

TEST_F(AdvertLogic, AsksThePositionsByRankAndRetriesAfterTheirInterval) {
    Configure(
        R"("a":{"ad_type":1,"channel_ad":"A","sub_type":1},"b":{"ad_type":"1","channel_ad":"B","sub_type":"2"},)"
        R"("c":{"ad_type":1,"channel_ad":"C","sub_type":3},"bad1":{"ad_type":5,"channel_ad":"X","sub_type":1},)"
        R"("bad2":{"ad_type":1,"channel_ad":"","sub_type":1},"bad3":{"ad_type":1,"channel_ad":"X","sub_type":0})",
        R"(,"priority_configs":[{"ad_type":1,"priority":[{"sort":2,"sub_type":1},{"sort":2,"sub_type":2},)"
        R"({"sort":5,"sub_type":3},{"sort":1,"sub_type":3}]}],)"
        R"("interval_configs":[{"ad_position":"c","interval":30},{"ad_position":"c","interval":90},{"ad_position":"b"}])");
    MarovoADRewardLogic& adverts = MarovoADRewardLogic::Instance();
    adverts.FetchAd();
    EXPECT_EQ(Calls(), "fetchRewardAd c C|");
    Report("reward", "c", "adFetchFail");
    EXPECT_EQ(Calls(), "fetchRewardAd b B|") << "the exchange sort reverses equal ranks";
    Wait(31);
    EXPECT_EQ(Calls(), "fetchRewardAd a A|") << "no answer counts as a failure";
    Report("reward", "a", "adFetchFail");
    Wait(25);
    EXPECT_EQ(Calls(), "") << "no interval has passed yet";
    Wait(10);
    EXPECT_EQ(Calls(), "fetchRewardAd b B|") << "60 s is the default, and c waits for 90 s";
    Report("reward", "b", "adFetchSuccess");
    EXPECT_TRUE(adverts.IsADReady());
}

TEST_F(AdvertLogic, TellsWhetherTheRewardWasEarned) {
    Configure(R"("a":{"ad_type":1,"channel_ad":"A","sub_type":1})",
              R"(,"interval_configs":[{"ad_position":"a","interval":0}])");
    MarovoADRewardLogic& adverts = MarovoADRewardLogic::Instance();
    std::string results;
    adverts.SetAdFinshResult([&](bool isEarned, const std::string& position) {
        results += (isEarned ? "earned " : "lost ") + position + "|";
    });
    EXPECT_FALSE(adverts.ShowAd());
    adverts.FetchAd();
    struct Case {
        std::string Status;
        std::string Result;
        std::string More;
    };
    for (const auto& [status, result, more] : {Case{"adClose", "earned a|", R"(,"is_complete":"True")"},
                                               Case{"adClose", "lost a|", R"(,"is_complete":1)"},
                                               Case{"adShowFail", "lost a|", R"(,"is_complete":true)"}}) {
        Report("reward", "a", "adFetchSuccess");
        EXPECT_TRUE(adverts.IsADReady() && adverts.ShowAd() && !adverts.IsADReady());
        EXPECT_EQ(Calls(), "fetchRewardAd a A|showRewardAd a|");
        Report("reward", "a", "adShowSuccess");
        Wait(60);
        EXPECT_EQ(std::exchange(results, {}), "") << "a long advert";
        Report("reward", "a", status, more);
        EXPECT_EQ(std::exchange(results, {}), result);
    }
    // Without any report, the advert counts as lost.
    Report("reward", "a", "adFetchSuccess");
    adverts.ShowAd();
    Wait(9);
    EXPECT_EQ(results, "");
    Wait(2);
    EXPECT_EQ(results, "lost a|");
    Report("reward", "a", "adFetchSuccess");
    EXPECT_TRUE(adverts.IsADReady());
}

TEST_F(AdvertLogic, CampaignsRunByTheServersTime) {
    PQTime::UpdateTimeFromTrustedSource(1'800'000'000'000, true);
    Time::SetWallClock(DateTime::FromUnixMilliseconds(4'200'000'000'000));
    Configure(R"("a":{"ad_type":1,"channel_ad":"A","sub_type":1})");
    MarovoADRewardLogic::Instance().FetchAd();
    EXPECT_EQ(Calls(), "fetchRewardAd a A|");
}

TEST_F(AdvertLogic, LateReportsDoNotBlockTheNextAdvert) {
    Configure(R"("a":{"ad_type":1,"channel_ad":"A","sub_type":1})");
    MarovoADRewardLogic& adverts = MarovoADRewardLogic::Instance();
    adverts.FetchAd();
    Wait(31); // no answer, so the search waits for the next request
    Report("reward", "a", "adFetchSuccess");
    for (const char* late : {"adShowCmplete", "adClick", "adLoaded"}) Report("reward", "a", late);
    EXPECT_TRUE(adverts.IsADReady() && adverts.ShowAd());
    Report("reward", "a", "adShowSuccess");
    Wait(60);
    EXPECT_EQ(Calls(), "fetchRewardAd a A|showRewardAd a|") << "nothing is requested during an advert";
    Report("reward", "a", "adClose");
    Report("reward", "a", "adFetchSuccess");
    Report("reward", "a", "adClose");
    EXPECT_FALSE(adverts.IsADReady()) << "the second report has ended the next advert too";
}

TEST_F(AdvertLogic, AnInterstitialWaitsForItsInterval) {
    Configure(R"("a":{"ad_type":3,"channel_ad":"A","sub_type":7})",
              R"(,"priority_configs":[{"ad_type":3,"priority":[{"sort":1,"sub_type":7}]}])");
    MarovoADInterstitialLogic& adverts = MarovoADInterstitialLogic::Instance();
    adverts.FetchAd();
    Report("interstitial", "a", "adFetchSuccess");
    Wait(59);
    EXPECT_FALSE(adverts.IsADReady());
    Wait(1.1f);
    EXPECT_TRUE(adverts.IsADReady() && adverts.ShowAd());
    EXPECT_EQ(Calls(), "fetchInterAd a A 7|showInterAd a 7|");
}

TEST_F(AdvertLogic, ABannerIsShownHiddenAndReplaced) {
    Configure(R"("a":{"ad_type":2,"channel_ad":"A","sub_type":1})",
              R"(,"interval_configs":[{"ad_position":"a","interval":20}])");
    MarovoADBannerLogic& banner = MarovoADBannerLogic::Instance();
    std::string sizes;
    banner.AddAdBannerSizeCallBack(
        [&](int32_t width, int32_t height) { sizes += ToText(width) + "x" + ToText(height) + "|"; });
    banner.SetAutoRefresh(true);
    banner.SetBannerSize(true, 1024, 200);
    banner.SetAdEnable(true);
    banner.SetAdEnable(true);
    banner.FetchAd();
    Report("banner", "a", "adFetchSuccess");
    Wait(30);
    EXPECT_EQ(Calls(), "fetchBannerAd a A 1024 200|showBannerAd 2 a|");
    Report("banner", "a", "adShowSuccess", R"(,"ad_view_config":"{\"width\":900,\"height\":8}")");
    banner.SetAdEnable(false);
    EXPECT_EQ(std::exchange(sizes, {}), "900x100|0x0|");
    banner.SetAdEnable(true);
    EXPECT_EQ(std::exchange(sizes, {}), "900x100|");
    Calls();
    Report("banner", "a", "adClose");
    Wait(21);
    EXPECT_EQ(Calls(), "fetchBannerAd a A 1024 200|");
    Report("banner", "a", "adFetchSuccess");
    EXPECT_EQ(Calls(), "showBannerAd 2 a|");
}

TEST_F(AdvertLogic, AFailedConfigurationIsRequestedAgainFiveTimes) {
    const char* const answers[] = {R"({"message":"Success","data":[{}]})",
                                   R"({"message":"success","data":[]})",
                                   R"({"message":"success","data":[{}],"priority_configs":{}})", "no JSON"};
    for (const char* answer : answers) {
        Receive("load_ad_config_success", answer);
        Wait(59);
        EXPECT_EQ(Calls(), "") << answer;
        Wait(2);
        EXPECT_EQ(Calls(), "initAd 1|") << answer;
    }
    for (const char* request : {"initAd 1|", ""}) {
        Receive("load_ad_config_fail", "");
        Wait(61);
        EXPECT_EQ(Calls(), request);
    }
}

} // namespace
