/*
 * Runs PQNetHTTPRequest against small servers inside the test program and checks the bytes sent,
 * the repeats, redirects, timeouts and the outcome. Script serves prepared answers and keeps the
 * requests it saw. The exchange itself runs on worker threads, while its result reaches the caller
 * during a frame, so tests combine RunFrames for game time with BlockingJobs for the workers. The
 * last tests cover the shared sender with its handlers and a program that ends while a request is
 * waiting.
 */
#include "server/http/PQNetHTTPRequest.h"
#include "platform/files/Files.h"
#include "platform/files/SettingsFile.h"
#include "platform/net/BlockingJobs.h"
#include "platform/text/Format.h"
#include "publisher/plugin/PQPluginController.h"
#include "server/http/PQNetSimpleWWW.h"
#include "tests/TestFolder.h"
#include "tests/TestServer.h"
#include "tests/platform/EngineTest.h"

#include <dlfcn.h>
#include <netdb.h>
#include <unistd.h>

namespace {

constexpr std::string_view unansweredHost = "unanswered.example";

}

// Replaces the system's function in this program, because a test needs a name server that does not answer.
extern "C" int getaddrinfo(const char* host, const char* service, const addrinfo* hints, addrinfo** result) {
    // RTLD_NEXT finds the definition after this one, which is the system's. Calling getaddrinfo by
    // name would come back here without end.
    static const auto original = reinterpret_cast<decltype(&getaddrinfo)>(dlsym(RTLD_NEXT, "getaddrinfo"));
    // With AI_NUMERICHOST the call merely checks for a numeric address and needs no name server,
    // so it is not delayed. The 60 seconds exceed the 10 that the program test allows.
    if (host && host == unansweredHost && !(hints->ai_flags & AI_NUMERICHOST)) sleep(60);
    return original(host, service, hints, result);
}

namespace {

using namespace Zephrun;
using Clock = std::chrono::steady_clock;

// How often a request is tried in all, the first time included. Followed redirects use up passes
// as well.
constexpr int passes = 7;
// There is no Content-Length, so the body ends where the server closes the connection.
constexpr const char* emptyResponse = "HTTP/1.0 200 OK\r\n\r\n";

std::string RedirectTo(const std::string& address, int status = 302) {
    return Format("HTTP/1.0 {0} Moved\r\nLocation: {1}\r\n\r\n", status, address);
}

// A server that notes the requests and answers them in order; the last answer is repeated.
class Script {
public:
    // The server keeps a pointer to this object, so a Script must stay where it was made.
    explicit Script(std::vector<std::string> answers)
        : m_answers(std::move(answers)),
          m_server([this](const std::string& request) { return Answer(request); }) {}
    Script(std::vector<std::string> answers, const Certificate& certificate)
        : m_answers(std::move(answers)),
          m_server([this](const std::string& request) { return Answer(request); }, certificate) {}

    std::string Address(const std::string& host = "127.0.0.1") const { return m_server.Address(host); }

    std::vector<std::string> Requests; // read it between the requests

private:
    std::string Answer(const std::string& request) {
        Requests.push_back(request);
        // With two answers the third request gets index min(3, 2) - 1 = 1, the last one again. The
        // list must not be empty, or the index would wrap round. An empty answer closes the
        // connection without a response.
        return m_answers[std::min(Requests.size(), m_answers.size()) - 1];
    }

    // Declared before the server, so the answers exist before the first request can arrive and
    // outlive the server at the end.
    std::vector<std::string> m_answers;
    TestServer m_server;
};

class HttpRequests : public EngineTest {
protected:
    using State = PQNetHTTPRequestState;

