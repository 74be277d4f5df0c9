#include "server/calls/ServerOperations.h"
#include "platform/crypto/Aes128.h"
#include "platform/crypto/Base64.h"
#include "platform/files/Files.h"
#include "platform/files/SettingsFile.h"
#include "platform/text/Format.h"
#include "server/calls/LoginHandshake.h"
#include "server/calls/WQNet.h"
#include "server/codec/PQNetJSONSerializer.h"
#include "server/http/PQNetSimpleWWW.h"
#include "tests/TestFolder.h"
#include "tests/TestServer.h"
#include "tests/platform/EngineTest.h"

namespace {

using namespace Zephrun;
using Clock = std::chrono::steady_clock;

class ServerOperations : public EngineTest {
protected:
    static constexpr std::string_view key = "0123456789abcdef";

    static std::string Respond(std::string_view body, std::string_view status = "200 OK") {
        return Format("HTTP/1.0 {0}\r\nContent-Length: {1}\r\n\r\n{2}", status, body.size(), body);
    }
    static std::string RespondEncrypted(std::string_view json) {
        return Respond(ToBase64(AesEcb(key).Encrypt(json)));
    }
    static bool Has(const std::string& text, std::string_view part) {
        return text.find(part) != std::string::npos;
    }

    ServerOperations() {
        Files::WriteWhole(m_folder / "authority", m_certificate.Text);
        SettingsFile::Override("http.authorities", m_folder / "authority");
        SettingsFile::Override("gameServer.host", Format("127.0.0.1:{0}", m_server.Port()));
        SettingsFile::Override("gameServer.bodyKey", ToBase64(key));
        WQNet::SetUseClientCompression(false);
    }
    ~ServerOperations() override {
        for (const char* setting : {"http.authorities", "gameServer.host", "gameServer.bodyKey"})
            SettingsFile::Override(setting, "");
    }

