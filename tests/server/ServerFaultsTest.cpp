#include "platform/crypto/Aes128.h"
#include "platform/crypto/Base64.h"
#include "platform/crypto/Certificate.h"
#include "platform/files/SettingsFile.h"
#include "platform/interface/Text.h"
#include "platform/net/TcpConnection.h"
#include "platform/net/TlsStream.h"
#include "platform/text/Format.h"
#include "presentation/tutorial/FTUEManager.h"
#include "profile/inbox/InboxManager.h"
#include "runner/character/Team.h"
#include "screens/events/EventInfo.h"
#include "server/ServerDispatchEvents.h"
#include "server/ServerDispatchMessages.h"
#include "server/calls/WQNet.h"
#include "server/codec/PQNetJSONSerializer.h"
#include "server/friends/BXPluginSocial.h"
#include "server/friends/FriendRequestManager.h"
#include "shell/flow/GameFlow.h"
#include "standins/server/StandInServer.h"
#include "store/events/EventsController.h"
#include "tests/TestServer.h"
#include "tests/server/SessionTest.h"
#include "ui/stacks/MenuSystem.h"

#include <mutex>

namespace {

using namespace Zephrun;
using namespace platform;

using Answer = std::optional<std::string>; // without a value, the server stays silent

std::string HttpAnswer(int status, std::string_view body = {}) {
    return Format("HTTP/1.1 {0} Test\r\nContent-Length: {1}\r\nConnection: close\r\n\r\n{2}", status,
                  body.size(), body);
}

// How the server fails once.
struct Fault {
    std::string Operation;
    bool IsApplied; // the real server receives the request
    std::function<Answer(std::string answer)> Change;
};

// Passes the game's requests on to the stand-in server, and can spoil an answer.
class FaultyServer {
public:
    FaultyServer(const std::string& folder, DateTime now) : m_folder(folder), m_server({folder, ""}) {
        m_server.SetTime(now);
    }

    std::string Host() const { return Format("127.0.0.1:{0}", m_peer.Port()); }
    // Another way to the same server, without faults. It also answers while the first one delays an answer.
    std::string FastHost() const { return Format("127.0.0.1:{0}", m_fastPeer.Port()); }
    std::string Authority() const { return m_folder + "/authority.pem"; }
    std::string BodyKey() const { return Files::ReadText(m_folder + "/keys")->substr(0, 24); }

    void FailOnce(Fault fault) {
        const std::lock_guard lock(m_mutex);
        m_fault = std::move(fault);
        m_hasFailed = false;
    }
    // The request has arrived, and was applied if it should be.
    bool HasFailed() const { return m_hasFailed; }

private:
    Answer Handle(const std::string& request) {
        std::optional<Fault> fault;
        {
            const std::lock_guard lock(m_mutex);
            const std::string_view line = std::string_view(request).substr(0, request.find('\r'));
            if (m_fault && line.find("/" + m_fault->Operation + ".pq") != line.npos)
                fault = std::exchange(m_fault, {});
        }
        if (!fault) return Forward(request);
        std::string answer = fault->IsApplied ? Forward(request) : "";
        m_hasFailed = true;
        return fault->Change(std::move(answer));
    }

    std::string Forward(const std::string& request) const {
        std::string answer;
        try {
            TcpConnection connection;
            const std::string& host = m_server.Host();
            connection.Connect("127.0.0.1",
                               static_cast<std::uint16_t>(std::stoi(host.substr(host.find(':') + 1))));
            TlsStream stream(connection, "127.0.0.1", {Authority()});
            stream.Write(request);
            std::array<char, 4096> part;
            while (const std::size_t size = stream.Read(part)) answer.append(part.data(), size);
        } catch (const NetworkError&) { // the server ends the connection
        }
        return answer;
    }

    const std::string m_folder;
    StandInServer m_server;
    std::mutex m_mutex;
    std::optional<Fault> m_fault;
    std::atomic<bool> m_hasFailed = false;
    const Certificate m_certificate{*Files::ReadText(m_folder + "/certificate.pem"),
                                    *Files::ReadText(m_folder + "/key.pem")};
    TestServer m_peer{[this](const std::string& request) { return Handle(request); }, m_certificate};
    TestServer m_fastPeer{[this](const std::string& request) { return Forward(request); }, m_certificate};
};

class ServerFaultsTest : public SessionTest {
protected:
    ServerFaultsTest() : m_server(m_serverFolder.Path(), Time::UtcNow()) {
        SetSetting("gameServer.host", m_server.Host());
        SetSetting("gameServer.bodyKey", m_server.BodyKey());
        SetSetting("http.authorities", m_server.Authority());
    }
    ~ServerFaultsTest() override { Stop(); }

