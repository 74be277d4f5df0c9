/*
 * Follows the start-up from the launch to the first page and beyond, including failed logins,
 * log-outs, profile resets and a killed process. The fixture launches the game in its constructor,
 * so each test begins with a game that is still loading and can step in before the login or the
 * load. WaitForFirstPage carries the game to its first page and measures the time, which most of
 * the limits here refer to.
 */
#include "core/events/PQEventDispatch.h"
#include "core/save/PQPropertyStore.h"
#include "platform/files/Files.h"
#include "profile/PlayerStateManager.h"
#include "profile/PlayerStateWriter.h"
#include "publisher/session/MarovoPlugin.h"
#include "runner/character/Team.h"
#include "tests/GameTest.h"
#include "track/builder/TracksManager.h"
#include "ui/stacks/DialogSystem.h"
#include "ui/stacks/MenuSystem.h"

#include <csignal>

namespace {

using namespace Zephrun;

// Records the events that the start-up raises.
class BootRecorder : public Component {
    REFLECTED
public:
    std::string m_events;

protected:
    void OnStart() override {
        // An event reaches the method named Event_ plus the event's name. Recording another one
        // takes an entry here, such a method and its name in DESCRIBE.
        for (const BusEventInfo& event : {BusEventInfo(EventNames::PlayerStateLoadComplete),
                                          BusEventInfo(EventNames::InitialGameLoadCompletePreGui),
                                          BusEventInfo(EventNames::InitialGameLoadComplete),
                                          BusEventInfo(EventNames::LegalAccessGranted)}) {
            PQEventDispatch::RegisterInterest(event, this);
        }
    }

private:
    void Event_PlayerStateLoadComplete(PlayerState&) { m_events += "profile "; }
    void Event_InitialGameLoadCompletePreGui() { m_events += "save "; }
    void Event_InitialGameLoadComplete() { m_events += "pages "; }
    void Event_LegalAccessGranted() { m_events += "legal "; }
};
DESCRIBE(BootRecorder, Component, Event_PlayerStateLoadComplete, Event_InitialGameLoadCompletePreGui,
         Event_InitialGameLoadComplete, Event_LegalAccessGranted)

class Boot : public GameTest {
protected:
    Boot() { Launch(); }

