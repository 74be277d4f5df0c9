#include "content/scoring/Dashing.h"
#include "platform/sound/AudioSource.h"
#include "presentation/sound/CommonAudio.h"
#include "profile/missions/Mission.h"
#include "profile/missions/MissionManager.h"
#include "shell/flow/PauseSystem.h"
#include "shell/settings/GlobalSettings.h"
#include "tests/RunTest.h"
#include "tests/SoundLog.h"
#include "ui/dialogs/ConfirmationButton.h"

namespace {

using namespace Zephrun;

class InterfaceSounds : public RunTest {
protected:
    using Names = SoundLog::Names;

    Names Started() { return m_sounds.Take("sounds/interface/"); }
    Names StartedByTapping(std::string_view button) {
        Started();
        Tap(button);
        WaitForPages();
        return Started();
    }
    Names StartedByTheResults() {
        PauseSystem::Instance()->RequestQuit();
        Started();
        WaitForResults();
        RunFor(2.5);
        return Started();
    }

    // Completing the mission would add its sounds and its page.
    static void KeepTheMissionOpen() {
        MissionManager::Instance()->GetCurrentMission(true)->m_NumericalTarget =
            std::numeric_limits<int32_t>::max();
    }

    SoundLog m_sounds;
};

TEST_F(InterfaceSounds, CommonSoundsOverlapAndReturnToTheirPool) {
    Start();
    CommonAudio& audio = *CommonAudio::Instance();
    const auto playing = [&] { return audio.Owner().GetAllInSubtree<AudioSource>().size(); };
    for (int i = 0; i < 12; ++i) audio.PlayClip(CommonAudio::AudioType::ButtonNegative);
    EXPECT_EQ(playing(), 10u);
    EXPECT_EQ(Started(), Names(10, "button_negative"));
    RunFor(audio.GetClip(CommonAudio::AudioType::ButtonNegative)->Length() + 0.05);
    EXPECT_EQ(playing(), 0u);
}

TEST_F(InterfaceSounds, EachStepFromTheSplashThroughAPauseSoundsOnce) {
    SetRoad(PlainRoad);
    Start();
    EXPECT_EQ(Started(), Names{});
    Back();
    WaitForPages();
    EXPECT_EQ(Started(), Names{"dialog"});
    EXPECT_EQ(StartedByTapping("cancel"), Names{"button_negative"});
    EXPECT_EQ(StartedByTapping("start"), Names{"button_positive"});
    StartRun();
    EXPECT_EQ(Started(), (Names{"button_positive", "swipe_in", "swipe_out"}));

    GlobalSettings::Instance()->ChangeMusicVolume(0); // the page then sets its switch from code
    EXPECT_EQ(StartedByTapping("pause"), Names{"button_positive"});
    EXPECT_EQ(StartedByTapping("showSettings"), Names{"button_positive"}) << "it hides itself";
    EXPECT_EQ(StartedByTapping("music"), Names{"toggle"});
    Scenes::FindFirst<ConfirmationButton>()->m_confirmRequired = true;
    EXPECT_EQ(StartedByTapping("quit"), (Names{"dialog", "button_negative"}))
        << "it does not wait for the answer";
    EXPECT_EQ(StartedByTapping("cancel"), Names{"button_negative"});
    Tap("resume");
    RunFor(2.5);
    EXPECT_EQ(Started(), (Names{"button_positive", "countdown", "countdown", "countdown", "countdown_go"}));
}

TEST_F(InterfaceSounds, TheBackKeySoundsOnceLikeTheButtonThatItReplaces) {
    SetRoad(PlainRoad);
    Start();
    TapAndWait("start");
    const auto startedByBackKey = [this] {
        Started();
        BackAndWait();
        return Started();
    };
    for (const char* const page : {"runners", "store", "settings", "achievements", "leaderboards", "goals"}) {
        TapAndWait(page);
        EXPECT_EQ(startedByBackKey(), Names{"button_negative"}) << page;
    }
    StartRun();
    EXPECT_EQ(startedByBackKey(), Names{"button_positive"});
    EXPECT_EQ(startedByBackKey().front(), "button_positive") << "before the countdown";
}

TEST_F(InterfaceSounds, TheHudAnnouncesTheComboAndTheDash) {
    StartOn(PlainRoad);
    KeepTheMissionOpen();
    Started();
    Dashing::Instance()->FillDashMeter();
    RunFor(0.5);
    EXPECT_EQ(Started(), Names{"dash_charged"});
    for (int i = 0; i < 2; ++i) {
        Scoring::AddScore(Scoring::ScoreCriteria::Hoop, 1);
        RunFor(0.2);
    }
    RunFor(10);
    EXPECT_EQ(Started(), (Names{"combo_step_1", "combo_step_2", "combo_paid"}));
}

TEST_F(InterfaceSounds, TheResultsTickUpToAChimeAndCelebrateOnlyARecord) {
    StartOn(PlainRoad);
    KeepTheMissionOpen();
    RunFor(8);
    Score().SetCurrentHeldRings(5);
    const Names first = StartedByTheResults();
    EXPECT_NEAR(std::ranges::count(first, "count_tick"), 20, 6);
    EXPECT_EQ(std::ranges::count(first, "count_end"), 1);
    EXPECT_EQ(std::ranges::count(first, "new_record"), 1);
    EXPECT_EQ(std::ranges::count(first, "ring_banked"), 5);

    StartRun();
    Names second = StartedByTheResults();
    std::erase(second, "count_tick");
    EXPECT_EQ(second, Names{"count_end"});
}

} // namespace