    // Runs the call to its end. Hardly any game time passes, except while the server is silent.
    void Run(Routine call) {
        m_requests.clear();
        m_outcome = "no callback";
        const RoutineHandle routine = PQNetSimpleWWW::Instance().StartRoutine(std::move(call));
        const auto deadline = Clock::now() + std::chrono::seconds(20);
        while (routine.IsRunning() && Clock::now() < deadline) {
            RunFrames(1, m_isSilent ? 0.1 : 0.0001);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        ASSERT_FALSE(routine.IsRunning());
    }
    // Returns a callback that describes its only call in m_outcome.
    auto Note() {
        return [this](int32_t status, const auto* response) {
            const std::string_view before = m_outcome == "no callback" ? "" : "again ";
            m_outcome = Format("{0}{1}{2} {3}", before, ToText(status, "x"), response ? " response" : "",
                               WQNet::AuthenticationToken().value_or("none"));
        };
    }
    // Returns the request lines' operations.
    std::string Operations() const {
        std::string operations;
        for (const std::string& request : m_requests) {
            constexpr std::string_view base = " /ZephrunKavum23/";
            const std::size_t path = request.find(base);
            operations += request.substr(0, path) + " " +
                          request.substr(path + base.size(), request.find(" HTTP/1.0") - path - base.size()) +
                          "\n";
        }
        return operations;
    }
    static PQNetObjectMap BodyOf(const std::string& request) {
        const std::string body = request.substr(request.find("\r\n\r\n") + 4);
        return PQNetJSONSerializer::Decode(AesEcb(key).Decrypt(FromBase64(body).value()).value()).value();
    }

    const TestFolder m_folder;
    const Certificate m_certificate = Certificate::Make({.Host = "127.0.0.1"});
    std::function<std::optional<std::string>(const std::string& request)> m_answer;
    std::vector<std::string> m_requests;
    std::string m_outcome = "no callback";
    std::atomic<bool> m_isSilent = false;
    const TestServer m_server{[this](const std::string& request) {
                                  m_requests.push_back(request);
                                  std::optional<std::string> answer = m_answer(request);
                                  m_isSilent = !answer;
                                  return answer;
                              },
                              m_certificate};
};

TEST_F(ServerOperations, ReportEveryOutcomeAsOneStatus) {
    WQNet::SetAuthenticationToken("old");
    const std::string complete = RespondEncrypted(R"({"status":0,"result":1})");
    const std::pair<std::string, std::string> cases[] = {
        {complete, "0 response old"},
        {RespondEncrypted(R"({"status":4,"result":1})"), "4 old"},
        {RespondEncrypted(R"({"result":1})"), "10000004 old"},
        {RespondEncrypted(R"({"status":0})"), "10000007 old"},
        {RespondEncrypted("no JSON"), "10000003 old"},
        {Respond("Error page"), "10000003 old"},
        {Respond(""), "10000003 old"},
        {Respond("", "401 Unauthorized"), "20000191 old"},
        {Respond("", "503 Busy"), "200001f7 old"},
        {complete.substr(0, complete.size() - 1), "10000001 old"}, // cut off
        {"", "10000001 old"},
    };
    for (const auto& [response, outcome] : cases) {
        m_answer = [&](const std::string&) { return response; };
        Run(WQNetCheckName::send({.m_name = "Name"}, Note()));
        EXPECT_EQ(m_outcome, outcome) << response;
    }
    EXPECT_TRUE(Has(m_requests[0], "\r\nPQ-Auth: old\r\n"));
    EXPECT_EQ(PQNetJSONSerializer::Encode(BodyOf(m_requests[0])), R"({"name":"Name"})");
}

TEST_F(ServerOperations, WithoutATokenOnlyTheProfileIsSent) {
    m_answer = [](const std::string&) { return RespondEncrypted(R"({"status":5})"); };
    PQNetSimpleWWW::Instance().StartRoutine(WQNetGetEvents::send(Note()));
    EXPECT_EQ(m_outcome, "10000008 none") << "the callback is called at once";
    Run(VKNetGetPlayerState::send(Note()));
    EXPECT_EQ(m_outcome, "5 none");
    ASSERT_EQ(m_requests.size(), 1);
    EXPECT_TRUE(Has(m_requests[0], "\r\nPQ-Auth: \r\n"));
}

// The server knows the operations by these names.
TEST_F(ServerOperations, UseTheExpectedAddresses) {
    WQNet::SetAuthenticationToken("old");
    m_answer = [](const std::string&) { return RespondEncrypted(R"({"status":5})"); };
    std::string operations;
    const auto send = [&](Routine call) {
        Run(std::move(call));
        EXPECT_EQ(m_outcome, "5 old");
        operations += Operations();
    };
    send(WQNetKeepAlive::send({}, Note()));
    send(VKNetGetPlayerState::send(Note()));
    send(WQNetUpdateFriends::send({}, Note()));
    send(WQNetPostCustomFriend::send({}, Note()));
    send(WQNetGetFriendLeaderboard::send(Note()));
    send(WQNetGetMessages::send(Note()));
    send(WQNetPostMessage::send({}, Note()));
    send(WQNetPostNotification::send({}, Note()));
    send(WQNetPostPNSToken::send({}, Note()));
    send(WQNetGetEvents::send(Note()));
    send(WQNetEventEnter::send({}, Note()));
    send(WQNetEventData::send({}, Note()));
    send(WQNetPostDOBCurrency::send({}, Note()));
    send(WQNetPostException::send({}, Note()));
    send(WQNetPostInvite::send({}, Note()));
    send(WQNetRedeemPromoCode::send("a&b=é", Note()));
    EXPECT_EQ(operations, "POST KeepAlive.pq\nGET GetPlayerState.pq\nPOST UpdateFriends.pq\n"
                          "POST PostCustomFriend.pq\nGET GetFriendLeaderboard.pq\nGET GetMessages.pq\n"
                          "POST PostMessage.pq\nPOST PostNotification.pq\nPOST PostPNSToken.pq\n"
                          "GET GetEvents.pq\nPOST EventEnter.pq\nPOST EventData.pq\nPOST PostDOBCurrency.pq\n"
                          "POST PostException.pq\nPOST PostInvite.pq\n"
                          "GET RedeemPromoCode.pq?guid=1&code=a%26b%3D%C3%A9\n");
}

TEST_F(ServerOperations, OnlySomeResponsesRenewTheToken) {
    WQNet::SetAuthenticationToken("old");
    const std::string common = R"({"status":0,"authenticationToken":"new")";
    m_answer = [&](const std::string&) { return RespondEncrypted(common + R"(,"messages":[]})"); };
    Run(WQNetGetMessages::send(Note()));
    EXPECT_EQ(m_outcome, "0 response old");
    Run(WQNetPostMessage::send({}, Note()));
    EXPECT_EQ(m_outcome, "0 response new") << "before the callback";
}

TEST_F(ServerOperations, AProfileConflictIncludesTheServersProfile) {
    const std::pair<std::string, std::string> cases[] = {
        {R"({"status":4,"stateVersion":7,"newMessage":false})", "4 response none"},
        {R"({"status":4,"stateVersion":7})", "10000007 none"},
        {R"({"stateVersion":7,"newMessage":false})", "10000004 none"},
    };
    for (const auto& [json, outcome] : cases) {
        m_answer = [&](const std::string&) { return RespondEncrypted(json); };
        Run(VKNetPostPlayerState::send({}, Note()));
        EXPECT_EQ(m_outcome, outcome) << json;
        EXPECT_EQ(Operations(), "POST PostPlayerState.pq\n");
    }
}

TEST_F(ServerOperations, FailOfflineWithoutAServerOrAKey) {
    WQNet::SetAuthenticationToken("old");
    SettingsFile::Override("gameServer.host", "none");
    Run(WQNetLogin::send({}, Note()));
    EXPECT_EQ(m_outcome, "10000001 old");
    Run(WQNetCheckName::send({}, Note()));
    EXPECT_EQ(m_outcome, "10000001 old");
}

class LoginCalls : public ServerOperations {
protected:
    static constexpr int64_t challenge = -5;

