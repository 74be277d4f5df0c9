#include "server/ServerDispatch.h"

#include "analytics/SessionTracker.h"
#include "core/events/PQEventDispatch.h"
#include "core/save/PQPropertyList.h"
#include "core/time/PQTime.h"
#include "profile/inbox/InboxManager.h"
#include "profile/ladder/ProgressLadderManager.h"
#include "profile/missions/Mission.h"
#include "profile/missions/MissionManager.h"
#include "runner/character/Team.h"
#include "server/calls/WQNet.h"
#include "server/friends/FriendRequestManager.h"
#include "shell/flow/GameFlow.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "shell/text/PQLanguage.h"
#include "standins/server/StandInServer.h"
#include "store/events/EventsController.h"
#include "tests/debug/DebugMenuTest.h"
#include "tests/server/SessionTest.h"

namespace {

using namespace Zephrun;
using namespace std::chrono_literals;
using platform::Files;

class ServerDispatchTest : public SessionTest {};

TEST_F(ServerDispatchTest, UploadsBetweenRunsAndNeverDuringOne) {
    StartWithRings();
    EXPECT_TRUE(PQTime::IsTrustedTime());
    EXPECT_EQ(ServerDispatch::GetConnectionState(), ServerDispatch::ConnectionState::Connected);

    StartRun();
    Earn(5);
    const PlayerStateDictionary before = OnServer(ServerDispatch::LocalPlayerID());
    const std::size_t pending = Profile().PendingTransactionCount();
    ServerDispatch::ForceKeepAlive();
    for (int frame = 0; frame < 600; ++frame) {
        RunFrame();
        Team::RunningCharacter()->SetShieldMode(true);
        ASSERT_EQ(Session().GetSynchState(), SynchState::Idle);
    }
    ASSERT_TRUE(GameFlow::RunInProgress());
    EXPECT_GE(Profile().PendingTransactionCount(), pending);
    EXPECT_EQ(OnServer(ServerDispatch::LocalPlayerID()), before);

    Team::RunningCharacter()->KillPlayer();
    RunUntil([] { return !GameFlow::RunInProgress(); });
    Synchronise();
}

TEST_F(ServerDispatchTest, AnAnswerWithoutTheTimeLeavesTheClock) {
    const DateTime device = Time::UtcNow();
    const TimeSpan uptime = Time::Uptime();
    PassTime(-24h * 365 * 100); // a server's time before 1970 counts as missing
    Time::SetWallClock(device);
    Time::SetUptime(uptime);
    Start();
    RunUntil(PQTime::ServerContacted);
    for (const char* answer : {"login", "keep-alive"}) {
        EXPECT_FALSE(PQTime::IsTrustedTime()) << answer;
        EXPECT_GE(PQTime::Now(), device) << answer;
        ServerDispatch::ForceKeepAlive();
        RunFor(10);
    }
}

// The developers' program logs the requests.
class LoggedRequests : private DevelopmentBuild, public SessionTest {};

TEST_F(LoggedRequests, TheFirstLoginHasEmptyOldSocialIds) {
    Start();
    RunUntil(ServerDispatch::IsServerOnline);
    const std::string log = WQNet::GetLogFileAsWholeString();
    for (const char* member : {R"("oldFacebookId":"")", R"("oldGamecenterId":"")"})
        EXPECT_NE(log.find(member), log.npos) << member;
    EXPECT_EQ(log.find(R"("facebookId")"), log.npos);
}

TEST_F(ServerDispatchTest, AConflictLeavesTheChosenProfileOnAllSides) {
    enum class Choice { Server, Device, DeviceWithoutAsking };
    const auto isInConflict = [] { return Session().GetSynchState() == SynchState::InConflict; };
    const TestFolder& other = m_devices[0];
    StartWithRings();
    Files::WriteWhole(other / "publisher-identity", *Files::ReadWhole(DataFolder() / "publisher-identity"));

    const struct {
        Choice Chosen;
        double SecondsUntilUpload;
    } cases[] = {{Choice::Server, 0}, {Choice::Device, 5}, {Choice::DeviceWithoutAsking, 0}};
    for (const auto& [choice, seconds] : cases) {
        SCOPED_TRACE(static_cast<int>(choice));
        const int32_t chosenBefore = Rings();
        Earn(10); // the game quits before it sends them
        const int32_t device = Rings();

        StartOnDevice(other);
        RunUntil([&] { return IsSynchronised() || isInConflict(); });
        Profile().ResolveConflictAcceptServerVersion();
        Synchronise();
        EXPECT_EQ(Rings(), chosenBefore);
        Earn(300);
        Synchronise();
        const int32_t server = Rings();

        StartOnDevice(DataFolder());
        if (choice == Choice::DeviceWithoutAsking) {
            ServerDispatch::DebugAutoSelectDeviceInConflict();
            const int32_t version = Profile().GetInitialStateVersion();
            RunUntil([&] { return Profile().GetInitialStateVersion() != version; });
        } else {
            RunUntil([] { return IsShown(Dialog::cloud_conflict); });
            RunFor(10); // while the player thinks, the time until the next upload stands still
            if (choice == Choice::Server)
                Profile().ResolveConflictAcceptServerVersion();
            else
                Profile().ResolveConflictAcceptLocalVersion();
        }
        const double start = Time::Real();
        Synchronise();
        EXPECT_NEAR(Time::Real() - start, seconds, 0.5);
        EXPECT_EQ(Rings(), choice == Choice::Server ? server : device);
    }
}

TEST_F(ServerDispatchTest, AnotherAccountReceivesOnlyWhatWasPaidForAndNotSentYet) {
    const std::string account(32, 'b');
    OfferEvents();
    StartWithRings(100);
    RunUntil([] { return EventsController::GetNumEvents() > 0; });
    EventsController::GetEvent(0)->SetProgress(500);
    const int64_t firstPlayer = ServerDispatch::LocalPlayerID();
    const int32_t korrinRings = KorrinRings();
    Pay("sent");
    Synchronise();
    const PlayerStateDictionary firstProfile = OnServer(firstPlayer);
    Earn(1); // not sent yet
    Pay("not sent yet");
    for (const TestFolder& device : m_devices) CopySave(device, account);

    // The account is new on the first device, and has a profile on the second one.
    for (const int32_t rings : {0, 7}) {
        StartOnDevice(m_devices[rings == 0 ? 0 : 1]);
        RunUntil([] { return IsShown(Dialog::account_changed); });
        RunUntil([] { return Session().GetSynchState() == SynchState::Idle; });
        EXPECT_EQ(Rings(), rings);
        RunFor(0.1);
        EXPECT_EQ(KorrinRings(), korrinRings + 30);
        EXPECT_EQ(EventsController::GetEvent(0)->PlayerProgress(), 0);
        EXPECT_EQ(ServerDispatch::LocalPlayerID(), ServerAccounts::IdOf(account));
        Earn(7 - rings);
        Synchronise();
        EXPECT_EQ(OnServer(firstPlayer), firstProfile);
    }
}

TEST_F(ServerDispatchTest, TheSaveStaysWithItsAccountWhenThePublisherLogsInAnother) {
    StartWithRings(5);
    const int64_t player = ServerDispatch::LocalPlayerID();
    MarovoSDKInit::Instance().Open_id = "other";
    PassTime(56min); // the token must be renewed by a login
    RunUntil([] { return Session().GetSynchState() == SynchState::Login; });
    Earn(7);
    Synchronise();
    EXPECT_EQ(ServerDispatch::LocalPlayerID(), player);
    EXPECT_FALSE(OnServer(ServerAccounts::IdOf("other")).HasContents());
    for (const std::string& file : Files::List(DataFolder().Path())) EXPECT_FALSE(file.starts_with("other"));
    Restart();
    EXPECT_EQ(Rings(), 12);
}

TEST_F(ServerDispatchTest, WithoutAServerTheGameRetriesMoreAndMoreSlowlyAndCatchesUp) {
    SetSetting("gameServer.host", "none");
    Start();
    EXPECT_EQ(ServerDispatch::GetConnectionState(), ServerDispatch::ConnectionState::Connecting);
    EXPECT_EQ(Session().GetErrorTimeout(), 5);
    SetFrameRate(10);
    std::vector<int32_t> waits;
    for (const double end = Time::Real() + 250; Time::Real() < end; RunFrame()) {
        if (waits.empty() || waits.back() != Session().GetErrorTimeout())
            waits.push_back(Session().GetErrorTimeout());
    }
    EXPECT_EQ(waits, (std::vector<int32_t>{5, 30, 60, 120}));

    SetFrameRate(60);
    StartRun();
    Team::RunningCharacter()->KillPlayer();
    RunUntil([] { return !GameFlow::RunInProgress(); });
    Earn(5);
    StandInServer server({m_serverFolder.Path(), ""});
    server.SetTime(Time::UtcNow());
    server.ConnectGame();
    Synchronise(130);
    Stop(); // before the server
}

TEST_F(ServerDispatchTest, ALostServerReceivesTheDevicesProfileAgain) {
    StartWithRings(50);
    for (const bool isDamaged : {false, true}) {
        SCOPED_TRACE(isDamaged);
        const std::string folder = m_serverFolder / (isDamaged ? "damaged" : "lost");
        Files::MakeFolder(folder);
        if (isDamaged) Files::WriteWhole(folder + "/accounts.db", std::string(5000, 'x'));
        SetSetting("standInServer.folder", folder);
        Restart();
        RunUntil(IsSynchronised);
        EXPECT_EQ(Rings(), 50);
        const ServerContent content;
        ServerAccounts accounts(folder + "/accounts.db", content);
        EXPECT_EQ(PlayerStateDictionary::FromPlayerStateDataDictionary(
                      accounts.GetPlayerState(ServerDispatch::LocalPlayerID()).m_currentPlayerState),
                  Profile().CurrentDictionary());
        EXPECT_EQ(TakeErrors().size(), isDamaged ? 1u : 0u);
    }
}

TEST_F(ServerDispatchTest, TheProfileOfANewerGameIsLeftAloneUntilThePlayerUpdates) {
    StartWithRings(100);
    const int64_t player = ServerDispatch::LocalPlayerID();
    const PlayerStateDictionary device = Profile().CurrentDictionary();
    PlayerStateDictionary newer = device;
    const ServerContent content;
    PostPlayerStateRequest upload;
    upload.m_baseStateVersion = Profile().GetInitialStateVersion();
    upload.m_transactionList.emplace_back().m_updates.m_playerStateData = {
        {.m_k = "ProfileDevelopmentVersion", .m_v = "2"}, {.m_k = "Rings", .m_v = "777"}};
    newer.ApplyTransaction(upload.m_transactionList[0]);
    ServerAccounts(m_serverFolder / "accounts.db", content).PostPlayerState(player, upload, 0);

    for (const bool hasPlayed : {false, true}) {
        SCOPED_TRACE(hasPlayed);
        if (hasPlayed) Earn(5);
        Restart();
        RunUntil([] { return IsShown(Dialog::update_game); });
        EXPECT_EQ(Session().GetSynchState(), SynchState::Terminated);
        RunFor(10);
        EXPECT_EQ(Rings(), hasPlayed ? 105 : 100);
        EXPECT_EQ(OnServer(player), newer);
    }

    const TestFolder& newDevice = m_devices[0];
    Files::WriteWhole(newDevice / "publisher-identity",
                      *Files::ReadWhole(DataFolder() / "publisher-identity"));
    StartOnDevice(newDevice);
    RunUntil([] { return IsShown(Dialog::update_game); });
    EXPECT_GT(ProcessManager::GetSystem<SessionTracker>()->SessionID(), 0) << "telemetry has a session";
    EXPECT_EQ(OnServer(player), newer);
}

TEST_F(ServerDispatchTest, ASaveThatOnlyANewerGameCanReadDoesNotReplaceTheServersProfile) {
    StartWithRings(100);
    const int64_t player = ServerDispatch::LocalPlayerID();
    const int32_t korrinRings = KorrinRings();
    Pay("not sent yet");
    PQPropertyList save;
    PQEventDispatch::GenerateEvent(EventNames::OnPropertyStoreSave, save);
    save.AddProperty("PSM_BasePlayerState", R"({"playerStateData":[{"k":"ProfileAPIVersion","v":"8"},
        {"k":"ProfileDevelopmentVersion","v":"2"}]})");
    PQEventDispatch::GenerateEvent(EventNames::OnPropertyStoreLoad, save);
    RunFor(1);
    EXPECT_EQ(KorrinRings(), korrinRings + 30) << "the payment is not lost";
    CloseDialogs(); // the confirmation of the payment
    EXPECT_LT(Rings(), 100) << "the game starts a new profile";
    RunUntil([] { return Rings() == 100 || IsShown(Dialog::cloud_conflict); });
    EXPECT_EQ(OnServer(player).ExtractData("Rings"), "100");
}

