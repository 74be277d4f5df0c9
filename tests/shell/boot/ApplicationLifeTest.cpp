/*
 * Takes the whole game through its life: start-up, failed starts, damaged saves, log-out and
 * quitting. Tests that need other data or settings change them before the launch or start that
 * reads them. They then let game time pass and look at the loaded scenes, the visible texts, the
 * recorded calls or the property store. ApplicationLife holds the shared helpers, and
 * LifeCycleRecorder logs the calls that a system receives, in their order.
 */
#include "analytics/SessionTracker.h"
#include "core/events/PQEventDispatch.h"
#include "core/save/PQPropertyStore.h"
#include "core/systems/ProcessManager.h"
#include "platform/files/Files.h"
#include "platform/interface/Image.h"
#include "platform/interface/Text.h"
#include "platform/particles/ParticleSystem.h"
#include "profile/PlayerStateWriter.h"
#include "profile/characters/CharacterUnLocks.h"
#include "publisher/payments/MarovoSDKPay.h"
#include "publisher/plugin/PQPluginController.h"
#include "publisher/session/MarovoPlugin.h"
#include "screens/team/CharacterSelectPage.h"
#include "shell/boot/EntryPoint.h"
#include "shell/settings/GlobalSettings.h"
#include "tests/GameTest.h"

namespace {

using namespace Zephrun;

// Like the game's managers, this system has a quit handler that removes itself.
class LifeCycleRecorder : public Component, public ISystem {
    REFLECTED
public:
    void ProcessSystemAction(SystemAction action, ISystemActionContext*) override {
        // The action's value is the index, so these names must stand in the order of the
        // SystemAction enumeration. The space after each name separates the calls in the log.
        constexpr const char* names[] = {"Configure ", "Initialise ", "Shutdown ", "AppInitialise ",
                                         "AppShutdown "};
        m_calls += names[static_cast<int>(action)];
    }
    void Flush() {
        // The handler leaves the event while the event is being raised, which must not make the
        // event skip the handlers after it.
        PQPluginController::OnGameApplicationQuit() -= {this, &LifeCycleRecorder::Flush};
        m_calls += "flush ";
    }

    std::string m_calls;
};
DESCRIBE(LifeCycleRecorder, Component)

class ApplicationLife : public GameTest {
protected:
    ApplicationLife() { SetFrameRate(10); } // these tests mostly wait