    // Returns the seconds from the launch until the first page opened.
    double WaitForFirstPage() {
        RunUntil([] { return MarovoPlugin::Instance().IsInitFinish(); });
        // Taken before the pages settle, so that their opening animation does not count.
        const double seconds = Time::Real();
        WaitForPages();
        return seconds;
    }
};

TEST_F(Boot, OpensTheFirstPageAfterSevenSeconds) {
    // Must exist before the events are raised, because it only registers for them when it starts.
    BootRecorder& recorder = Object::Make("recorder").Add<BootRecorder>();
    RunFor(4);
    // The four characters take three bytes each in UTF-8. Cutting the text after 12 bytes drops
    // the moving dots behind the word.
    EXPECT_EQ(VisibleTexts().back().substr(0, 12), "正在加载");
    EXPECT_EQ(VisibleTexts().size(), 2u) << "a tip stands below the word";
    const double seconds = WaitForFirstPage();
    EXPECT_GE(seconds, 7);
    EXPECT_LT(seconds, 7.5);
    EXPECT_EQ(recorder.m_events, "profile save pages legal ");
    EXPECT_EQ(VisibleTexts(), std::vector<std::string>{"开始"});
}

TEST_F(Boot, BuildsTheStartOfTheTrackAndRebuildsItAfterAReset) {
    RunUntil([] { return MarovoPlugin::Instance().IsInitFinish(); });
    TracksManager& builder = *TracksManager::Instance();
    // The reset at the end of the first round puts the track back to not ready, so the second
    // round checks the rebuilding with the same expectations.
    for (int build = 0; build < 2; ++build) {
        EXPECT_FALSE(builder.IsReadyForRun());
        RunUntil([&] { return builder.IsReadyForRun(); }, 2);
        EXPECT_EQ(builder.GetTrack(Track::Type::Main)->TrackLength(), 9);
        builder.ResetTrack(0, {}, true);
    }
}

TEST_F(Boot, OffersTheLoginAgainWhenItFails) {
    SetSetting("publisher.login", "error");
    // Well past the 7 seconds of a normal start, so only the failed login can be holding back the
    // page.
    RunFor(10);
    EXPECT_FALSE(MarovoPlugin::Instance().IsInitFinish());
    Tap("again");
    // The 10 seconds above are included, so the page has to follow the tap within one second.
    EXPECT_LT(WaitForFirstPage(), 11);
}

TEST_F(Boot, OffersTheLoginAgainAfterTheStartButNotDuringARun) {
    WaitForFirstPage();
    StartRun();
    // The login fails in the middle of a run, where its panel must not appear.
    GameEngine().PostMessage("ZNSdk", "loginError", "");
    RunFor(0.5);
    EXPECT_FALSE(IsVisible("again"));
    Team::RunningCharacter()->KillPlayer();
    // Taps through the pages after the run, whatever their number, until the question about
    // reminders appears.
    RunUntil([this] {
        if (IsVisible("continue")) Tap("continue");
        return IsVisible("cancel"); // in the question about reminders
    });
    WaitForPages();
    // The login panel also waits until this question has been answered.
    EXPECT_FALSE(IsVisible("again"));
    TapAndWait("cancel");
    RunFor(1);
    // The panel takes this tap, so the page stays the same. Once the panel is gone, the same tap
    // opens the store.
    TapAndWait("store");
    EXPECT_EQ(MenuSystem::Instance()->CurrentPageID(), MenuPageIdentifier::landing) << "the panel covers it";
    TapAndWait("again");
    EXPECT_FALSE(IsVisible("again"));
    TapAndWait("store");
    EXPECT_EQ(MenuSystem::Instance()->CurrentPageID(), MenuPageIdentifier::ringstore);
}

TEST_F(Boot, ALogOutOpensItsDialogAndEndsTheGameTwoSecondsLater) {
    WaitForFirstPage();
    GameEngine().PostMessage("ZNSdk", "logoutSuccess", "");
    RunFor(1);
    EXPECT_EQ(VisibleTexts().back(), "你已退出登录，游戏即将关闭。");
    // Neither the back key nor closing the page may cancel the end of the game or bring it
    // forward. It is not quitting at 1.9 seconds after the message, but it is at 2.1.
    Back();
    DialogSystem::Instance()->CurrentPage()->Close();
    RunFor(0.9);
    EXPECT_FALSE(GameEngine().IsQuitting());
    RunFor(0.2);
    EXPECT_TRUE(GameEngine().IsQuitting());
}

TEST_F(Boot, SucceedsWithAnUnwritableDataFolder) {
    // Nothing can be created under /proc, not even by root, so each attempt to write fails.
    Files::SetDataFolder("/proc/nothing");
    EXPECT_LT(WaitForFirstPage(), 7.5);
    // Stopping first lets errors from the shutdown be collected too. An error that does not name
    // the folder has another cause and fails the test.
    Stop();
    for (const std::string& error : TakeErrors()) EXPECT_NE(error.find("/proc/nothing"), error.npos) << error;
}

TEST_F(Boot, QuittingBeforeTheLoadWritesNoSave) {
    RunFor(5);
    // The profile is not loaded yet, so a save written on hiding, showing or quitting would hold
    // none of the player's data.
    for (const bool isHidden : {true, false}) {
        SetHidden(isHidden);
        RunFrame();
    }
    GameEngine().Quit();
    for (const std::string& file : Files::List(DataFolder().Path()))
        EXPECT_EQ(file.find("save"), std::string::npos);
}

// The first start is a child process, which runs this test again up to EXPECT_EXIT.
TEST_F(Boot, AKilledGameComesBackWithItsLastCommit) {
    // In this style the child starts the test program anew and runs this test from its beginning,
    // instead of continuing as a fork.
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    constexpr const char* sharedFolder = "ZEPHRUN_TEST_SAVES";
    // The parent sets the variable and the child inherits it. Without overwriting, the child's own
    // call changes nothing, so both processes use the parent's folder for their saves.
    setenv(sharedFolder, DataFolder().Path().c_str(), /*overwrite*/ 0);
    Files::SetDataFolder(getenv(sharedFolder));

    const auto startGame = [&] {
        WaitForFirstPage();
        Tap("start");
        WaitForPages();
    };
    const auto balances = [] { // and the player's level
        std::string numbers;
        for (const std::string& text : VisibleTexts()) {
            // Accepts texts made up of digits and commas, so "1,234" becomes <1,234> while words
            // are left out.
            if (text.find_first_not_of("0123456789,") == text.npos) numbers += "<" + text + ">";
        }
        return numbers;
    };
    const auto playAndGetKilled = [&] {
        startGame();
        const std::string atFirst = balances();
        // Leaves 60 - 15 = 45 of the first currency and 1,234 rings. Dispose ends the transaction,
        // and this is the state that must survive.
        PlayerStateWriter purchase("Purchase");
        purchase.PlayerState.AddPurchasedKorrinRings(60);
        purchase.PlayerState.SpendKorrinRings(15);
        purchase.PlayerState.AddRings(1234);
        purchase.Dispose();
        RunFor(0.6); // the balances count up
        std::cerr << "shows " << atFirst << " then " << balances() << ".";

        // Would spend the remaining 45, but is never disposed. If any of it reached the save, the
        // second start would show 0 instead of 45.
        PlayerStateWriter unfinished("Another purchase");
        unfinished.PlayerState.SpendKorrinRings(45);
        RunFrame();
        // SIGKILL cannot be caught, so neither destructors nor quit handlers get a chance to save.
        std::raise(SIGKILL);
    };
    // The killed process cannot delete its test folders, so it creates them inside this test's folder.
    const std::string temporary = std::filesystem::temp_directory_path();
    setenv("TMPDIR", DataFolder().Path().c_str(), /*overwrite*/ 1);
    // The child's error output is matched as a regular expression, hence the escaped full stop. It
    // proves that the child began with an empty profile and reached the new balances.
    EXPECT_EXIT(playAndGetKilled(), testing::KilledBySignal(SIGKILL),
                "shows <0><0><1> then <1,234><45><1>\\.");
    setenv("TMPDIR", temporary.c_str(), /*overwrite*/ 1);
    // A value left behind would send a repetition of this test to the old folder, because the call
    // above does not overwrite it.
    unsetenv(sharedFolder);

    // The parent's game has not run on since its launch, so it loads only now and finds what the
    // child saved.
    startGame();
    EXPECT_EQ(balances(), "<1,234><45><1>");
}

TEST_F(Boot, ClearingThePlayersDataLeadsBackToTheFirstPage) {
    WaitForFirstPage();
    Tap("start");
    {
        // The writer's scope ends the transaction, so the rings belong to the profile before it is
        // cleared.
        PlayerStateWriter writer("Found on the road");
        writer.PlayerState.AddRings(1234);
    }
    WaitForPages();
    PlayerStateManager::Instance()->DebugClearEntirePlayerState();
    WaitForPages();
    EXPECT_EQ(PlayerState::Instance()->Rings, 1); // the reset grants one ring
    EXPECT_EQ(VisibleTexts(), std::vector<std::string>{"开始"});
}

// A save from another generation resets the profile during the boot, as this test does.
TEST_F(Boot, AProfileResetDuringTheBootDelaysNothing) {
    // The profile's first appearance is the earliest moment at which it can be reset.
    RunUntil([] { return PlayerState::Instance() != nullptr; });
    PlayerStateManager::Instance()->DebugClearEntirePlayerState();
    EXPECT_LT(WaitForFirstPage(), 7.5);
    EXPECT_EQ(VisibleTexts(), std::vector<std::string>{"开始"});
    // Goes one page further, to show that the game is still usable after the early reset.
    Tap("start");
    WaitForPages();
    EXPECT_EQ(MenuSystem::Instance()->CurrentPageID(), MenuPageIdentifier::landing);
}

} // namespace