TEST_F(ServerDispatchTest, AGiftIsClaimedOnceAndTheServersTextsAreShown) {
    const std::string content = m_serverFolder / "content.xml";
    Files::WriteWhole(content, R"(<server>
        <message key="gift" caption="A gift" body="For you" product="KorrinRing" quantity="5"/>
        <liveString name="ACTION_YES" text="Certainly"/>
    </server>)");
    SetSetting("standInServer.content", content);
    const auto text = [] { return PQLanguage::GetText(LanguageStringIdentifier::ACTION_YES); };
    const auto rings = [] { return PlayerState::Instance()->KorrinRings(); };
    Start();
    const int32_t before = rings();
    RunUntil([] { return InboxManager::NumItems() == 1; });
    RunUntil([&] { return text() == "Certainly"; });
    const InboxManager::InboxItem gift = InboxManager::GetItem(0);
    EXPECT_EQ(gift.GetTitleString(), "A gift");
    EXPECT_TRUE(InboxManager::Instance()->ClaimPrize(gift));
    EXPECT_EQ(rings(), before + 5);

    RestartAfterKill(); // before the claim was sent
    for (int start = 0; start < 2; ++start) {
        Synchronise();
        RunFor(1);
        EXPECT_EQ(InboxManager::NumItems(), 0);
        EXPECT_FALSE(InboxManager::Instance()->ClaimPrize(gift));
        EXPECT_EQ(rings(), before + 5);
        Restart();
    }
    SetSetting("gameServer.host", "none");
    Restart();
    EXPECT_EQ(text(), "Certainly");
}

