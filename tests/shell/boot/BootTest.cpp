#include "core/events/PQEventDispatch.h"
#include "core/save/PQPropertyStore.h"
#include "platform/files/Files.h"
#include "platform/files/SettingsFile.h"
#include "platform/objects/Layers.h"
#include "profile/PlayerStateManager.h"
#include "profile/PlayerStateWriter.h"
#include "publisher/session/MarovoPlugin.h"
#include "shell/LayerNames.h"
#include "standins/PublisherStandIn.h"
#include "tests/platform/interface/InterfaceTest.h"
#include "track/builder/TracksManager.h"
#include "ui/stacks/DialogSystem.h"
#include "ui/stacks/MenuSystem.h"

#include <csignal>

namespace {

using namespace Zephrun;

// Writes down what the start-up tells the rest of the game.
class BootWitness : public Component {
    REFLECTED
public:
    std::string m_heard;

protected:
    void OnStart() override {
        for (const BusEventInfo& event : {BusEventInfo(EventNames::PlayerStateLoadComplete),
                                          BusEventInfo(EventNames::InitialGameLoadCompletePreGui),
                                          BusEventInfo(EventNames::InitialGameLoadComplete),
                                          BusEventInfo(EventNames::LegalAccessGranted)}) {
            PQEventDispatch::RegisterInterest(event, this);
        }
    }

private:
    void Event_PlayerStateLoadComplete(PlayerState&) { m_heard += "profile "; }
    void Event_InitialGameLoadCompletePreGui() { m_heard += "save "; }
    void Event_InitialGameLoadComplete() { m_heard += "pages "; }
    void Event_LegalAccessGranted() { m_heard += "legal "; }
};
DESCRIBE(BootWitness, Component, Event_PlayerStateLoadComplete, Event_InitialGameLoadCompletePreGui,
         Event_InitialGameLoadComplete, Event_LegalAccessGranted)

// The whole game from its first scene, without a window.
class Boot : public InterfaceTest {
protected:
    Boot() {
        SettingsFile::Load(SOURCE_FOLDER "/data/settings.xml");
        Resources::AddFolder(SOURCE_FOLDER "/data");
        Files::SetDataFolder(m_saves.Path());
        Layers::SetNames(LayerNames::All);
        PublisherStandIn::Announce();
        Scenes::Load("start");
    }
    ~Boot() override { Files::SetDataFolder(""); }

    // The real seconds until the first page stands, or 20.
    double WaitForFirstPage() {
        while (!MarovoPlugin::Instance().IsInitFinish() && Time::Real() < 20) RunFrames(1);
        return Time::Real();
    }

