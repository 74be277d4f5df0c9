#include "platform/net/HttpRequest.h"
#include "platform/Errors.h"
#include "platform/files/SettingsFile.h"
#include "tests/TestFolder.h"
#include "tests/TestServer.h"

#include <openssl/pem.h>
#include <openssl/x509v3.h>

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
        request.Send();
        while (!received) std::this_thread::yield();
        std::exit(0);
    };
    const auto start = Clock::now();
    EXPECT_EXIT(leave(), testing::ExitedWithCode(0), "");
    EXPECT_LT(Clock::now() - start, std::chrono::seconds(10));
}

// Writes a self-signed certificate and its key.
void MakeCertificate(const TestFolder& folder, const std::string& name, const char* host, long secondsLeft) {
    const std::unique_ptr<EVP_PKEY, decltype(&EVP_PKEY_free)> key(EVP_EC_gen("P-256"), &EVP_PKEY_free);
    const std::unique_ptr<X509, decltype(&X509_free)> certificate(X509_new(), &X509_free);
    X509_set_version(certificate.get(), X509_VERSION_3);
    X509_gmtime_adj(X509_getm_notBefore(certificate.get()), -100'000);
    X509_gmtime_adj(X509_getm_notAfter(certificate.get()), secondsLeft);
    X509_set_pubkey(certificate.get(), key.get());
    X509_NAME* const subject = X509_get_subject_name(certificate.get());
    X509_NAME_add_entry_by_txt(subject, "CN", MBSTRING_ASC, reinterpret_cast<const unsigned char*>("test"),
                               -1, -1, 0);
    X509_set_issuer_name(certificate.get(), subject);
    X509_EXTENSION* const names =
        X509V3_EXT_conf_nid(nullptr, nullptr, NID_subject_alt_name, (std::string("DNS:") + host).c_str());
    X509_add_ext(certificate.get(), names, -1);
    X509_EXTENSION_free(names);
    X509_sign(certificate.get(), key.get(), EVP_sha256());

    const auto write = [&](const std::string& path, auto&& writer) {
        const std::unique_ptr<FILE, decltype(&fclose)> file(fopen(path.c_str(), "w"), &fclose);
        writer(file.get());
    };
    write(folder / name, [&](FILE* file) { PEM_write_X509(file, certificate.get()); });
    write(folder / (name + ".key"),
          [&](FILE* file) { PEM_write_PrivateKey(file, key.get(), nullptr, nullptr, 0, nullptr, nullptr); });
}

TEST(HttpRequest, VerifiesTheServerCertificate) {
    const TestFolder folder;
    MakeCertificate(folder, "good", "localhost", 100'000);
    MakeCertificate(folder, "expired", "localhost", -1000);
    MakeCertificate(folder, "other", "other.example", 100'000);
    const struct {
        const char* What;
        const char* Certificate;
        std::string CaFile;
        int Code;
    } cases[] = {
        {"trusted by the setting", "good", folder / "good", 200},
        {"not trusted", "good", "", 0},
        {"the setting names no file", "good", folder / "missing", 0},
        {"another certificate is trusted", "good", folder / "other", 0},
        {"expired", "expired", folder / "expired", 0},
        {"issued for another host", "other", folder / "other", 0},
    };
    for (const auto& [what, certificate, authorities, code] : cases) {
        bool wasReceived = false;
        const TestServer server(
            [&](const std::string&) {
                wasReceived = true;
                return "HTTP/1.1 200 OK\r\nContent-Length: 0\r\n\r\n";
            },
            folder / certificate, folder / certificate + ".key");
        SettingsFile::Override("http.authorities", authorities);
        HttpRequest request = HttpRequest::Get(server.Address("localhost"));
        Await(request);
        EXPECT_EQ(request.StatusCode(), code) << what << ": " << request.Error();
        EXPECT_EQ(wasReceived, code == 200) << what;
    }
    SettingsFile::Override("http.authorities", "");
}

} // namespace
} // namespace platform