TEST_F(ServerDispatchTest, TheSavedTextsOfTheServerReachWhatIsReadAtTheStart) {
    const std::string content = m_serverFolder / "content.xml";
    Files::WriteWhole(content, R"(<server>
        <liveString name="NUMBER_SEPARATOR" text="."/>
        <liveString name="DECIMAL_SEPARATOR" text=","/>
        <liveString name="MISSION_RUN_DISTANCE_SINGLE_RUN" text="Run {0}"/>
        <liveString name="FEATURE_UNLOCK_EVENTS" text="Events"/>
    </server>)");
    SetSetting("standInServer.content", content);
    Start();
    RunUntil([] { return PQLanguage::GetTextByName("FEATURE_UNLOCK_EVENTS") == "Events"; });
    SetSetting("gameServer.host", "none");
    Restart();
    EXPECT_EQ(ToText(1234.5, ","), "1.234,5");
    EXPECT_EQ(MissionManager::Instance()->GetCurrentMission(true)->Description(), "Run 100");
    std::string ladder;
    for (const ProgressLadderItem& level : ProgressLadderManager::Instance()->ProgressLadderItemList()) {
        for (const ProgressLadderReward& reward : level.m_levelRewardList) ladder += reward.m_text + "|";
    }
    EXPECT_NE(ladder.find("Events|"), std::string::npos) << ladder;
    EXPECT_NE(ladder.find("x1,"), std::string::npos) << ladder;
}