    LoginCalls() {
        m_answer = [this](const std::string& request) {
            return Has(request, "First.pq") ? m_first : m_login;
        };
        LoginResponse response;
        response.m_authenticationToken = "new";
        response.m_playerId = 7;
        m_login = RespondEncrypted(PQNetJSONSerializer::Encode(response.toObject()));
    }

    std::optional<std::string> m_first = Respond(R"({"status":0,"version":23,"hshake":-5})");
    std::optional<std::string> m_login;
};

TEST_F(LoginCalls, AnswersTheChallengeAndStoresTheToken) {
    WQNet::SetAuthenticationToken("old");
    LoginRequest request;
    request.m_version = WQNet::Version;
    request.m_deviceId = "a b&c";
    Run(WQNetLogin::send(request, Note()));
    EXPECT_EQ(m_outcome, "0 response new");
    EXPECT_EQ(WQNet::LocalPlayerId(), 7);
    ASSERT_EQ(Operations(), "GET First.pq?version=23&deviceId=a%20b%26c\nPOST Login.pq\n");
    EXPECT_FALSE(Has(m_requests[0], "PQ-"));
    EXPECT_TRUE(Has(m_requests[1], "\r\nPQ-Auth: old\r\n"));
    const std::optional<LoginRequest> sent = LoginRequest::fromObject(BodyOf(m_requests[1]));
    ASSERT_TRUE(sent);
    EXPECT_TRUE(LoginHandshake::IsValid(challenge, sent->m_hshake));
    EXPECT_FALSE(LoginHandshake::IsValid(challenge + 1, sent->m_hshake));
    EXPECT_EQ(LoginHandshake::ComputeAnswer(1234567890123456789, 4321), 58023832743218);
}

TEST_F(LoginCalls, EndsWithTheFirstFailure) {
    const std::string login = *m_login;
    const struct {
        std::string First;
        std::string Login;
        std::string Outcome;
        std::size_t Requests;
    } cases[] = {
        {Respond(R"({"status":1})"), login, "1 none", 1},
        {Respond(R"({"status":0})"), login, "10000007 none", 1},
        {Respond("", "500 Failed"), login, "200001f4 none", 1},
        {*m_first, RespondEncrypted(R"({"status":9})"), "9 none", 2},
        {*m_first, Respond("", "500 Failed"), "200001f4 none", 2},
    };
    for (const auto& [first, second, outcome, requests] : cases) {
        m_first = first;
        m_login = second;
        Run(WQNetLogin::send({}, Note()));
        EXPECT_EQ(m_outcome, outcome);
        EXPECT_EQ(m_requests.size(), requests);
    }
}

TEST_F(LoginCalls, TimesOutAfterFiveSeconds) {
    m_login = std::nullopt;
    const double start = Time::Scaled();
    Run(WQNetLogin::send({}, Note()));
    EXPECT_EQ(m_outcome, "10000001 none");
    EXPECT_GE(Time::Scaled() - start, 5);
    EXPECT_LT(Time::Scaled() - start, 6);
}

TEST(ServerLog, MasksSecretsAndFillsTheTitle) {
    const std::string title = "\n[Error: ] " + std::string(63, '=') + "\n";
    const std::pair<std::string, std::string> cases[] = {
        {"503", "503"},
        {R"(https://a/Login.pq{"receipt":"a\"b", "signature" : "c","k":"receipt","v":"7"})",
         R"(https://a/Login.pq{"receipt":"***", "signature" : "***","k":"receipt","v":"7"})"},
        {R"({"recoveryToken":null,"deviceToken":"a","b":{"authenticationToken":"c)",
         R"({"recoveryToken":null,"deviceToken":"***","b":{"authenticationToken":"***")"},
        {R"({"deviceId":"a","deviceIdBackup":"a","oldDeviceId":"a","device":"a"})",
         R"({"deviceId":"***","deviceIdBackup":"***","oldDeviceId":"***","device":"a"})"},
        {R"({"receipt":")" + std::string(1'000'000, 'x') + "\"}", R"({"receipt":"***"})"},
    };
    for (const auto& [json, logged] : cases)
        EXPECT_EQ(WQNet::LogEntry("Error: ", json), title + logged + "\n");
}

TEST(ServerLog, IsNotWrittenInTheDistributionBuild) {
    const TestFolder folder;
    Files::SetDataFolder(folder.Path());
    WQNet::LogJSON("a", "b");
    WQNet::RecordJSON("a", "b");
    EXPECT_EQ(WQNet::GetLogFileAsWholeString(), "Use BUILD_DEVELOPMENT");
    Files::SetDataFolder("");
    EXPECT_TRUE(std::filesystem::is_empty(folder.Path()));
}

} // namespace