    static bool IsInError() {
        return Session().GetSynchState() == SynchState::InError ||
               Session().GetSynchState() == SynchState::InErrorLogin;
    }
    static std::string EncryptedAnswer(std::string_view body, std::string_view key) {
        return HttpAnswer(200, ToBase64(AesEcb(*FromBase64(key)).Encrypt(body)));
    }
    // Sends the player a message with a gift of five premium rings.
    void SendGift() const {
        Accounts().AddMessage(ServerDispatch::LocalPlayerID(), "gift",
                              {.m_messageType = MessageItem::Admin,
                               .m_giftProductId = "KorrinRing",
                               .m_giftQuantity = 5,
                               .m_messageCaption = "INBOX_DEFAULT_TITLE",
                               .m_messageBody = "INBOX_DEFAULT_MESSAGE"});
    }
    // The answer of a server with this status.
    static std::string StatusAnswer(int status, std::string_view key) {
        return EncryptedAnswer(Format("{{\"status\":{0}}}", status), key);
    }

    FaultyServer m_server;
};

TEST_F(ServerFaultsTest, TheSocialFriendsAreSentAgainAfterAnError) {
    StartWithRings();
    BXPluginSocial::Login();
    for (int request = 0; request < 2; ++request) {
        m_server.FailOnce({"UpdateFriends", false, [](const std::string&) { return HttpAnswer(500); }});
        RunUntil([this] { return m_server.HasFailed(); }, 120);
    }
}

TEST_F(ServerFaultsTest, EachUploadIsAppliedOnceWhateverHappensToItsAnswer) {
    const std::string key = m_server.BodyKey();
    const struct {
        const char* Name;
        bool IsApplied;
        std::function<Answer(std::string)> Change;
        bool IsSilent = false;
    } cases[] = {
        {"silence before", false, [](const std::string&) { return Answer(); }, true},
        {"silence after", true, [](const std::string&) { return Answer(); }, true},
        {"closed before", false, [](const std::string&) { return ""; }},
        {"closed after", true, [](const std::string&) { return ""; }},
        {"cut body", true, [](std::string answer) { return answer.substr(0, answer.size() - 9); }},
        {"wrong key", true, [](const std::string&) { return StatusAnswer(0, ToBase64("0123456789abcdef")); }},
        {"401", false, [](const std::string&) { return HttpAnswer(401); }},
        {"500", true, [](const std::string&) { return HttpAnswer(500); }},
        {"busy", false, [key](const std::string&) { return StatusAnswer(9, key); }},
        {"wrong version", false, [key](const std::string&) { return StatusAnswer(3, key); }},
    };
    StartWithRings();
    SetFrameRate(10);
    int32_t rings = Rings();
    for (const auto& [name, isApplied, change, isSilent] : cases) {
        SCOPED_TRACE(name);
        const int32_t version = Profile().GetInitialStateVersion();
        m_server.FailOnce({"PostPlayerState", isApplied, change});
        Earn(10);
        SetServerImmediate(!isSilent);
        RunUntil([] { return Session().GetSynchState() == SynchState::SyncPlayerStateInProgress; });
        while (isSilent && !m_server.HasFailed()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
        RunUntil([] { return IsInError() || IsSynchronised(); }); // a closed connection is tried again
        SetServerImmediate(true);
        EXPECT_TRUE(m_server.HasFailed());
        Synchronise(130);
        EXPECT_EQ(Rings(), rings += 10);
        EXPECT_EQ(Profile().GetInitialStateVersion(), version + 1);
    }
}

TEST_F(ServerFaultsTest, ALessonThatNeedsTheServerOutlastsAFailedUpload) {
    constexpr FTUEManager::Phase lesson = FTUEManager::Phase::FTUE_Events;
    StartWithRings();
    m_server.FailOnce({"PostPlayerState", false, [](const std::string&) { return HttpAnswer(500); }});
    PlayerStateWriter writer("The test's lesson");
    writer.PlayerState.SetActiveFTUEPhases(static_cast<int32_t>(lesson));
    writer.PlayerState.SetCompletedFTUEPhases(~static_cast<int32_t>(lesson));
    writer.Dispose();
    RunUntil(IsInError);
    EXPECT_TRUE(FTUEManager::IsPhaseActive(lesson));
    FTUEManager::CompletePhase(lesson, false);
    EXPECT_TRUE(FTUEManager::IsPhaseComplete(lesson));
}

TEST_F(ServerFaultsTest, AListOfMessagesThatIsOvertakenDoesNotBringAClaimedGiftBack) {
    StartWithRings();
    std::atomic<bool> isOvertaken = false;
    m_server.FailOnce({"GetMessages", true, [&](std::string emptyList) {
                           isOvertaken.wait(false);
                           return emptyList;
                       }});
    SetServerImmediate(false);
    ServerDispatchMessages::RefreshMessageInbox();
    while (!m_server.HasFailed()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    SendGift();
    SetSetting("gameServer.host", m_server.FastHost());
    ServerDispatchMessages::RefreshMessageInbox();
    while (InboxManager::NumItems() == 0) {
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        RunFrame();
    }
    EXPECT_TRUE(InboxManager::ClaimPrize(InboxManager::GetItem(0)));
    isOvertaken = true;
    isOvertaken.notify_all();
    SetServerImmediate(true);
    RunFor(0.1);

    EXPECT_EQ(PlayerState::Instance()->ClaimedRemoteInboxItems.size(), 1);
    ServerDispatchMessages::RefreshMessageInbox();
    RunFor(0.1);
    EXPECT_EQ(InboxManager::NumItems(), 0);
}

TEST_F(ServerFaultsTest, AMessageArrivesAlsoIfTheFirstAnswerIsLost) {
    StartWithRings();
    m_server.FailOnce({"GetMessages", true, [](const std::string&) { return HttpAnswer(500); }});
    SendGift();
    ServerDispatch::ForceKeepAlive();
    RunUntil([] { return InboxManager::NumItems() == 1; }, 60);
    EXPECT_TRUE(m_server.HasFailed());
}

TEST_F(ServerFaultsTest, ANewFriendIsWelcomedAlsoIfTheFirstAnswerIsLost) {
    LoginResponse other;
    StartWithRings();
    Accounts().LogIn(ServerAccounts::IdOf("other"), other);
    for (const char* outcome : {"|好友添加成功！|", "|你们已经是好友了|"}) {
        m_server.FailOnce({"PostCustomFriend", true, [](const std::string&) { return ""; }});
        FriendRequestManager::Instance()->AddRequest(other.m_friendCode);
        RunUntil([] { return !DialogSystem::Instance()->Empty(); });
        WaitForPages();
        EXPECT_TRUE(Shows(outcome)) << ScreenText();
        EXPECT_TRUE(m_server.HasFailed());
        CloseDialogs();
        Restart(); // the list of friends is not saved
    }
}

TEST_F(ServerFaultsTest, AGameKilledDuringAnUploadNeitherLosesNorRepeatsIt) {
    StartWithRings();
    int32_t rings = Rings();
    for (const bool isApplied : {false, true}) {
        SCOPED_TRACE(isApplied);
        const int32_t version = Profile().GetInitialStateVersion();
        m_server.FailOnce({"PostPlayerState", isApplied, [](const std::string&) { return Answer(); }});
        Earn(10);
        SetServerImmediate(false);
        RunUntil([] { return Session().GetSynchState() == SynchState::SyncPlayerStateInProgress; });
        while (!m_server.HasFailed()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
        SetServerImmediate(true);
        RestartAfterKill();
        Synchronise();
        EXPECT_EQ(Rings(), rings += 10);
        EXPECT_EQ(Profile().GetInitialStateVersion(), version + 1);
    }
}

TEST_F(ServerFaultsTest, AProfileThatIsResetDuringAnUploadReplacesTheOldOne) {
    StartWithRings();
    std::atomic<bool> isReset = false;
    m_server.FailOnce({"PostPlayerState", true, [&](std::string answer) {
                           isReset.wait(false);
                           return answer;
                       }});
    Earn(10);
    SetServerImmediate(false);
    RunUntil([] { return Session().GetSynchState() == SynchState::SyncPlayerStateInProgress; });
    while (!m_server.HasFailed()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    Profile().DebugClearEntirePlayerState();
    RunFrame();
    const int32_t rings = Rings();
    isReset = true;
    isReset.notify_all();
    SetServerImmediate(true);
    Synchronise(60);
    EXPECT_EQ(Rings(), rings);
}

TEST_F(ServerFaultsTest, ALoginReportsABusyServerAndARefusedVersion) {
    using ConnectionState = ServerDispatch::ConnectionState;
    m_server.FailOnce(
        {"Login", false, [key = m_server.BodyKey()](const std::string&) { return StatusAnswer(9, key); }});
    Start();
    RunUntil(IsInError);
    EXPECT_EQ(ServerDispatch::GetConnectionState(), ConnectionState::ServerBusy);
    SetFrameRate(10);
    RunFor(295);
    EXPECT_TRUE(IsInError());
    Earn(1);
    Synchronise();
    EXPECT_EQ(ServerDispatch::GetConnectionState(), ConnectionState::Connected);

    m_server.FailOnce(
        {"Login", false, [key = m_server.BodyKey()](const std::string&) { return StatusAnswer(3, key); }});
    PassTime(std::chrono::minutes(56));
    RunUntil([] { return IsShown(Dialog::update_game); });
    EXPECT_EQ(ServerDispatch::GetConnectionState(), ConnectionState::WrongVersion);
    RunFor(130);
    EXPECT_EQ(Session().GetSynchState(), SynchState::Terminated);
}

// Without the server's time, a new player learns at once why today's prize has to wait.
TEST_F(ServerFaultsTest, TheFirstMessageSaysWhyThereIsNoSession) {
    OfferDailyBonus();
    for (const int status : {WQNet::Status::ServerBusy, WQNet::Status::UnsupportedVersion}) {
        m_server.FailOnce(
            {"Login", false, [&](const std::string&) { return StatusAnswer(status, m_server.BodyKey()); }});
        Restart();
        RunUntil([] { return !DialogSystem::Instance()->Empty(); });
        WaitForPages();
        EXPECT_FALSE(Shows("请检查网络")) << ScreenText();
        if (status == WQNet::Status::ServerBusy)
            EXPECT_TRUE(Shows("|服务器繁忙|")) << ScreenText();
        else
            EXPECT_EQ(DialogSystem::Instance()->CurrentPageID(), Dialog::update_game);
    }
}

TEST_F(ServerFaultsTest, AServerThatKeepsADeletedAccountGetsTheNewProfile) {
    StartWithRings(100);
    DialogSystem::Instance()->ShowPage(Dialog::delete_user_data);
    WaitForPages();
    Tap("confirm");
    const std::string& warning = Scenes::FindObject("explanation")->Get<Text>()->text;
    EXPECT_NE(warning.find("请注意：您的昵称、好友"), warning.npos) << warning;
    Tap("confirm");
    RunUntil([this] { return GameEngine().IsQuitting(); }, 5);
    Restart();
    Synchronise(60);
    EXPECT_LT(Rings(), 100);
}

TEST_F(ServerFaultsTest, ARefusedVersionIsReportedAfterTheRun) {
    Start();
    Synchronise();
    TapAndWait("start");
    std::atomic<bool> hasBegun = false;
    m_server.FailOnce({"Login", false, [&](const std::string&) {
                           hasBegun.wait(false);
                           return StatusAnswer(3, m_server.BodyKey());
                       }});
    SetServerImmediate(false);
    PassTime(std::chrono::minutes(56));
    RunUntil([] { return Session().GetSynchState() == SynchState::Login; });
    BeginRun();
    hasBegun = true;
    hasBegun.notify_all();
    SetServerImmediate(true);
    RunUntil([] { return Session().GetSynchState() == SynchState::Terminated; });
    RunUntil(GameFlow::RunInProgress);
    RunFor(1);
    EXPECT_TRUE(DialogSystem::Instance()->Empty());

    Team::RunningCharacter()->KillPlayer();
    RunUntil([this] {
        if (IsVisible("continue")) Tap("continue");
        return IsVisible("cancel"); // in the question about reminders
    });
    WaitForPages();
    TapAndWait("cancel");
    RunUntil([] { return IsShown(Dialog::update_game); });
}

TEST_F(ServerFaultsTest, AnAccountChangeWithoutTheNewProfileChangesNothingUntilTheNextLogin) {
    const std::string account(32, 'c');
    StartWithRings(100);
    for (const TestFolder& device : m_devices) CopySave(device, account);
    StartOnDevice(m_devices[0]);
    RunUntil([] { return IsShown(Dialog::account_changed); });
    RunUntil([] { return Session().GetSynchState() == SynchState::Idle; });
    Earn(7);
    Synchronise();

    m_server.FailOnce({"GetPlayerState", true, [](const std::string&) { return HttpAnswer(500); }});
    StartOnDevice(m_devices[1]);
    RunUntil(IsInError);
    EXPECT_EQ(Session().GetSynchState(), SynchState::InErrorLogin);
    EXPECT_FALSE(ServerDispatch::IsServerOnline());
    EXPECT_FALSE(IsShown(Dialog::account_changed));
    EXPECT_EQ(Rings(), 100);
    RunUntil([] { return IsShown(Dialog::account_changed); });
    Synchronise();
    EXPECT_EQ(Rings(), 7);
}

// The texts, names and numbers of live events come from outside the game.
TEST_F(ServerFaultsTest, InvalidLiveEventsAreHarmless) {
    constexpr int64_t lowest = std::numeric_limits<int64_t>::min(),
                      highest = std::numeric_limits<int64_t>::max();
    constexpr int32_t lowestInt = std::numeric_limits<int32_t>::min(),
                      highestInt = std::numeric_limits<int32_t>::max();
    struct Case {
        int32_t Id, Type, Cost, Threshold;
        int64_t Start, End;
        const char *Title, *Info;
    };
    EventsFetchResponse answer;
    answer.m_eventsHash = "none"; // as in the logins that follow
    for (const Case& c :
         {Case{1, EventDef::Progress, lowestInt, 0, lowest, highest, "{0} {7} {\n</color>", "}{"},
          {2, EventDef::Ranking, highestInt, lowestInt, lowest, highest, "\"\r\n=,", "{0,2000000000}"},
          {3, EventDef::Daily, 0, highestInt, Time::UtcNow().ToUnixMilliseconds(), lowest, "", ""},
          {4, EventDef::Global, -1, -1, lowest, highest, "99", "None"},
          {5, EventDef::Daily, 0, 1, lowest, highest, "a", "b"},
          {6, EventDef::Daily, 0, 1, highest, lowest, "c", "d"},
          {6, 77, 0, 1, highest, lowest, "twice", ""},
          {0, EventDef::Progress, 0, 1, lowest, highest, "without an id", ""},
          {lowestInt, EventDef::Progress, 0, 1, lowest, highest, "negative", ""}}) {
        EventDef& event = answer.m_events.emplace_back();
        event.m_eventId = c.Id;
        event.m_type = c.Type;
        event.m_state = EventDef::Open;
        event.m_cost = c.Cost;
        event.m_startTimeUTC = c.Start;
        event.m_endTimeUTC = c.End;
        event.m_title = c.Title;
        event.m_info = c.Info;
        event.m_displaySlot = lowestInt;
        event.m_requiredCharacter = event.m_specialLineUp = "Nobody,,99";
        event.m_scoringStat = event.m_bannerImage = "../nothing";
        RewardDef prize;
        prize.m_productId = "NoSuchProduct";
        prize.m_quantity = lowestInt;
        EventRewardDef reward;
        reward.m_threshold = c.Threshold;
        reward.m_rewardList = {prize, prize};
        event.m_rewards = event.m_progressRewards = {reward, reward, EventRewardDef()};
        for (const char* key : {"theme", "zones", "boss", "track", "contentid", "priority",
                                "tutorialstringtop", "tutorialstringbottom"}) {
            event.m_params.emplace_back().m_key = key;
            event.m_params.back().m_value = "../{nothing}";
        }
    }
    Start();
    TapAndWait("start");
    RunUntil([] { return ServerDispatch::IsServerOnline(); });
    m_server.FailOnce({"GetEvents", false, [&, key = m_server.BodyKey()](const std::string&) {
                           return EncryptedAnswer(PQNetJSONSerializer::Encode(answer.toObject()), key);
                       }});
    ServerDispatchEvents::Instance()->RefreshEvents("changed");
    RunUntil([] { return EventsController::GetNumEvents() > 0; });

    const auto openPages = [&] {
        MenuSystem::Instance()->MoveToPage(MenuPageIdentifier::events);
        WaitForPages();
        RunFor(0.5);
        for (int32_t i = 0; i < EventsController::GetNumEvents(); ++i) {
            EventInfo::SetEvent(EventsController::GetEvent(i));
            MenuSystem::Instance()->MoveToPage(MenuPageIdentifier::Events_Info);
            WaitForPages();
            RunFor(0.5);
            BackAndWait();
        }
    };
    EXPECT_EQ(EventsController::GetNumEvents(), 5);
    openPages();
    Restart();
    TapAndWait("start");
    EXPECT_EQ(EventsController::GetNumEvents(), 4) << "the save leaves out the event that has ended";
    openPages();
    StartEventRun(EventsController::FindEvent(1));
    RunFor(1);
    EXPECT_TRUE(GameFlow::RunInProgress());
    for (const std::string& error : TakeErrors())
        EXPECT_TRUE(error.find("line breaks") != error.npos || error.find("is skipped") != error.npos)
            << error;
}

} // namespace
