#include "platform/net/TcpConnection.h"
#include "platform/files/Files.h"
#include "platform/net/TlsStream.h"
#include "tests/TestFolder.h"
#include "tests/TestServer.h"

#include <array>

namespace platform {
namespace {

using namespace std::chrono_literals;

constexpr TcpConnection::Timeouts shortTimeouts{.Connect = 1s, .Idle = 50ms};

std::string FailureOf(const std::function<void()>& action) {
    try {
        action();
    } catch (const NetworkError& error) {
        return error.what();
    }
    return "none";
}

std::string ReadToEnd(ByteStream& stream) {
    std::string received;
    std::array<char, 3> part;
    while (const std::size_t count = stream.Read(part)) received.append(part.data(), count);
    return received;
}

// Sends a request whose response is empty, and then more than the connection's buffers hold. The signal that
// a closed connection raises would end the test program.
void WriteAfterTheEnd(ByteStream& stream) {
    stream.Write("GET / HTTP/1.0\r\n\r\n");
    const std::string more(1'000'000, 'x');
    EXPECT_NE(FailureOf([&] {
                  for (int i = 0; i < 100; ++i) stream.Write(more);
              }),
              "none");
}

TEST(TcpConnection, CarriesBytesUntilThePeerCloses) {
    const TestServer server([](const std::string& request) { return request + "end"; });
    TcpConnection connection;
    EXPECT_FALSE(connection.IsConnected());
    connection.Connect("127.0.0.1", server.Port());
    EXPECT_TRUE(connection.IsConnected());
    connection.Write("a\r\n\r\n");
    EXPECT_EQ(ReadToEnd(connection), "a\r\n\r\nend");
    EXPECT_FALSE(connection.IsConnected());
}

TEST(TcpConnection, FailsIfThePeerIsAbsentOrSilent) {
    TcpConnection refused;
    EXPECT_EQ(FailureOf([&] { refused.Connect("127.0.0.1", 1); }),
              "Cannot connect to 127.0.0.1:1: Connection refused");

    const TestServer silent([](const std::string&) { return std::nullopt; });
    TcpConnection connection(shortTimeouts);
    connection.Connect("127.0.0.1", silent.Port());
    connection.Write("a\r\n\r\n");
    EXPECT_EQ(FailureOf([&] { ReadToEnd(connection); }), "The peer sent nothing for too long");
}

TEST(TcpConnection, CanBeClosedByAnotherThread) {
    const TestServer silent([](const std::string&) { return std::nullopt; });
    TcpConnection connection;
    connection.Connect("127.0.0.1", silent.Port());
    std::thread closing([&] {
        std::this_thread::sleep_for(10ms);
        connection.Close();
    });
    EXPECT_EQ(FailureOf([&] { ReadToEnd(connection); }), "The connection was closed by the game");
    closing.join();
}

TEST(TcpConnection, WritingToAClosedPeerOnlyFails) {
    const TestServer closing([](const std::string&) { return ""; });
    TcpConnection connection(shortTimeouts);
    connection.Connect("127.0.0.1", closing.Port());
    WriteAfterTheEnd(connection);
}

class TlsStreams : public testing::Test {
protected:
    TlsStreams() { Files::WriteWhole(m_folder / "authority", m_authority.Text); }

    Certificate Make(const std::string& host, std::chrono::seconds end = 1h) const {
        return Certificate::Make({.Host = host, .End = end}, &m_authority);
    }

    const TestFolder m_folder;
    const Certificate m_authority = Certificate::Make({});
};

TEST_F(TlsStreams, SendNothingToAServerThatIsNotVerified) {
    const struct {
        const char* What;
        Certificate Server;
        std::string Host;
        std::vector<std::string> AuthorityFiles;
        std::string Failure; // a part of the error
    } cases[] = {
        {"valid for the name", Make("localhost"), "localhost", {"authority"}, ""},
        {"valid for the address", Make("127.0.0.1"), "127.0.0.1", {"authority"}, ""},
        {"valid for the name only", Make("localhost"), "127.0.0.1", {"authority"}, "address mismatch"},
        {"issued for another host", Make("other.example"), "localhost", {"authority"}, "hostname mismatch"},
        {"expired", Make("localhost", -1s), "localhost", {"authority"}, "expired"},
        {"self-signed", Certificate::Make({.Host = "localhost"}), "localhost", {"authority"}, "self-signed"},
        {"unknown authority", Make("localhost"), "localhost", {}, "unable to get local issuer"},
        {"unreadable authority", Make("localhost"), "localhost", {"authority", "missing"}, "Cannot read"},
    };
    for (const auto& [what, certificate, host, authorities, failure] : cases) {
        SCOPED_TRACE(what);
        bool wasReceived = false;
        const TestServer server([&](const std::string& request) { return wasReceived = true, request; },
                                certificate);
        std::vector<std::string> files;
        for (const std::string& file : authorities) files.push_back(m_folder / file);
        TcpConnection connection;
        connection.Connect(host, server.Port());
        const std::string actual = FailureOf([&] {
            TlsStream stream(connection, host, files);
            stream.Write("a\r\n\r\n");
            std::array<char, 100> part;
            EXPECT_EQ(std::string(part.data(), stream.Read(part)), "a\r\n\r\n");
            EXPECT_EQ(server.RequestedHost(), host == "localhost" ? host : "");
        });
        if (failure.empty())
            EXPECT_EQ(actual, "none");
        else
            EXPECT_NE(actual.find(failure), std::string::npos) << actual;
        EXPECT_EQ(wasReceived, failure.empty());
    }
}

TEST_F(TlsStreams, WritingToAClosedPeerOnlyFails) {
    const TestServer closing([](const std::string&) { return ""; }, Make("localhost"));
    TcpConnection connection;
    connection.Connect("localhost", closing.Port());
    TlsStream stream(connection, "localhost", {m_folder / "authority"});
    WriteAfterTheEnd(stream);
}

} // namespace
} // namespace platform