    const TestFolder m_saves;
    BootWitness& m_witness = Object::Make("witness").Add<BootWitness>();
};

TEST_F(Boot, LeadsToTheFirstPageInSevenSeconds) {
    RunFrames(60 * 4);
    EXPECT_EQ(VisibleTexts().back().substr(0, 12), "正在加载");
    const double seconds = WaitForFirstPage();
    EXPECT_GE(seconds, 7);
    EXPECT_LT(seconds, 7.5);
    RunFrames(60);
    EXPECT_EQ(m_witness.m_heard, "profile save pages legal ");
    EXPECT_EQ(VisibleTexts(), std::vector<std::string>{"开始"});
}

TEST_F(Boot, BuildsTheStartOfTheRoadAndAnotherAfterAReset) {
    WaitForFirstPage();
    TracksManager& builder = *TracksManager::Instance();
    for (int build = 0; build < 2; ++build) {
        EXPECT_FALSE(builder.IsReadyForRun());
        RunFrames(120);
        ASSERT_TRUE(builder.IsReadyForRun());
        EXPECT_EQ(builder.GetTrack(Track::Type::Main)->TrackLength(), 9);
        builder.ResetTrack(0, {}, true);
    }
}

TEST_F(Boot, OffersTheLoginAgainWhenItFails) {
    SettingsFile::Override("publisher.login", "error");
    RunFrames(60 * 10);
    EXPECT_FALSE(MarovoPlugin::Instance().IsInitFinish());
    Tap("again");
    EXPECT_LT(WaitForFirstPage(), 11);
}

TEST_F(Boot, ALogOutOpensItsDialogAndEndsTheGameTwoSecondsLater) {
    WaitForFirstPage();
    RunFrames(60);
    m_engine.PostMessage("ZNSdk", "logoutSuccess", "");
    RunFrames(60);
    EXPECT_EQ(VisibleTexts().back(), "你已退出登录，游戏即将关闭。");
    PublisherStandIn::PressBack();
    DialogSystem::Instance()->CurrentPage()->Close();
    RunFrames(55);
    EXPECT_FALSE(m_engine.IsQuitting());
    RunFrames(10);
    EXPECT_TRUE(m_engine.IsQuitting());
}

TEST_F(Boot, LetsAPlayerPlayWhoCannotSave) {
    Files::SetDataFolder("/proc/nothing");
    EXPECT_LT(WaitForFirstPage(), 7.5);
    for (const std::string& error : TakeErrors()) EXPECT_NE(error.find("/proc/nothing"), error.npos) << error;
}

TEST_F(Boot, KeepsNothingOfAGameThatQuitsBeforeItHasLoaded) {
    RunFrames(60 * 5);
    m_engine.SetSuspended(true);
    m_engine.SetSuspended(false);
    m_engine.Quit();
    EXPECT_FALSE(PQPropertyStore::HasLoaded());
    for (const std::string& file : Files::List(m_saves.Path()))
        EXPECT_EQ(file.find("save"), std::string::npos);
}

// The first start is a process of its own, which runs this test anew up to EXPECT_EXIT.
TEST_F(Boot, AKilledGameComesBackWithItsLastCommit) {
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    constexpr const char* savesOfBoth = "ZEPHRUN_TEST_SAVES";
    setenv(savesOfBoth, m_saves.Path().c_str(), /*overwrite*/ 0);
    Files::SetDataFolder(getenv(savesOfBoth));

    const auto startGame = [&] {
        WaitForFirstPage();
        RunFrames(60);
        Tap("start");
        RunFrames(90);
    };
    const auto balances = [] {
        std::string numbers;
        for (const std::string& text : VisibleTexts()) {
            if (text.find_first_not_of("0123456789,") == text.npos) numbers += "<" + text + ">";
        }
        return numbers;
    };
    const auto playAndGetKilled = [&] {
        startGame();
        const std::string atFirst = balances();
        PlayerStateWriter purchase("Purchase");
        purchase.PlayerState.AddPurchasedKorrinRings(60);
        purchase.PlayerState.SpendKorrinRings(15);
        purchase.PlayerState.AddRings(1234);
        purchase.Dispose();
        RunFrames(32); // the numbers roll
        std::cerr << "shows " << atFirst << " then " << balances() << ".";

        PlayerStateWriter unfinished("Another purchase");
        unfinished.PlayerState.SpendKorrinRings(45);
        RunFrames(1);
        std::raise(SIGKILL);
    };
    // A killed process leaves its own test folders behind; there they go with this one's.
    const std::string temporary = std::filesystem::temp_directory_path();
    setenv("TMPDIR", m_saves.Path().c_str(), /*overwrite*/ 1);
    EXPECT_EXIT(playAndGetKilled(), testing::KilledBySignal(SIGKILL), "shows <0><0> then <1,234><45>\\.");
    setenv("TMPDIR", temporary.c_str(), /*overwrite*/ 1);
    unsetenv(savesOfBoth);

    startGame();
    EXPECT_EQ(balances(), "<1,234><45>");
}

TEST_F(Boot, ClearingThePlayersDataLeadsBackToTheFirstPage) {
    WaitForFirstPage();
    RunFrames(60);
    Tap("start");
    {
        PlayerStateWriter writer("Found on the road");
        writer.PlayerState.AddRings(1234);
    }
    RunFrames(90);
    PlayerStateManager::Instance()->DebugClearEntirePlayerState();
    RunFrames(90);
    EXPECT_EQ(PlayerState::Instance()->Rings, 0);
    EXPECT_EQ(VisibleTexts(), std::vector<std::string>{"开始"});
}

// The game starts over while it still boots.
TEST_F(Boot, ASaveOfAnotherGenerationDelaysNothing) {
    while (!PlayerState::Instance()) RunFrames(1);
    PlayerStateManager::Instance()->DebugClearEntirePlayerState();
    EXPECT_LT(WaitForFirstPage(), 7.5);
    RunFrames(60);
    EXPECT_EQ(VisibleTexts(), std::vector<std::string>{"开始"});
    Tap("start");
    RunFrames(90);
    EXPECT_EQ(MenuSystem::Instance()->CurrentPageID(), MenuPageIdentifier::landing);
}

} // namespace