    void LaunchAndRunFor(double seconds) {
        Launch();
        RunFor(seconds);
    }
    void ExpectFailedStart(std::string_view place) {
        EXPECT_THROW(Start(), Error);
        const std::vector<std::string> errors = TakeErrors();
        // Exactly one error may be reported. The assertion also keeps the next line from reading
        // an empty list.
        ASSERT_EQ(errors.size(), 1u) << testing::PrintToString(errors);
        EXPECT_NE(errors[0].find(place), std::string::npos) << errors[0];
    }
    static bool HasPage() { return MarovoPlugin::Instance().IsInitFinish(); }
};

// The parameter is an entry mode together with the scenes which that mode leaves out.
class StartUpModes : public ApplicationLife,
                     public testing::WithParamInterface<std::pair<std::string, std::vector<std::string>>> {};

TEST_P(StartUpModes, LoadTheirScenesInOrderAfterTheLogin) {
    const auto& [mode, leftOut] = GetParam();
    std::vector<std::string> expected{"s_boot",    "s_common",   "s_tracks",
                                      "s_sprites", "s_vendor",   "s_gui",
                                      "s_game",    "s_missions", "s_daily_login_bonuses",
                                      "s_prizes"};
    // Empty scenes keep the game's own content out of this test. The scenes that the mode leaves
    // out are replaced too, so one that is loaded by mistake still appears in the list.
    for (const std::string& scene : expected) ReplaceData("scenes/" + scene + ".xml", "<scene/>");
    for (const std::string& scene : leftOut) std::erase(expected, scene);
    ReplaceData("scenes/start.xml", "<scene><object><PQLanguageStrings/><EntryPoint m_entryMode='" + mode +
                                        "'/></object></scene>");
    const auto loaded = [] {
        std::vector<std::string> names;
        for (const auto& scene : Scenes::All()) {
            // The prefix keeps the start scene out of the comparison.
            if (scene->Name().starts_with("s_")) names.push_back(scene->Name());
        }
        return names;
    };

    // The two waits enclose the moment of loading: nothing is loaded after 3 seconds, and the
    // complete list is there after 3.6.
    LaunchAndRunFor(3);
    EXPECT_TRUE(loaded().empty());
    EXPECT_FALSE(EntryPoint::LoadingComplete());
    RunFor(0.6);
    EXPECT_EQ(loaded(), expected);
    EXPECT_TRUE(EntryPoint::LoadingComplete());
}

INSTANTIATE_TEST_SUITE_P(Each, StartUpModes,
                         testing::ValuesIn(std::vector<StartUpModes::ParamType>{
                             {"GuiPage", {}},
                             {"Common", {"s_common"}},
                             {"Game", {"s_game"}},
                             {"UI", {"s_gui"}},
                             {"Boot", {"s_boot"}},
                             {"Editor", {"s_tracks", "s_game"}}}));

TEST_F(ApplicationLife, TheBootScreenAnimatesItsDotsUntilTheAgeRatingIsHidden) {
    LaunchAndRunFor(1);
    // The age rating holds back the first page. Otherwise the page would open during the 7 seconds
    // of the loop below.
    EntryPoint::Instance()->ShowAgeContent();
    std::string dots;
    for (int frame = 0; frame < 70; ++frame) {
        RunFor(0.1);
        if (VisibleTexts().empty()) continue;
        const char count = char('0' + std::ranges::count(VisibleTexts().back(), '.'));
        // Adds a digit only when the number of dots changes, so frames showing 0, 0, 1, 1, 2 dots
        // give "012".
        if (!dots.ends_with(count)) dots += count;
    }
    // The dots grow from none to three and start again. Later rounds are cut off, since their
    // number depends on the length of the loop.
    EXPECT_EQ(dots.substr(0, 7), "0123401");
    EXPECT_GT(Scenes::FindObject("progress/leaves")->Get<ParticleSystem>()->ParticleCount(), 0);
    EXPECT_FALSE(Scenes::FindObject("EntryPoint/greeting")->IsActive()) << "the boot screen covers it";
    EXPECT_FALSE(HasPage());
    EntryPoint::Instance()->HideAgeContent();
    RunFor(0.3);
    EXPECT_TRUE(HasPage());
}

TEST_F(ApplicationLife, TheEntryPointReplacesTheMaterialsOfItsFirstImageAndText) {
    ReplaceData("scenes/start.xml", R"(<scene><object>
        <EntryPoint m_replacementUIShader="greyscale" m_replacementFontShader="chevrons"/>
        <canvas><image/><image/><text/></canvas>
    </object></scene>)");
    LaunchAndRunFor(0.1);
    const std::vector<Image*> images = Scenes::FindAll<Image>();
    // Two images are needed: the second one proves that only the first gets the new material.
    ASSERT_EQ(images.size(), 2u);
    EXPECT_TRUE(images[0]->material);
    EXPECT_FALSE(images[1]->material);
    EXPECT_TRUE(Scenes::FindFirst<Text>()->material);
}

TEST_F(ApplicationLife, ABadSceneEndsTheStartWithFileAndLine) {
    ReplaceData("scenes/s_prizes.xml", "<scene>\n<object><NoSuchClass/></object></scene>");
    ExpectFailedStart("s_prizes.xml:2");
}

// Without the table, every file that names a text would seem to be broken.
TEST_F(ApplicationLife, ABadLanguageTableEndsTheStartWithFileAndLine) {
    ReplaceData("Language Strings/Strings_Chinese_Simplified.xml",
                "<PQStrings>\n<m_texts>\n<item idd='LOADING'/>\n</m_texts>\n</PQStrings>");
    ExpectFailedStart("Strings_Chinese_Simplified.xml:3");
}

TEST_F(ApplicationLife, QuittingRunsEveryHandlerThenShutsDownAndSaves) {
    LifeCycleRecorder& first = Object::Make("first").Add<LifeCycleRecorder>();
    LifeCycleRecorder& second = Object::Make("second").Add<LifeCycleRecorder>();
    // Both recorders listen for the quit, but only the second is registered as a system. The first
    // must therefore log the flush and nothing else.
    for (LifeCycleRecorder* recorder : {&first, &second})
        PQPluginController::OnGameApplicationQuit() += {recorder, &LifeCycleRecorder::Flush};
    // Registered before the start, or the recorder would miss AppInitialise.
    ProcessManager::RegisterSystem(&second);
    Start();
    // The exchange empties the log, so the check after the quit sees only the calls of the quit.
    EXPECT_EQ(std::exchange(second.m_calls, {}), "AppInitialise Initialise ");

    GlobalSettings::Instance()->ChangeMusicVolume(0); // not saved until the next transaction
    GameEngine().Quit();
    EXPECT_EQ(first.m_calls, "flush ");
    // The quit handlers run before the systems shut down, so a handler can still use them.
    EXPECT_EQ(second.m_calls, "flush Shutdown AppShutdown ");
    // The file's name begins with the player's Open_id, so each account has its own save.
    EXPECT_TRUE(Files::Exists(DataFolder() / (MarovoSDKInit::Instance().Open_id + "save")));
    PQPropertyStore::Load();
    EXPECT_EQ(PlayerState::Instance()->MusicVolume, 0);
    // The test registered this pointer itself and takes it back before the recorder goes away.
    ProcessManager::UnregisterSystem(&second);
}

// The systems unsubscribe from the save while the game quits, and the team page saves after that.
TEST_F(ApplicationLife, APageThatSavesDuringTheQuitLosesNothing) {
    using enum CharacterDefines::Type;
    SetSetting("publisher.payment", "silent");
    Start();
    {
        // The writer's scope is the transaction, so the unlock is complete before the team is set.
        PlayerStateWriter writer("Test");
        CharacterUnLocks::UnLock(Fenlo, writer);
    }
    SetTeam(Fenlo, Velko, None);
    TapAndWait("start");
    TapAndWait("centre");
    MarovoSDKPay::Instance().OnPay("KorrinRingPack1", 600, "");
    // A copy from before the quit, since the store goes on changing.
    const PQPropertyList saved = PQPropertyStore::ActiveProperties();
    const std::string order = saved.AsString("ZNSDKPayOrder");
    EXPECT_NE(order, "");

    // Changes the team on the open page just before the quit, so that the page has something to
    // save late.
    CharacterSelectPage::Instance()->AddToCurrentSlot(Fenlo);
    GameEngine().Quit();
    // Looks only for the presence of each property, because values may rightly change during the
    // quit. The order's value is compared after the restart.
    for (const PQPropertyList::Property& property : saved.Properties())
        EXPECT_TRUE(PQPropertyStore::ActiveProperties().GetProperty(property.m_nameCRC)) << property.m_name;
    Restart();
    RunFor(1);
    EXPECT_EQ(PQPropertyStore::ActiveProperties().AsString("ZNSDKPayOrder"), order);
    EXPECT_EQ(ProcessManager::GetSystem<SessionTracker>()->SessionID(), 1);
}

// An exception in one load handler would keep the systems after it from loading, and the next save would
// write them empty.
TEST_F(ApplicationLife, ADamagedSaveReachesEverySystem) {
    Start();
    PQPropertyStore::Save();
    const PQPropertyList saved = PQPropertyStore::ActiveProperties();
    // Makes sure that the loop below has real properties to damage and does not pass on a nearly
    // empty list.
    EXPECT_GT(saved.Properties().size(), 40u);
    // The values stand for different kinds of damage: no number, nothing at all, a huge number, a
    // negative one and JSON that breaks off. Each round gives the same value to all properties.
    for (const char* damaged : {"?", "", "2000000000", "-1", "{\"a\":[1"}) {
        PQPropertyList list;
        for (const PQPropertyList::Property& property : saved.Properties())
            list.AddProperty(property.m_nameCRC, damaged);
        EXPECT_NO_THROW(PQEventDispatch::GenerateEvent(EventNames::OnPropertyStoreLoad, list)) << damaged;
    }
    // Systems may report the damage. Only an exception counts as a failure here, so the reports
    // are discarded.
    TakeErrors();
}

TEST_F(ApplicationLife, AnEarlyLogOutWaitsForTheFirstPageThenEndsTheGame) {
    LaunchAndRunFor(4);
    // The message arrives twice and before the first page, yet only one dialog may follow.
    for (int i = 0; i < 2; ++i) GameEngine().PostMessage("ZNSdk", "logoutSuccess", "");
    // This leads to 8.5 seconds after the launch. The page has opened by then, but the dialog's
    // two seconds are not over; they are after the next wait.
    RunFor(4.5);
    EXPECT_EQ(std::ranges::count(VisibleTexts(), "退出登录"), 1);
    EXPECT_FALSE(GameEngine().IsQuitting());
    RunFor(2);
    EXPECT_TRUE(GameEngine().IsQuitting());
}

TEST_F(ApplicationLife, TheBackKeyOpensTheChannelsOwnExitDialogIfItHasOne) {
    SetSetting("publisher.exitWindow", "true");
    Back(); // ignored before the login
    Start();
    EXPECT_FALSE(IsVisible("yes"));

    // The channel's dialog suspends the game, so the suspension tells when it is open.
    const auto openDialog = [&] {
        Back();
        RunUntil([&] { return GameEngine().IsSuspended(); });
        EXPECT_EQ(VisibleTexts().front(), "退出游戏");
    };
    openDialog();
    // A second press closes the dialog and the game goes on. Opening it again shows that refusing
    // once does not use it up.
    Back();
    EXPECT_FALSE(GameEngine().IsSuspended());
    EXPECT_FALSE(GameEngine().IsQuitting());
    openDialog();
    Tap("yes");
    EXPECT_TRUE(GameEngine().IsQuitting());
}

} // namespace
