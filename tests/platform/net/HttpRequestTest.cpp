#include "platform/net/HttpRequest.h"
#include "platform/Errors.h"
#include "platform/files/Files.h"
#include "platform/files/SettingsFile.h"
#include "platform/text/Format.h"
#include "tests/TestFolder.h"
#include "tests/TestServer.h"

#include <unistd.h>

namespace platform {
namespace {

using Clock = std::chrono::steady_clock;

void Await(HttpRequest& request) {
    request.Send();
    const auto deadline = Clock::now() + std::chrono::seconds(10);
    while (!request.IsFinished() && Clock::now() < deadline)
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    ASSERT_TRUE(request.IsFinished());
}

TEST(HttpRequest, CarriesBytesAndHeadersBothWays) {
    const std::string bytes("a\0\r\n\xFF", 5);
    std::string received;
    const TestServer server([&](const std::string& request) {
        received = request;
        return "HTTP/1.1 404 Not Found\r\nContent-Length: 5\r\n\r\n" + bytes;
    });
    HttpRequest request = HttpRequest::Post(server.Address() + "path?x=1", bytes);
    request.SetHeader("Authorization", "token");
    request.SetHeader("Content-Type", "application/json");
    Await(request);
    EXPECT_EQ(request.StatusCode(), 404);
    EXPECT_EQ(request.Body(), bytes);
    EXPECT_EQ(request.Error(), "");
    EXPECT_TRUE(received.starts_with("POST /path?x=1 HTTP/1.1\r\n")) << received;
    EXPECT_TRUE(received.ends_with("\r\n\r\n" + bytes)) << received;
    EXPECT_NE(received.find("\r\nAuthorization: token\r\n"), std::string::npos);
    EXPECT_NE(received.find("\r\nContent-Type: application/json\r\n"), std::string::npos);

    EXPECT_THROW(request.SetHeader("Authorization", "token\r\nHost: other"), InvalidArgumentError);
}

TEST(HttpRequest, AFailedTransferHasNoStatusCode) {
    const TestServer closing([](const std::string&) { return ""; });
    const TestServer truncating(
        [](const std::string&) { return "HTTP/1.1 200 OK\r\nContent-Length: 500\r\n\r\nabc"; });
    const TestServer silent([](const std::string&) { return std::nullopt; });
    const std::string addresses[] = {closing.Address(),     truncating.Address(), silent.Address(),
                                     "http://127.0.0.1:1/", "file:///etc/passwd", "no address"};
    for (const std::string& address : addresses) {
        HttpRequest request = HttpRequest::Get(address);
        request.SetTimeout(1);
        Await(request);
        EXPECT_EQ(request.StatusCode(), 0) << address;
        EXPECT_EQ(request.Body(), "") << address;
        EXPECT_NE(request.Error(), "") << address;
    }
}

TEST(HttpRequest, FailsIfTheResponseIsTooLong) {
    const TestServer server([](const std::string&) { return "HTTP/1.1 200 OK\r\n\r\n12345"; });
    for (const std::size_t limit : {5, 4}) {
        HttpRequest request = HttpRequest::Get(server.Address());
        request.SetMaxResponse(limit);
        Await(request);
        EXPECT_EQ(request.Body(), limit == 5 ? "12345" : "");
        EXPECT_EQ(request.StatusCode(), limit == 5 ? 200 : 0);
    }
}

TEST(HttpRequest, FailsImmediatelyWithoutAnAddress) {
    HttpRequest request = HttpRequest::Get("none");
    request.Send();
    EXPECT_TRUE(request.IsFinished());
    EXPECT_EQ(request.StatusCode(), 0);
}

TEST(HttpRequest, IsCancelledByItsDestructor) {
    std::atomic<int> received = 0;
    const TestServer silent([&](const std::string&) { return ++received, std::nullopt; });
    std::optional<HttpRequest> request = HttpRequest::Get(silent.Address());
    request->Send();
    while (received == 0) std::this_thread::yield();
    request.reset();
    // The server handles one connection at a time, so it receives the second request only after
    // the first is closed.
    HttpRequest next = HttpRequest::Get(silent.Address());
    next.Send();
    const auto deadline = Clock::now() + std::chrono::seconds(10);
    while (received < 2 && Clock::now() < deadline) std::this_thread::yield();
    EXPECT_EQ(received, 2);
}

TEST(HttpRequest, DoesNotBlockOrCrashProgramExit) {
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    const auto leave = [] {
        std::atomic<bool> received = false;
        static const TestServer silent([&](const std::string&) { return received = true, std::nullopt; });
        static HttpRequest request = HttpRequest::Get(silent.Address());
        request.SetTimeout(3600);
        request.Send();
        while (!received) std::this_thread::yield();
        alarm(60); // kills a program that waits for the response
        std::exit(0);
    };
    EXPECT_EXIT(leave(), testing::ExitedWithCode(0), "");
}

TEST(HttpRequest, VerifiesTheServerCertificate) {
    const TestFolder folder;
    const Certificate authority = Certificate::Make({});
    const Certificate good = Certificate::Make({.Host = "localhost"}, &authority);
    Files::WriteWhole(folder / "authority", authority.Text);
    Files::WriteWhole(folder / "other", Certificate::Make({}).Text);
    const struct {
        const char* What;
        Certificate Server;
        std::string AuthorityFile;
        int Code;
    } cases[] = {
        {"trusted by the setting", good, "authority", 200},
        {"the setting names no file", good, "missing", 0},
        {"another authority is trusted", good, "other", 0},
        {"expired", Certificate::Make({.Host = "localhost", .End = std::chrono::seconds(-1000)}, &authority),
         "authority", 0},
        {"issued for another host", Certificate::Make({.Host = "other.example"}, &authority), "authority", 0},
    };
    for (const auto& [what, certificate, authorities, code] : cases) {
        bool wasReceived = false;
        const TestServer server(
            [&](const std::string&) {
                wasReceived = true;
                return "HTTP/1.1 200 OK\r\nContent-Length: 0\r\n\r\n";
            },
            certificate);
        SettingsFile::Override("http.authorities", folder / authorities);
        HttpRequest request = HttpRequest::Get(server.Address("localhost"));
        Await(request);
        EXPECT_EQ(request.StatusCode(), code) << what << ": " << request.Error();
        EXPECT_EQ(wasReceived, code == 200) << what;
    }
    SettingsFile::Override("http.authorities", "");
}

TEST(HttpRequest, IsNotRedirectedFromHttpsToHttp) {
    const TestFolder folder;
    const Certificate certificate = Certificate::Make({.Host = "127.0.0.1"});
    Files::WriteWhole(folder / "authority", certificate.Text);
    SettingsFile::Override("http.authorities", folder / "authority");
    const TestServer target(
        [](const std::string&) { return "HTTP/1.1 200 OK\r\nContent-Length: 0\r\n\r\n"; });
    const auto redirect = [&](const std::string&) {
        return Format("HTTP/1.1 307 Moved\r\nContent-Length: 0\r\nLocation: {0}\r\n\r\n", target.Address());
    };
    const TestServer open(redirect);
    const TestServer secure(redirect, certificate);
    for (const auto& [address, code] : {std::pair(open.Address(), 200), {secure.Address(), 0}}) {
        HttpRequest request = HttpRequest::Post(address, "the player's id");
        Await(request);
        EXPECT_EQ(request.StatusCode(), code) << address << request.Error();
    }
    SettingsFile::Override("http.authorities", "");
}

} // namespace
} // namespace platform
