#include "analytics/SessionTracker.h"
#include "content/scoring/Scoring.h"
#include "core/systems/ProcessManager.h"
#include "presentation/tutorial/FTUEManager.h"
#include "profile/PlayerStats.h"
#include "profile/SpriteInventory.h"
#include "profile/characters/CharacterUnLocks.h"
#include "profile/inbox/InboxManager.h"
#include "profile/missions/MissionManager.h"
#include "publisher/legal/ZephrunLegalPlugin.h"
#include "screens/sprites/SpriteSelectPage.h"
#include "screens/team/CharacterSelectPage.h"
#include "shell/flow/GameFlow.h"
#include "shell/flow/PauseSystem.h"
#include "store/notifications/NotificationManager.h"
#include "store/offers/TargettedOfferManager.h"
#include "store/tickets/TicketManager.h"
#include "tests/server/SessionTest.h"
#include "ui/stacks/MenuSystem.h"

namespace {

using namespace Zephrun;
using namespace std::chrono_literals;
using platform::Files;

// A player whose server has a gift in the inbox, and who also plays on another device.
class SeveralDevicesTest : public SessionTest {
protected:
    SeveralDevicesTest() {
        const std::string content = m_serverFolder / "content.xml";
        Files::WriteWhole(content, R"(<server>
            <message key="gift" caption="A gift" body="For you" product="KorrinRing" quantity="5"/>
        </server>)");
        SetSetting("standInServer.content", content);
    }

    const TestFolder& Other() const { return m_devices[0]; }
    // Lets the publisher log in the same player on another device.
    void ShareAccount(const TestFolder& device) const {
        Files::WriteWhole(device / "publisher-identity",
                          *Files::ReadWhole(DataFolder() / "publisher-identity"));
    }
    void StartOnBoth() {
        StartWithRings();
        ShareAccount(Other());
    }