// The session also sends codes by itself, so it may be sending one when the player enters another.
TEST_F(ServerDispatchTest, TwoFriendCodesAtOnceReceiveTheirOwnAnswers) {
    SetSetting("standInServer.content", "standins/server.xml");
    Start();
    RunUntil([] { return ServerDispatch::IsServerOnline(); });
    for (const std::string code : {"NOBODY", "WREN2026"}) {
        FriendRequestManager::Instance()->AddRequest(code);
        Session().RequestAddCustomFriend(code);
    }
    RunFor(1);
    ASSERT_EQ(PlayerState::Instance()->FriendsRequests.size(), 1);
    const FriendRequestManager::PendingFriendRequest& refused = PlayerState::Instance()->FriendsRequests[0];
    EXPECT_EQ(refused.FriendCode, "NOBODY");
    EXPECT_EQ(refused.RequestCurrentStatus, FriendRequestManager::RequestStatus::Error_NotFound);
}

// A slow server may still have to answer the first change when the player tries another name.
TEST_F(ServerDispatchTest, ARefusedNameIsNotRestored) {
    SetSetting("standInServer.content", "standins/server.xml");
    Start();
    RunUntil([] { return ServerDispatch::IsServerOnline(); });
    const std::string name = ServerDispatch::CustomName();
    for (const char* taken : {"风筝", "小雀"}) ServerDispatch::RequestChangeName(taken);
    EXPECT_FALSE(ServerDispatch::IsChangeNameAvailable());
    RunFor(1);
    EXPECT_EQ(ServerDispatch::CustomName(), name);
    EXPECT_TRUE(ServerDispatch::IsChangeNameAvailable());
}

} // namespace
