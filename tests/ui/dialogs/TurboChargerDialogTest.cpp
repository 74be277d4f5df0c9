#include "core/time/PQTime.h"
#include "profile/PlayerState.h"
#include "profile/PlayerStateManager.h"
#include "tests/GameTest.h"
#include "tests/SoundLog.h"
#include "ui/stacks/DialogSystem.h"

namespace {

using namespace Zephrun;

class TurboChargerDialogTest : public GameTest {
protected:
    void Open() {
        TapAndWait("start");
        TapAndWait("turbo");
        EXPECT_EQ(DialogSystem::Instance()->CurrentPageID(), DialogPageIdentifier::turbo_charger);
    }
    // Watches the next advert to its end, or closes it after a second.
    void WatchAdvert(bool toItsEnd = true) {
        RunUntil([] { return IsVisible("watchVideo"); }, 60);
        Tap("watchVideo");
        RunFor(1);
        if (toItsEnd)
            RunFor(2.2);
        else
            Tap("no");
        RunFor(0.5);
    }
    static float Bonus() { return PlayerState::Instance()->TurboChargeAdditionalMultiplier; }
    static bool Shows(std::string_view text) {
        return ScreenText().find("|" + std::string(text) + "|") != std::string::npos;
    }
};

TEST_F(TurboChargerDialogTest, EachWatchedAdvertStartsTheTurboAgain) {
    Start();
    SetFullTeam();
    Open();
    Photograph("build/turbo_offer.png");
    WatchAdvert(false);
    EXPECT_EQ(Bonus(), 0) << "it was closed early";
    EXPECT_TRUE(Shows("x?"));

    SoundLog sounds;
    WatchAdvert();
    EXPECT_EQ(sounds.Take("sounds/interface/prize_").size(), 1u);
    EXPECT_TRUE(Shows("+2") && Shows("x1") && Shows("x3") && Shows("00:59:59")) << ScreenText();
    Photograph("build/turbo_waiting.png");
    EXPECT_TRUE(IsVisible("waiting")) << "the next advert is not ready yet";

    WatchAdvert();
    EXPECT_EQ(Bonus(), 3) << "the first prizes rise";
    EXPECT_TRUE(Shows("00:59:59")) << "the hour starts again";
    RunUntil([] { return IsVisible("watchVideo"); }, 60);
    Photograph("build/turbo_again.png");
    WatchAdvert();
    Photograph("build/turbo_best.png");
    EXPECT_TRUE(Shows("+5") && !IsVisible("watchVideo")) << "there is no better prize";
    Tap("best");
    WaitForPages();
    EXPECT_TRUE(DialogSystem::Instance()->Empty());
    Photograph("build/turbo_landing.png");
}

TEST_F(TurboChargerDialogTest, TheTurboSurvivesARestartAndEndsAfterAnHour) {
    SetSetting("publisher.advert", "yes");
    Start();
    Open();
    WatchAdvert();
    Restart();
    Open();
    EXPECT_TRUE(Shows("+2"));
    // Opening the dialog completes its phase of the tutorial, which is uploaded.
    RunUntil([] { return !PlayerStateManager::Instance()->HasTransactionsPending(); });
    CountAllocations(5); // in ten seconds, the countdown draws each digit for the first time
    EXPECT_LE(CountAllocations(2), 2) << "a text for each second of the countdown";
    PQTime::UpdateTimeFromTrustedSource((Time::UtcNow() + std::chrono::minutes(59)).ToUnixMilliseconds(),
                                        true);
    RunFor(0.5);
    EXPECT_TRUE(Shows("+2"));
    RunFor(61);
    EXPECT_TRUE(Shows("x?") && !Shows("+2")) << ScreenText();
    Back();
    WaitForPages();
    EXPECT_TRUE(DialogSystem::Instance()->Empty());
}

TEST_F(TurboChargerDialogTest, OnlyWaitsAFewSecondsForAnAdvert) {
    SetSetting("publisher.advert", "none");
    Start();
    Open();
    RunFor(2);
    EXPECT_TRUE(IsVisible("waiting") && !IsVisible("watchVideo"));
    RunFor(4);
    EXPECT_TRUE(IsVisible("unavailable") && !IsVisible("waiting"));
    Photograph("build/turbo_no_advert.png");
    TapAndWait("close");
    EXPECT_TRUE(IsVisible("turbo"));
}

} // namespace