    static bool Has(const std::string& text, std::string_view part) {
        return text.find(part) != std::string::npos;
    }
    // Runs frames until the request is done. Hardly any game time passes.
    void Finish(PQNetHTTPRequest& request) {
        // Wait also sends a request that has not been sent yet, so callers need not call Send
        // first.
        const RoutineHandle wait = request.Wait();
        // The limit is in real time, so a request that hangs fails the test instead of blocking
        // it. Each turn sleeps at least a millisecond, so 20 seconds allow at most 20000 frames,
        // which are 2 seconds of game time.
        const auto deadline = Clock::now() + std::chrono::seconds(20);
        while (wait.IsRunning() && Clock::now() < deadline) {
            RunFrames(1, 0.0001);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        // A failure here leaves just this method, so the caller goes on with an unfinished
        // request.
        ASSERT_TRUE(request.IsDone());
        EXPECT_FALSE(request.Response() && request.Exception());
    }
    PQNetHTTPRequest Get(const std::string& address, const PQNetHTTPRequest::Headers& headers = {}) {
        PQNetHTTPRequest request = PQNetHTTPRequest::CreateGetRequest(address, headers);
        Finish(request);
        return request;
    }
};

TEST_F(HttpRequests, WriteTheHeadersInOrder) {
    Script server({emptyResponse});
    const std::string address = server.Address();
    const std::string host = address.substr(7, address.size() - 8);
    PQNetHTTPRequest request =
        PQNetHTTPRequest::CreatePostRequest(address + "a?b=c", "body", {{"PQ-Auth", ""}, {"Other", "1"}});
    Finish(request);
    // The caller's headers come first, in the given order and even with an empty value. The
    // client's own follow.
    EXPECT_EQ(server.Requests.back(),
              "POST /a?b=c HTTP/1.0\r\nPQ-Auth: \r\nOther: 1\r\nAccept-Encoding: gzip\r\n"
              "Host: " +
                  host + "\r\nContent-Length: 4\r\n\r\nbody");

    // The name and password in the address become an Authorization header and are not part of
    // Host. The caller's Content-Length is dropped, since this request has no body.
    Get("http://name:word@" + host + "/", {{"Content-Length", "7"}});
    EXPECT_EQ(server.Requests.back(), "GET / HTTP/1.0\r\nAccept-Encoding: gzip\r\nHost: " + host +
                                          "\r\nAuthorization: Basic bmFtZTp3b3Jk\r\n\r\n");
    // A line break would end the header line early and turn the rest into a header of its own.
    EXPECT_THROW(request.SetHeader("a", "b\r\nc: d"), InvalidArgumentError);
    EXPECT_THROW(request.SetHeader("a\nb", ""), InvalidArgumentError);
    EXPECT_THROW(PQNetHTTPRequest("GET", "http://a/\n"), InvalidArgumentError);
    EXPECT_EQ(PQNetHTTPRequest::CalculateHash("abc"), "900150983CD24FB0D6963F7D28E17F72");
}

TEST_F(HttpRequests, AreRepeatedUntilAPassSucceeds) {
    // Six empty answers make six passes fail, and the seventh gets the response.
    std::vector<std::string> answers(passes - 1);
    answers.push_back(emptyResponse);
    Script recovering(answers);
    PQNetHTTPRequest request = PQNetHTTPRequest::CreatePostRequest(recovering.Address(), "body");
    Finish(request);
    // The repeats must equal the first request, body included.
    EXPECT_EQ(recovering.Requests, std::vector<std::string>(passes, recovering.Requests.front()));
    ASSERT_TRUE(request.Response());
    EXPECT_EQ(request.Response()->status, 200);

    Script closing({""});
    const PQNetHTTPRequest failed = Get(closing.Address());
    EXPECT_EQ(closing.Requests.size(), passes);
    EXPECT_EQ(failed.Exception(), "Unterminated Stream");
    // A failed request is Done too. Whether it worked is told by Exception, not by the state.
    EXPECT_EQ(failed.State(), State::Done);
    EXPECT_EQ(Get("http://127.0.0.1:1/").Exception(), "Cannot connect to 127.0.0.1:1: Connection refused");
}

TEST_F(HttpRequests, FollowRedirectsWithoutTheOldHostsAuthorization) {
    Script target({emptyResponse});
    const std::string otherHost = target.Address("user@localhost") + "x";
    Script server({RedirectTo(otherHost, 307)});
    Get(server.Address(), {{"Authorization", "mine"}, {"PQ-Auth", "token"}});
    ASSERT_EQ(target.Requests.size(), 1);
    // PQ-Auth directly follows the request line although Authorization was given before it, so
    // that header was removed and the other one passed on.
    EXPECT_TRUE(Has(target.Requests[0], "GET /x HTTP/1.0\r\nPQ-Auth: token\r\n")) << target.Requests[0];
    EXPECT_TRUE(Has(target.Requests[0], "\r\nHost: localhost:"));
    // The new address has a user without a password, which is encoded as the bare name without a
    // colon.
    EXPECT_TRUE(Has(target.Requests[0], "\r\nAuthorization: Basic dXNlcg==\r\n"));
    EXPECT_FALSE(Has(target.Requests[0], "mine"));

    // The address's user is not passed on, but the caller's own value stays with its host.
    Script sameHost({"", emptyResponse});
    Script relay({RedirectTo(sameHost.Address())});
    Get(relay.Address("user@127.0.0.1"));
    EXPECT_TRUE(Has(relay.Requests[0], "Authorization"));
    // The empty first answer makes one pass fail, so the target is asked twice. Both requests must
    // lack the header.
    EXPECT_FALSE(Has(sameHost.Requests[0] + sameHost.Requests[1], "Authorization"));
}

TEST_F(HttpRequests, EndEveryRedirectChain) {
    std::string address;
    std::atomic<int> count = 0;
    // The answer needs the server's own address, which is known only once the server exists. The
    // lambda therefore refers to the variable that the next line fills. The counter is atomic
    // because the server runs beside the test.
    const TestServer endless([&](const std::string&) { return ++count, RedirectTo(address, 301); });
    address = endless.Address();
    const PQNetHTTPRequest request = Get(address);
    // Seven requests in all, so redirects and repeats share one budget. The last redirect is then
    // handed over as the response, not as an error.
    EXPECT_EQ(count, passes);
    ASSERT_TRUE(request.Response());
    EXPECT_EQ(request.Response()->status, 301);

    PQNetHTTPRequest stopping("GET", address);
    std::vector<std::string> targets;
    // With this handler the redirect is reported once and not followed, and the caller gets the
    // 301 itself.
    stopping.SetOnRedirect([&](const std::string& target) { targets.push_back(target); });
    Finish(stopping);
    EXPECT_EQ(targets, std::vector{address});
    EXPECT_EQ(stopping.Response()->status, 301);

    // An address without a host is not followed. The pass counts as failed, and the original
    // address is asked again until the passes are used up.
    Script relative({RedirectTo("/other")});
    EXPECT_TRUE(Get(relative.Address()).Exception());
    EXPECT_EQ(relative.Requests, std::vector<std::string>(passes, relative.Requests.front()));
}

TEST_F(HttpRequests, AreNotRedirectedFromHttpsToHttp) {
    const TestFolder folder;
    const Certificate certificate = Certificate::Make({.Host = "127.0.0.1"});
    Files::WriteWhole(folder / "authority", certificate.Text);
    // The client must trust the certificate made here, or the request would fail before it sees
    // the redirect.
    SettingsFile::Override("http.authorities", folder / "authority");
    Script open({emptyResponse});
    // The second answer lets the request succeed once the redirect to plain HTTP has been refused.
    Script secure({RedirectTo(open.Address()), emptyResponse}, certificate);
    const PQNetHTTPRequest request = Get(secure.Address(), {{"PQ-Auth", "token"}});
    // Takes the certificate out of the trusted ones again, which the last part of this test relies
    // on.
    SettingsFile::Override("http.authorities", "");
    EXPECT_EQ(open.Requests.size(), 0);
    EXPECT_EQ(secure.Requests.size(), 2) << "the second pass goes to the old address";
    EXPECT_FALSE(request.Exception()) << *request.Exception();

    const PQNetHTTPRequest unverified = Get(secure.Address());
    EXPECT_TRUE(Has(unverified.Exception().value_or(""), "certificate"));
    // The count is unchanged: the connection is given up in the handshake, before the request with
    // its headers is sent.
    EXPECT_EQ(secure.Requests.size(), 2);
}

TEST_F(HttpRequests, TimeOutInGameTimeAndFreeTheWorker) {
    // An answer of nullopt leaves the client waiting on an open connection.
    const TestServer silent([](const std::string&) { return std::nullopt; });
    PQNetHTTPRequest request("GET", silent.Address());
    request.timeout = 0.5f;
    const RoutineHandle wait = request.Wait();
    // The limit is 0.5 seconds of game time: two frames make 0.4, and the next two make 0.8.
    RunFrames(2, 0.2);
    EXPECT_FALSE(request.IsDone());
    RunFrames(2, 0.2);
    EXPECT_FALSE(wait.IsRunning());
    EXPECT_EQ(request.State(), State::Timeout);
    // Returns only because the timeout also ended the blocked read. The worker that finishes late
    // must not replace the outcome, as the next lines check.
    BlockingJobs::Get().Wait();
    EXPECT_EQ(request.State(), State::Timeout);
    EXPECT_EQ(request.Exception(), "Web request timed out");

    PQNetHTTPRequest patient("GET", silent.Address());
    // A timeout of 0 means no limit, so 30 seconds of game time change nothing.
    patient.timeout = 0;
    patient.Send();
    RunFrames(100, 0.3);
    EXPECT_FALSE(patient.IsDone());
}

TEST_F(HttpRequests, HaveOneOutcomeWhenTheTimeoutMeetsTheResponse) {
    const TestServer server([](const std::string&) { return emptyResponse; });
    for (int i = 0; i < 100; ++i) {
        PQNetHTTPRequest request("GET", server.Address());
        request.timeout = 0.1f;
        request.Send();
        // The delay grows from 0 to 990 microseconds, so that over the 100 rounds the frames fall
        // at different points of the exchange.
        std::this_thread::sleep_for(std::chrono::microseconds(i * 10));
        // These 0.4 seconds exceed the timeout, so the request is done either way. Both outcomes
        // are allowed, but the state, response and exception must agree on one.
        RunFrames(2, 0.2);
        ASSERT_TRUE(request.IsDone());
        const State state = request.State();
        EXPECT_EQ(state == State::Done, request.Response() != nullptr);
        EXPECT_EQ(state == State::Timeout, request.Exception().has_value());
        if (i % 2) BlockingJobs::Get().Wait(); // otherwise the request is destroyed during the exchange
        EXPECT_EQ(request.State(), state);
    }
}

TEST_F(HttpRequests, AreSentOnce) {
    Script server({emptyResponse});
    PQNetHTTPRequest request("GET", server.Address());
    request.Send();
    // Finish waits for the exchange already under way and does not start a second one.
    Finish(request);
    EXPECT_EQ(server.Requests.size(), 1);
    EXPECT_THROW(request.Send(), InvalidOperationError);
}

TEST_F(HttpRequests, AreNeverAnsweredBeforeTheNextFrame) {
    Script server({emptyResponse});
    PQNetHTTPRequest request("GET", server.Address());
    request.Send();
    // The worker has finished here, yet the request is still open until a frame runs. Code that
    // sends a request can rely on this and finish its own setup before an answer arrives.
    BlockingJobs::Get().Wait();
    const RoutineHandle wait = request.Wait();
    EXPECT_TRUE(wait.IsRunning());
    RunFrames(1);
    EXPECT_FALSE(wait.IsRunning());
}

TEST_F(HttpRequests, SendTheETagOfTheLastResponse) {
    Script server({"HTTP/1.0 200 OK\r\nETag: \"one\"\r\n\r\n", "HTTP/1.0 304 Not Modified\r\n\r\n"});
    for (int i = 0; i < 2; ++i) {
        // Each round uses a new request, so the ETag must be remembered outside of it.
        PQNetHTTPRequest request("GET", server.Address());
        request.SetUseCache(true);
        Finish(request);
    }
    EXPECT_FALSE(Has(server.Requests[0], "If-None-Match"));
    EXPECT_TRUE(Has(server.Requests[1], "\r\nIf-None-Match: \"one\"\r\n"));
}

TEST_F(HttpRequests, KeepAnUpgradedConnection) {
    Script server({"HTTP/1.1 101 Switching Protocols\r\n\r\nrest"});
    const PQNetHTTPRequest request = Get(server.Address());
    const std::shared_ptr<ActiveConnection> connection = request.UpgradedConnection();
    ASSERT_TRUE(connection);
    std::array<char, 10> bytes;
    // These 4 bytes arrive together with the headers. They must be handed on and not lost in the
    // buffer that the headers were read into.
    EXPECT_EQ(std::string(bytes.data(), connection->Stream().Read(bytes)), "rest");
    // The read of 0 bytes marks the end of the stream, after which the connection no longer counts
    // as connected.
    EXPECT_EQ(connection->Stream().Read(bytes), 0);
    EXPECT_FALSE(connection->Connected());
}

TEST_F(HttpRequests, HandlersReceiveTheResponseOrTheRequest) {
    Script server({"HTTP/1.0 200 OK\r\nContent-Length: 4\r\n\r\ntext"});
    std::vector<std::string> received;
    PQNetSimpleWWW& host = PQNetSimpleWWW::Instance();
    // The handler's parameter selects the kind of delivery: one with a response is called on
    // success, one with the request is also called on failure.
    host.Send(PQNetHTTPRequest("GET", server.Address()),
              [&](PQNetHTTPResponse& response) { received.push_back(response.Text()); });
    // The first exchange is completed before the others are sent, which fixes the order of the
    // received texts.
    BlockingJobs::Get().Wait();
    RunFrames(1);
    host.Send(PQNetHTTPRequest("GET", "http://127.0.0.1:1/"),
              [&](PQNetHTTPRequest& request) { received.push_back(*request.Exception()); });
    host.Send(PQNetHTTPRequest("GET", "http://127.0.0.1:1/"),
              [&](PQNetHTTPResponse&) { received.emplace_back("never"); });
    BlockingJobs::Get().Wait();
    RunFrames(1);
    const std::string refused = "Cannot connect to 127.0.0.1:1: Connection refused";
    EXPECT_EQ(received, (std::vector<std::string>{"text", refused}));
    // Two requests failed but one error was logged. The handler that takes the request deals with
    // the failure itself, while the other is not called and its failure goes to the log.
    EXPECT_EQ(TakeErrors(), std::vector{refused});
}

TEST_F(HttpRequests, QuitCallbacksRunOnceAndInOrder) {
    std::string calls;
    PQNetSimpleWWW& host = PQNetSimpleWWW::Instance();
    host.OnQuit([&] {
        // The error must not keep the second callback from running. It is logged instead.
        calls += "a";
        throw Error("failed");
    });
    host.OnQuit([&] { calls += "b"; });
    // The second round calls nothing, so the callbacks are gone after the first, including the one
    // that failed.
    for (int i = 0; i < 2; ++i) FastAction<>(PQPluginController::OnGameApplicationQuit()).Invoke();
    EXPECT_EQ(calls, "ab");
    EXPECT_EQ(TakeErrors(), std::vector<std::string>{"failed"});
}

// Each program ends while its request waits, which it would do for 30 seconds or more. The alarm makes that a
// failure. On a busy machine, ending a program may take a few seconds.
TEST_F(HttpRequests, DoNotDelayTheEndOfTheProgram) {
    // This style starts the test program anew for each death test instead of just forking, which
    // matters because threads are already running here.
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    const auto leaveDuring = [](const std::string& address, const std::atomic<bool>* isWaiting) {
        // std::exit does not destroy local objects but does destroy static ones, so the request's
        // destructor is part of what is tested. Each child process makes one of the calls, so the
        // single initialisation suffices.
        static PQNetHTTPRequest request("GET", address);
        request.Send();
        while (isWaiting && !*isWaiting) std::this_thread::yield();
        // Gives the worker time to enter the blocking call, as two of the cases have no signal for
        // that moment.
        std::this_thread::sleep_for(std::chrono::milliseconds(20));
        // The alarm's signal kills a program that hangs, which is then no exit with code 0.
        alarm(10);
        std::exit(0);
    };
    static std::atomic<bool> wasReceived = false;
    const TestServer silent([](const std::string&) { return wasReceived = true, std::nullopt; });
    const std::string secure = "https" + silent.Address().substr(4);
    EXPECT_EXIT(leaveDuring(silent.Address(), &wasReceived), testing::ExitedWithCode(0), "");
    EXPECT_EXIT(leaveDuring(secure, nullptr), testing::ExitedWithCode(0), "") << "in the TLS handshake";
    EXPECT_EXIT(leaveDuring(Format("http://{0}/", unansweredHost), nullptr), testing::ExitedWithCode(0), "")
        << "while the host name is looked up";
}

} // namespace