    void ClaimGift() {
        RunUntil([] { return InboxManager::NumItems() == 1; });
        EXPECT_TRUE(InboxManager::ClaimPrize(InboxManager::GetItem(0)));
    }
    // Runs until both sides agree, without a question to the player.
    void SynchroniseSilently(std::source_location caller = std::source_location::current()) {
        RunUntil([] { return IsSynchronised() || IsShown(Dialog::cloud_conflict); }, 30, caller);
        EXPECT_FALSE(IsShown(Dialog::cloud_conflict)) << caller.line();
    }
    void ContinueOn(const TestFolder& device, std::source_location caller = std::source_location::current()) {
        StartOnDevice(device);
        SynchroniseSilently(caller);
    }
    // Runs until both sides agree, and answers the question if there is one. Returns whether there was.
    bool SynchroniseAndKeep(bool device, std::source_location caller = std::source_location::current()) {
        RunUntil([] { return IsSynchronised() || IsShown(Dialog::cloud_conflict); }, 30, caller);
        const bool isAsked = IsShown(Dialog::cloud_conflict);
        if (isAsked && device)
            Profile().ResolveConflictAcceptLocalVersion();
        else if (isAsked)
            Profile().ResolveConflictAcceptServerVersion();
        CloseDialogs();
        Synchronise(30, caller);
        return isAsked;
    }
    // Changes the running server's data, as if an older copy had been restored.
    void ChangeServer(const std::string& sql) const { Database(m_serverFolder / "accounts.db", "").Run(sql); }
};

TEST_F(SeveralDevicesTest, OpeningAndClosingTheGameLeavesNothingToChoose) {
    const auto sessions = [] { return PlayerStats::GetStat(PlayerStats::Stat::NumSessions_TotalProfile); };
    const auto timeOpen = [] { return PlayerStats::GetStat(PlayerStats::Stat::TimeGameOpen_TotalProfile); };
    StartOnBoth();
    int32_t rings = Rings();
    int64_t count = sessions();
    int64_t time = timeOpen();
    for (const TestFolder* device : {&Other(), &DataFolder(), &Other(), &DataFolder()}) {
        PassTime(9h); // tickets refill, and a sprite is ready
        ContinueOn(*device);
        EXPECT_EQ(Rings(), rings);
        EXPECT_EQ(sessions(), ++count);
        EXPECT_GT(timeOpen(), std::exchange(time, timeOpen()));
        Earn(50);
        rings += 50;
        Synchronise();
        RunFor(3);
    }
}

// Days later, the game has done more than counting when the player only opens it.
TEST_F(SeveralDevicesTest, WhatTheGameChangesByItselfIsNoProgress) {
    const std::string content = m_serverFolder / "notice.xml";
    Files::WriteWhole(content, R"(<server>
        <message key="first" caption="A notice" body="For you"/>
        <message key="second" caption="A notice" body="For you"/>
        <message key="gift" caption="A gift" body="For you" product="KorrinRing" quantity="5"/>
    </server>)");
    SetSetting("standInServer.content", content);
    StartOnBoth();
    RunUntil([] { return InboxManager::NumItems() == 3; });
    const auto readNotice = [] { InboxManager::ClaimPrize(InboxManager::GetItem(0)); };
    readNotice();
    {
        PlayerStateWriter advert("An advert for a ticket");
        TicketManager::Instance()->WatchedAdvert(advert);
    }
    Synchronise();
    readNotice(); // the game quits before it sends this
    ContinueOn(Other());
    Earn(50);
    Synchronise();

    PassTime(48h);
    SetSetting("gameServer.host", "none");
    StartOnDevice(DataFolder());
    TargettedOfferManager::Instance()->DetermineCurrentOffer();
    FTUEManager::StartTurboChargerFTUE();
    NotificationManager::Instance()->NotificationResult(false);
    RunFor(1);
    SetSetting("gameServer.host", "");
    Restart();
    SynchroniseSilently();
    EXPECT_EQ(Rings(), 150);
}

// The achievements are stored at the end of the frame in which a run ends. If they came too late for its
// upload, they would only leave 5 s later, when the player may have closed the game.
TEST_F(SeveralDevicesTest, AnUploadTakesEverythingOfItsFrame) {
    StartWithRings();
    RunFor(6); // until the next upload may leave
    PlayerStats::IncreaseStatBy(PlayerStats::GenericStat::MissionsCompleted, 1);
    PQEventDispatch::GenerateEvent(EventNames::OnMissionCompleted,
                                   *MissionManager::Instance()->GetCurrentMission(/*isChainA*/ true));
    Earn(10);
    RunFor(0.1);
    EXPECT_TRUE(IsSynchronised());
    EXPECT_FALSE(PlayerState::Instance()->AchievementProgress.empty());
}

TEST_F(SeveralDevicesTest, ANewDeviceAnnouncesOnlyTheProfileThatItTakesOver) {
    StartWithRings(0);
    for (const int32_t earned : {0, 50}) {
        const TestFolder& device = m_devices[earned > 0];
        ShareAccount(device);
        SetSetting("gameServer.host", "none");
        StartOnDevice(device);
        if (earned > 0) Earn(earned);
        SetSetting("gameServer.host", "");
        Restart();
        Synchronise();
        RunFor(1);
        EXPECT_EQ(IsShown(Dialog::account_found), earned == 0);
        EXPECT_EQ(Rings(), earned);
    }
}

TEST_F(SeveralDevicesTest, ASettingIsNoProgressAndTheLatestOneStays) {
    StartOnBoth();
    const auto setMusic = [](float volume) {
        PlayerStateWriter("The music").PlayerState.SetMusicVolume(volume);
    };
    setMusic(0.5f); // the game quits before it sends this
    ContinueOn(Other());
    setMusic(0.25f);
    PlayerStateWriter("The sounds").PlayerState.SetSFXVolume(0.75f);
    Earn(50);
    Synchronise();
    for (const TestFolder* device : {&DataFolder(), &Other()}) {
        ContinueOn(*device);
        EXPECT_EQ(Rings(), 150);
        EXPECT_EQ(PlayerState::Instance()->MusicVolume, 0.5f) << "set on the device that was opened last";
        EXPECT_EQ(PlayerState::Instance()->SFXVolume, 0.75f);
        Synchronise();
    }
}

TEST_F(SeveralDevicesTest, AnUpdateOfTheGameOnBothIsNoProgress) {
    StartOnBoth();
    const int32_t korrinRings = KorrinRings();
    ChangeServer("UPDATE profile SET v = '7' WHERE k = 'ProfileAPIVersion'");
    ChangeServer("UPDATE account SET version = version + 1, marker = 5");
    Restart();
    RunUntil([&] { return KorrinRings() == korrinRings * 6; });
    ContinueOn(Other());
    Earn(50);
    Synchronise();
    ContinueOn(DataFolder());
    EXPECT_EQ(Rings(), 150);
    EXPECT_EQ(KorrinRings(), korrinRings * 6);
}

// The other device is offline when its player chooses its own profile, so this one goes on playing.
TEST_F(SeveralDevicesTest, AProfileThatReplacesAnotherOneReceivesLaterPaymentsToo) {
    StartOnBoth();
    const int32_t korrinRings = KorrinRings();
    SetSetting("gameServer.host", "none");
    StartOnDevice(Other());
    Earn(20);
    SetSetting("gameServer.host", "");
    Restart();
    RunUntil([] { return IsShown(Dialog::cloud_conflict); });
    Profile().ResolveConflictAcceptLocalVersion(); // the game quits before it sends this
    ContinueOn(DataFolder());
    Pay("late");
    Synchronise();
    for (const TestFolder* device : {&Other(), &DataFolder()}) {
        ContinueOn(*device);
        RunFor(0.5);
        EXPECT_EQ(Rings(), 20);
        EXPECT_EQ(KorrinRings(), korrinRings + 30);
        Synchronise();
    }
}

TEST_F(SeveralDevicesTest, TheAgeThatWasEnteredLastStays) {
    StartOnBoth();
    const auto enterAge = [](int32_t age) { PlayerStateWriter("The age").PlayerState.SetPlayersAge(age); };
    enterAge(30); // the game quits before it sends this
    ContinueOn(Other());
    enterAge(9);
    Earn(50);
    Synchronise();
    ContinueOn(DataFolder());
    EXPECT_EQ(Rings(), 150);
    EXPECT_EQ(PlayerState::Instance()->PlayersAge, 9);
    Synchronise();

    ContinueOn(Other());
    Earn(50);
    Synchronise();
    SetSetting("gameServer.host", "none");
    StartOnDevice(DataFolder());
    EXPECT_TRUE(ZephrunLegalPlugin::Instance()->RestrictedAgeMode());
    PassTime(std::chrono::hours(1));
    enterAge(10);
    SetSetting("gameServer.host", "");
    Restart();
    SynchroniseSilently();
    EXPECT_EQ(Rings(), 200);
    EXPECT_EQ(PlayerState::Instance()->PlayersAge, 10);
}

// Another device has begun a new profile meanwhile, which has reached a later version than this one's.
TEST_F(SeveralDevicesTest, AnAccountThatTheServerHasLostKeepsItsProgressAndPayments) {
    StartOnBoth();
    const int32_t korrinRings = KorrinRings();
    Pay("early");
    Synchronise();
    ChangeServer("DELETE FROM profile");
    ChangeServer("UPDATE account SET version = 0, marker = 0");
    StartOnDevice(Other());
    for (int i = 0; i < 6; ++i) {
        Earn(1);
        Synchronise();
    }
    for (const bool keepsDevice : {false, true}) {
        StartOnDevice(keepsDevice ? Other() : DataFolder());
        EXPECT_EQ(SynchroniseAndKeep(false), !keepsDevice);
        RunFor(0.5);
        EXPECT_EQ(Rings(), 6);
        EXPECT_EQ(KorrinRings(), korrinRings + 30);
        Synchronise();
    }
}

TEST_F(SeveralDevicesTest, AServerWithOlderDataReceivesTheDevicesProfile) {
    StartWithRings();
    const int32_t korrinRings = KorrinRings();
    const TestFolder backups[2];
    std::string current = m_serverFolder.Path();
    for (const bool isKilled : {false, true}) {
        SCOPED_TRACE(isKilled);
        const std::string& backup = backups[isKilled].Path();
        std::filesystem::copy(current, backup, std::filesystem::copy_options::recursive);
        if (!isKilled) ClaimGift();
        Earn(500);
        RunUntil(IsSynchronised);
        const int32_t rings = Rings();
        SetSetting("standInServer.folder", current = backup);
        if (isKilled)
            RestartAfterKill();
        else
            Restart();
        SynchroniseSilently();
        RunFor(6);
        EXPECT_EQ(Rings(), rings);
        EXPECT_GT(ProcessManager::GetSystem<SessionTracker>()->SessionID(), 0);
        EXPECT_EQ(InboxManager::NumItems(), 0) << "the gift was claimed after the first backup";
        EXPECT_EQ(KorrinRings(), korrinRings + 5);
        const ServerContent content;
        ServerAccounts accounts(backup + "/accounts.db", content);
        EXPECT_EQ(Differences(PlayerStateDictionary::FromPlayerStateDataDictionary(
                      accounts.GetPlayerState(ServerDispatch::LocalPlayerID()).m_currentPlayerState)),
                  "");
    }
    Stop(); // the folders are still in use
}

TEST_F(SeveralDevicesTest, AServerThatLosesDataDuringTheSessionReceivesTheDevicesProfile) {
    StartOnBoth();
    ContinueOn(Other());
    ContinueOn(DataFolder());
    Earn(500);
    Synchronise();
    ChangeServer("UPDATE profile SET v = '100' WHERE k = 'Rings'");
    ChangeServer("UPDATE account SET version = 1, marker = 5");
    Earn(1);
    SynchroniseSilently();
    EXPECT_EQ(Rings(), 601);
    Synchronise();

    StartOnDevice(Other()); // it has only seen the state before the loss
    SynchroniseSilently();
    EXPECT_EQ(Rings(), 601);
}

TEST_F(SeveralDevicesTest, ARunKeepsTheProfileThatItBeganWith) {
    StartWithRings();
    RunFor(6); // until the next upload may leave
    ChangeServer("UPDATE profile SET v = '150' WHERE k = 'Rings'");
    ChangeServer("UPDATE account SET version = version + 1, marker = 5");
    BeginRun();
    PlayerStateWriter("The time so far").Dispose();
    RunUntil([] { return Session().GetSynchState() == SynchState::InConflict || Rings() == 150; });
    EXPECT_TRUE(GameFlow::Instance()->RunIniting());
    RunUntil(GameFlow::RunInProgress);
    PauseSystem::Instance()->RequestQuit();
    EXPECT_EQ(Rings(), 100);
    MenuSystem::Instance()->MoveToPage(MenuPageIdentifier::landing);
    RunFor(1);
    CloseDialogs(); // which the landing page has opened
    SynchroniseSilently();
    EXPECT_EQ(Rings(), 150) << "the run has brought nothing";
}

// After a loss, uploads of another device can bring the server to the same version again.
TEST_F(SeveralDevicesTest, AnotherStateWithTheSameVersionIsNotTakenForTheDevices) {
    StartWithRings();
    for (const bool keepsDevice : {true, false}) {
        SCOPED_TRACE(keepsDevice);
        const int32_t rings = Rings();
        ChangeServer("UPDATE profile SET v = '7' WHERE k = 'Rings'");
        ChangeServer("UPDATE account SET marker = 5");
        RestartAfterKill();
        RunUntil([] { return IsShown(Dialog::cloud_conflict); });
        RestartAfterKill();
        RunUntil([] { return IsShown(Dialog::cloud_conflict); });
        if (keepsDevice)
            Profile().ResolveConflictAcceptLocalVersion();
        else
            Profile().ResolveConflictAcceptServerVersion();
        CloseDialogs();
        Synchronise();
        EXPECT_EQ(Rings(), keepsDevice ? rings : 7);
        Restart();
        Synchronise();
        EXPECT_GT(ProcessManager::GetSystem<SessionTracker>()->SessionID(), 0);
    }
}

TEST_F(SeveralDevicesTest, AnotherDeviceDoesNotBringADeletedNameBack) {
    StartOnBoth();
    const std::string name = "追风的人";
    ServerDispatch::RequestChangeName(name);
    RunFor(1);
    ContinueOn(Other());
    EXPECT_EQ(ServerDispatch::CustomName(), name);

    ContinueOn(DataFolder());
    DialogSystem::Instance()->ShowPage(Dialog::delete_user_data);
    WaitForPages();
    Tap("confirm");
    Tap("confirm");
    RunUntil([this] { return GameEngine().IsQuitting(); }, 5);
    for (const TestFolder* device : {&Other(), &DataFolder()}) {
        ContinueOn(*device);
        EXPECT_NE(ServerDispatch::CustomName(), name);
    }
}

TEST_F(SeveralDevicesTest, APrizeBelongsToTheProfileThatThePlayerKeeps) {
    StartOnBoth();
    const int32_t korrinRings = KorrinRings();
    Earn(10); // the game quits before it sends them
    ContinueOn(Other());
    ClaimGift();
    Synchronise();
    EXPECT_EQ(KorrinRings(), korrinRings + 5);

    StartOnDevice(DataFolder());
    RunUntil([] { return IsShown(Dialog::cloud_conflict); });
    Profile().ResolveConflictAcceptLocalVersion();
    CloseDialogs();
    Synchronise();
    EXPECT_EQ(KorrinRings(), korrinRings);
    ClaimGift();
    Synchronise();
    for (const TestFolder* device : {&Other(), &DataFolder()}) {
        ContinueOn(*device);
        RunFor(1);
        EXPECT_EQ(InboxManager::NumItems(), 0);
        EXPECT_EQ(KorrinRings(), korrinRings + 5);
    }
}

// One game plays on both devices in turn, because starting it for each case would take minutes.
TEST_F(SeveralDevicesTest, OnlyTwoProgressesNeedAChoiceAndNoPaymentIsLost) {
    enum class Server { IsNewer, IsOlder, IsNewToTheDevice };
    struct Case {
        Server Profile;
        int32_t EarnedHere;
        int32_t EarnedThere;
        bool IsAsked;
        bool KeepsDevice;
    };
    constexpr Case cases[] = {
        {Server::IsNewToTheDevice, 10, 0, false, true}, // there is no progress on the server yet
        {Server::IsNewToTheDevice, 0, 20, false, false},
        {Server::IsNewToTheDevice, 10, 20, true, true},
        {Server::IsNewer, 0, 0, false, false},
        {Server::IsNewer, 10, 0, false, true},
        {Server::IsNewer, 0, 20, false, false},
        {Server::IsNewer, 10, 20, true, true},
        {Server::IsNewer, 10, 20, true, false},
        {Server::IsOlder, 0, 20, true, true}, // only the device has all progress from before the loss
    };

    SetSetting("gameServer.host", "none");
    Start();
    const int32_t rings = Rings();
    const int32_t korrinRings = KorrinRings();
    const auto play = [this](const char* payment, const char* product, int32_t earned) {
        PassTime(9h);
        RunFor(0.1);
        Pay(payment, product);
        RunFor(0.1);
        if (earned == 0) return;
        PlayerStateWriter writer("Spends some of what was paid for");
        writer.PlayerState.AddRings(earned);
        writer.PlayerState.SpendKorrinRings(5);
        writer.Dispose();
    };
    const auto upload = [](int32_t version) {
        Profile().OnSeverTransactionUploadComplete(100, version);
        return Profile().CurrentDictionary();
    };
    const PlayerStateDictionary backup = upload(8);
    play("early", "zephrun.korrin_rings_1", 0);
    const PlayerStateDictionary base = upload(10);

    for (const Case& row : cases) {
        SCOPED_TRACE(&row - cases);
        const bool isNewDevice = row.Profile == Server::IsNewToTheDevice;
        const int32_t version = row.Profile == Server::IsOlder ? 9 : 11;
        Profile().OnDownloadedNewState(isNewDevice ? base : backup, 8);
        play("there", "zephrun.starter_bundle", row.EarnedThere); // 60 premium rings and 6000 gold rings
        const PlayerStateDictionary server = upload(version);

        if (isNewDevice)
            Profile().ResetPlayerState();
        else
            Profile().OnDownloadedNewState(base, 10);
        play("here", "zephrun.korrin_rings_1", row.EarnedHere);
        Profile().OnConflict(server, version);
        EXPECT_EQ(!Profile().AutoResolveConflict(), row.IsAsked);
        if (row.KeepsDevice)
            Profile().ResolveConflictAcceptLocalVersion();
        else
            Profile().ResolveConflictAcceptServerVersion();
        const auto expectBalances = [&] {
            RunFor(0.1);
            const int32_t earned = row.KeepsDevice ? row.EarnedHere : row.EarnedThere;
            EXPECT_EQ(Rings(), rings + earned + 6000);
            EXPECT_EQ(KorrinRings(), korrinRings + 30 + 30 + 60 - (earned > 0 ? 5 : 0));
        };
        expectBalances();
        const PlayerStateDictionary result = upload(12);

        // A third device has recovered the early payment too before it receives the result.
        Profile().OnDownloadedNewState(base, 10);
        Profile().OnConflict(server, version);
        Profile().ResolveConflictAcceptServerVersion();
        RunFor(0.1);
        Profile().OnConflict(result, 12);
        EXPECT_TRUE(Profile().AutoResolveConflict());
        expectBalances();
    }
}

TEST_F(SeveralDevicesTest, BothDevicesReceiveThePaymentsThatARestoredServerLacks) {
    StartOnBoth();
    const int32_t korrinRings = KorrinRings();
    Pay("early");
    Synchronise();
    ChangeServer("DELETE FROM profile WHERE k LIKE 'Payments.%'");
    ChangeServer("UPDATE profile SET v = v - 30 WHERE k = 'KorrinRingsPurchased'");
    ChangeServer("UPDATE account SET version = version + 10, marker = 5");
    Earn(10); // the game quits before it sends this
    Pay("first");
    ContinueOn(Other());
    Earn(20);
    Pay("second");
    Synchronise();
    StartOnDevice(DataFolder());
    EXPECT_TRUE(SynchroniseAndKeep(false));
    for (const TestFolder* device : {&DataFolder(), &Other()}) {
        if (device == &Other()) ContinueOn(*device);
        RunFor(0.5);
        EXPECT_EQ(Rings(), 120);
        EXPECT_EQ(KorrinRings(), korrinRings + 90);
    }
}

TEST_F(SeveralDevicesTest, ADeletedAccountStaysWithoutItsPaymentsAndDoesNotDecideLaterConflicts) {
    const auto deleteAccount = [this] { // on a server that keeps its copy
        Profile().DebugClearEntirePlayerState();
        Restart();
        SynchroniseSilently();
    };
    SetSetting("gameServer.host", "none");
    Start();
    SetSetting("gameServer.host", "");
    deleteAccount(); // before the first upload
    ShareAccount(Other());
    const int32_t korrinRings = KorrinRings();
    Pay("deleted");
    Synchronise();
    Earn(10); // the game quits before it sends them
    ContinueOn(Other());
    Earn(20);
    Synchronise();
    StartOnDevice(DataFolder());
    EXPECT_TRUE(SynchroniseAndKeep(false));
    EXPECT_EQ(KorrinRings(), korrinRings + 30);

    deleteAccount();
    for (const TestFolder* device : {&Other(), &DataFolder()}) {
        ContinueOn(*device);
        RunFor(0.5);
        EXPECT_EQ(KorrinRings(), korrinRings);
    }
}

TEST_F(SeveralDevicesTest, TheCompanionsThatWereChosenLastStay) {
    StartOnBoth();
    for (const char* const name : {"ember", "loop", "penny"}) EquipSprite(name);
    Synchronise();
    const auto choose = [](int32_t companion) {
        PlayerStateWriter writer("The companions");
        SpriteInventory::Instance()->SetSpriteSlots(std::array{companion, -1, -1}, writer);
    };
    const auto expectChoice = [](std::string_view name) {
        const SpriteInstance* const companion = SpriteInventory::GetSpriteInSlot(0);
        ASSERT_TRUE(companion);
        EXPECT_EQ(companion->Parent().Definition().Name, name);
    };
    choose(1); // the game quits before it sends this
    ContinueOn(Other());
    Earn(50);
    Synchronise();
    ContinueOn(DataFolder());
    EXPECT_EQ(Rings(), 150);
    expectChoice("loop");
    Synchronise();

    Earn(50); // now this device has the progress
    ContinueOn(Other());
    choose(0);
    Synchronise();
    ContinueOn(DataFolder());
    EXPECT_EQ(Rings(), 200);
    expectChoice("ember");
    Synchronise();

    choose(1);
    ContinueOn(Other());
    choose(1);
    PlayerStateWriter sale("A sale, after which the others have new places");
    SpriteInventory::Instance()->Remove(0, sale);
    sale.Dispose();
    Synchronise();
    ContinueOn(DataFolder());
    expectChoice("loop");
}

// These pages store the choice when the player leaves them.
TEST_F(SeveralDevicesTest, AChoiceOnAnOpenPageOutlastsAnotherDevicesProfile) {
    StartWithRings();
    {
        PlayerStateWriter writer("Another courier and a companion");
        CharacterUnLocks::UnLock(Courier::Fenlo, writer);
        SpriteInventory::Add(SpriteInventory::CreateRandomConsumableSpriteInstance(0), writer);
    }
    TapAndWait("start");
    for (const bool hasProgress : {true, false}) { // this device, or else the other one
        SCOPED_TRACE(hasProgress);
        const auto openPage = [this](MenuPageIdentifier page) {
            MenuSystem::Instance()->MoveToPage(page);
            WaitForPages();
        };
        const auto meetOtherDevice = [&] {
            RunFor(6); // until the next upload may leave
            ChangeServer(hasProgress ? "UPDATE profile SET v = v * 0.5 WHERE k = 'MusicVolume'"
                                     : "UPDATE profile SET v = v + 50 WHERE k = 'Rings'");
            ChangeServer("UPDATE account SET version = version + 1, marker = marker + 1");
            const PlayerState& profile = *PlayerState::Instance();
            PlayerStateWriter writer("Something to upload");
            writer.PlayerState.SetSFXVolume(profile.SFXVolume / 2);
            if (hasProgress) writer.PlayerState.AddRings(10);
            writer.Dispose();
            SynchroniseSilently();
        };

        openPage(MenuPageIdentifier::characterselect);
        const Courier courier = hasProgress ? Courier::Fenlo : Courier::Velko;
        CharacterSelectPage::Instance()->AddToCurrentSlot(courier);
        meetOtherDevice();
        BackAndWait();
        EXPECT_EQ(PlayerState::Instance()->GetCharacterSlot(1), courier);

        openPage(MenuPageIdentifier::sprite_select);
        SpriteSelectPage& companions = *SpriteSelectPage::Instance();
        companions.OnInteractionButton(0);
        if (hasProgress)
            companions.OnEquipButton();
        else
            companions.SlotChanged(companions.SelectedSlot()); // removes it again
        meetOtherDevice();
        BackAndWait();
        EXPECT_EQ(SpriteInventory::GetSpriteInSlot(companions.SelectedSlot()) != nullptr, hasProgress);
    }
}

TEST_F(SeveralDevicesTest, ASettingFromAnotherDeviceWaitsUntilTheResultsAreOver) {
    StartWithRings();
    RunFor(6); // until the next upload may leave
    StartRun();
    Mission& mission = *MissionManager::Instance()->GetCurrentMission(/*isChainA*/ true);
    mission.m_NumericalTarget = 1;
    RunUntil([&] { return mission.IsComplete(); });
    ChangeServer("UPDATE profile SET v = '0.5' WHERE k = 'MusicVolume'");
    ChangeServer("UPDATE account SET version = version + 1, marker = 5");
    PauseSystem::Instance()->RequestQuit();
    RunUntil([] { return MenuSystem::Instance()->CurrentPageID() == MenuPageIdentifier::results; });
    WaitForPages();
    TapAndWait("continue");
    EXPECT_EQ(MenuSystem::Instance()->CurrentPageID(), MenuPageIdentifier::mission_prize);
    BackAndWait();
    CloseDialogs(); // which the landing page has opened
    SynchroniseSilently();
    EXPECT_EQ(PlayerState::Instance()->MusicVolume, 0.5f);
}

TEST_F(SeveralDevicesTest, ARunThatAPowerCutEndsAtOnceIsNoProgress) {
    StartOnBoth();
    BeginRun();
    RunUntil(GameFlow::RunInProgress);
    RunFor(1);
    SetSetting("gameServer.host", "none");
    RestartAfterKill();
    RunFor(1);
    SetSetting("gameServer.host", "");
    ContinueOn(Other());
    Earn(50);
    Synchronise();
    ContinueOn(DataFolder());
    EXPECT_EQ(Rings(), 150);
}

// One game plays on both devices in turn.
TEST_F(SeveralDevicesTest, TheLatestAgeStaysWhicheverProfileWins) {
    SetSetting("gameServer.host", "none");
    Start();
    const auto play = [this](int32_t age, int32_t earned) {
        PassTime(1h);
        if (age > 0) PlayerStateWriter("The age").PlayerState.SetPlayersAge(age);
        if (earned > 0) Earn(earned);
    };
    const auto upload = [](int32_t version) {
        Profile().OnSeverTransactionUploadComplete(100, version);
        return Profile().CurrentDictionary();
    };
    play(30, 10);
    const PlayerStateDictionary base = upload(10);
    for (int row = 0; row < 32; ++row) { // every combination of these
        SCOPED_TRACE(row);
        const bool isNewDevice = row & 1;
        const int32_t ageHere = row & 2 ? 8 : 0; // entered after the other one, or not at all
        const int32_t earnedHere = row & 4 ? 10 : 0;
        const int32_t earnedThere = row & 8 ? 20 : 0;
        const bool keepsDevice = row & 16;

        Profile().OnDownloadedNewState(base, 10);
        play(9, earnedThere);
        const PlayerStateDictionary server = upload(11);
        if (isNewDevice)
            Profile().ResetPlayerState();
        else
            Profile().OnDownloadedNewState(base, 10);
        play(ageHere, earnedHere);
        Profile().OnConflict(server, 11);
        if (!Profile().AutoResolveConflict() && keepsDevice)
            Profile().ResolveConflictAcceptLocalVersion();
        else
            Profile().ResolveConflictAcceptServerVersion();
        EXPECT_EQ(PlayerState::Instance()->PlayersAge, ageHere > 0 ? ageHere : 9);
    }
}

TEST_F(SeveralDevicesTest, ADeletedAccountHasNoAgeUntilOneIsEntered) {
    SetSetting("gameServer.host", "none");
    Start();
    const auto enterAge = [this](int32_t age) {
        PassTime(1h);
        PlayerStateWriter("The age").PlayerState.SetPlayersAge(age);
    };
    const auto age = [] { return PlayerState::Instance()->PlayersAge; };
    enterAge(9);
    Profile().OnSeverTransactionUploadComplete(100, 10);
    const PlayerStateDictionary deleted = Profile().CurrentDictionary();
    PassTime(1h);
    Profile().ResetPlayerState();
    Profile().OnConflict(deleted, 10);
    Profile().ResolveConflictAcceptLocalVersion(/*recoversPayments*/ false);
    EXPECT_EQ(age(), -1);
    const PlayerStateDictionary server = Profile().CurrentDictionary();

    for (const bool entersAnother : {false, true}) { // on another device, which follows
        Profile().OnDownloadedNewState(deleted, 10);
        if (entersAnother) enterAge(8);
        Profile().OnConflict(server, 11);
        EXPECT_TRUE(Profile().AutoResolveConflict());
        EXPECT_EQ(age(), entersAnother ? 8 : -1);
    }
}

TEST_F(SeveralDevicesTest, ARunThatEndsWithTheGameIsUploadedBefore) {
    StartOnBoth();
    RunFor(6); // until the next upload may leave
    StartRun();
    Scoring::Instance()->BankRingsAmount(30);
    RunUntil(GameHost::IsReadyToQuit, 0.5);
    ContinueOn(Other());
    const int32_t rings = Rings();
    EXPECT_GE(rings, 130);
    Earn(50);
    Synchronise();
    ContinueOn(DataFolder());
    EXPECT_EQ(Rings(), rings + 50);
    Earn(10);
    EXPECT_TRUE(GameHost::IsReadyToQuit()) << "only a run is worth waiting for";
}

} // namespace
