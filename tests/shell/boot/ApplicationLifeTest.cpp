#include "core/save/PQPropertyStore.h"
#include "core/systems/ProcessManager.h"
#include "platform/files/Files.h"
#include "platform/files/SettingsFile.h"
#include "platform/objects/Layers.h"
#include "platform/window/SystemDialogs.h"
#include "publisher/plugin/PQPluginController.h"
#include "publisher/session/MarovoPlugin.h"
#include "shell/LayerNames.h"
#include "shell/boot/EntryPoint.h"
#include "shell/settings/GlobalSettings.h"
#include "standins/PublisherStandIn.h"
#include "tests/platform/interface/InterfaceTest.h"

namespace {

using namespace Zephrun;

// A system with a quit handler that removes itself, as the game's managers have.
class LifeWitness : public Component, public ISystem {
    REFLECTED
public:
    void ProcessSystemAction(SystemAction action, ISystemActionContext*) override {
        constexpr const char* names[] = {"Configure ", "Initialise ", "Shutdown ", "AppInitialise ",
                                         "AppShutdown "};
        m_heard += names[static_cast<int>(action)];
    }
    void Flush() {
        PQPluginController::OnGameApplicationQuit() -= {this, &LifeWitness::Flush};
        m_heard += "flush ";
    }

    std::string m_heard;
};
DESCRIBE(LifeWitness, Component)

// The whole game without a window; a test may stand files of its own before the game's.
class ApplicationLife : public InterfaceTest {
protected:
    ApplicationLife() {
        SettingsFile::Load(SOURCE_FOLDER "/data/settings.xml");
        Resources::AddFolder(SOURCE_FOLDER "/data");
        Files::SetDataFolder(m_saves.Path());
        Layers::SetNames(LayerNames::All);
        PublisherStandIn::Announce();
    }
    ~ApplicationLife() override { Files::SetDataFolder(""); }

    void Replace(const std::string& file, const std::string& content) {
        Files::MakeFolder(std::filesystem::path(m_data / file).parent_path());
        Files::WriteWhole(m_data / file, content);
        Resources::AddFolder(m_data.Path());
    }
    // In long frames, which are soon over.
    void RunFor(double seconds) { RunFrames(static_cast<int>(std::lround(seconds * 10)), 0.1); }
    void StartAndRunFor(double seconds) {
        Scenes::Load("start");
        RunFor(seconds);
    }
    static bool HasPage() { return MarovoPlugin::Instance().IsInitFinish(); }

    const TestFolder m_saves;
    const TestFolder m_data;
};

class StartUpModes : public ApplicationLife,
                     public testing::WithParamInterface<std::pair<std::string, std::vector<std::string>>> {};

TEST_P(StartUpModes, LoadTheScenesInTheirOrderAfterTheLogin) {
    const auto& [mode, leftOut] = GetParam();
    std::vector<std::string> expected{"s_boot",    "s_common",   "s_tracks",
                                      "s_sprites", "s_vendor",   "s_gui",
                                      "s_game",    "s_missions", "s_daily_login_bonuses",
                                      "s_prizes"};
    for (const std::string& scene : expected) Replace("scenes/" + scene + ".xml", "<scene/>");
    for (const std::string& scene : leftOut) std::erase(expected, scene);
    Replace("scenes/start.xml",
            "<scene><object><PQLanguageStrings/><EntryPoint m_entryMode='" + mode + "'/></object></scene>");
    const auto loaded = [] {
        std::vector<std::string> names;
        for (const auto& scene : Scenes::All()) {
            if (scene->Name().starts_with("s_")) names.push_back(scene->Name());
        }
        return names;
    };

    StartAndRunFor(3);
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

TEST_F(ApplicationLife, TheBootScreenCountsItsDotsUntilTheAgeRatingIsHidden) {
    StartAndRunFor(1);
    EntryPoint::Instance()->ShowAgeContent();
    std::string dots;
    for (int frame = 0; frame < 70; ++frame) {
        RunFor(0.1);
        if (VisibleTexts().empty()) continue;
        const char count = char('0' + std::ranges::count(VisibleTexts().back(), '.'));
        if (!dots.ends_with(count)) dots += count;
    }
    EXPECT_EQ(dots.substr(0, 7), "0123401");
    EXPECT_FALSE(Scenes::FindObject("EntryPoint/greeting")->IsActive()) << "the boot screen covers it";
    EXPECT_FALSE(HasPage());
    EntryPoint::Instance()->HideAgeContent();
    RunFor(0.3);
    EXPECT_TRUE(HasPage());
}

TEST_F(ApplicationLife, ABadTableOrSceneIsOneErrorWithItsPlace) {
    Replace("Language Strings/Strings_Chinese_Simplified.xml",
            "<PQStrings>\n<m_texts>\n<item idd='LOADING'/>\n</m_texts>\n</PQStrings>");
    Replace("scenes/s_prizes.xml", "<scene>\n<object><NoSuchClass/></object></scene>");
    StartAndRunFor(7.5);
    EXPECT_TRUE(HasPage());
    const std::vector<std::string> errors = TakeErrors();
    ASSERT_EQ(errors.size(), 2u) << testing::PrintToString(errors);
    EXPECT_NE(errors[0].find("Strings_Chinese_Simplified.xml:3"), std::string::npos) << errors[0];
    EXPECT_NE(errors[1].find("s_prizes.xml:2"), std::string::npos) << errors[1];
}

TEST_F(ApplicationLife, QuittingRunsEveryHandlerThenShutsDownAndSaves) {
    LifeWitness& first = Object::Make("first").Add<LifeWitness>();
    LifeWitness& second = Object::Make("second").Add<LifeWitness>();
    for (LifeWitness* witness : {&first, &second})
        PQPluginController::OnGameApplicationQuit() += {witness, &LifeWitness::Flush};
    ProcessManager::RegisterSystem(&second);
    StartAndRunFor(8);
    EXPECT_EQ(std::exchange(second.m_heard, {}), "AppInitialise Initialise ");

    GlobalSettings::Instance()->ChangeMusicVolume(0); // waits for the next transaction
    m_engine.Quit();
    EXPECT_EQ(first.m_heard, "flush ");
    EXPECT_EQ(second.m_heard, "flush Shutdown AppShutdown ");
    EXPECT_TRUE(Files::Exists(m_saves / (MarovoSDKInit::Instance().Open_id + "save")));
    PQPropertyStore::Load();
    EXPECT_EQ(PlayerState::Instance()->MusicVolume, 0);
    ProcessManager::UnregisterSystem(&second);
}

TEST_F(ApplicationLife, AnEarlyLogOutWaitsForTheFirstPageThenEndsTheGame) {
    StartAndRunFor(4);
    for (int i = 0; i < 2; ++i) m_engine.PostMessage("ZNSdk", "logoutSuccess", "");
    RunFor(4.5);
    EXPECT_EQ(std::ranges::count(VisibleTexts(), "退出登录"), 1);
    EXPECT_FALSE(m_engine.IsQuitting());
    RunFor(2);
    EXPECT_TRUE(m_engine.IsQuitting());
}

TEST_F(ApplicationLife, TheBackKeyLeadsToTheQuestionOfAChannelThatHasOne) {
    SettingsFile::Override("publisher.exitWindow", "true");
    PublisherStandIn::PressBack(); // nobody listens yet
    StartAndRunFor(8);
    EXPECT_FALSE(SystemDialogs::Get().Current());
    PublisherStandIn::PressBack();
    RunFor(0.3);
    EXPECT_TRUE(SystemDialogs::Get().Current());
    EXPECT_FALSE(m_engine.IsQuitting());
}

} // namespace
