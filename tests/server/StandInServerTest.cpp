#include "standins/server/StandInServer.h"

#include "platform/files/Files.h"
#include "platform/net/TcpConnection.h"
#include "platform/net/TlsStream.h"
#include "platform/objects/ClockReading.h"
#include "platform/text/Format.h"
#include "tests/GameTest.h"

#include <future>
#include <thread>

namespace {

using namespace Zephrun;
using namespace platform;

// Returns what the command prints.
std::string OutputOf(const std::string& command) {
    FILE* const program = popen(command.c_str(), "r");
    std::string output(1000, '\0');
    output.resize(fread(output.data(), 1, output.size(), program));
    pclose(program);
    return output;
}
std::string Curl(const std::string& arguments) {
    return OutputOf("curl --silent --noproxy '*' " + arguments);
}

TEST_F(GameTest, TheStandInServerAnswersAnyClientWithTheRightStatus) {
    const TestFolder folder;
    const StandInServer server({folder.Path(), ""});
    const std::string trust = "--cacert " + (folder / "authority.pem") + " ";
    const std::string address = Format("https://{0}/ZephrunKavum23/", server.Host());
    const std::string first = Curl(trust + address + "First.pq?deviceId=1");
    EXPECT_TRUE(first.starts_with("{") && first.find("hshake") != first.npos) << first;

    const struct {
        std::string Arguments;
        std::string Status;
    } cases[] = {
        {trust + address + "First.pq?deviceId=1", "200"},
        {address + "First.pq?deviceId=1", "000"}, // curl does not trust the server's authority
        {trust + "-H 'PQ-Auth: wrong' " + address + "GetPlayerState.pq", "401"},
        {trust + "-d 'no cipher text' " + address + "Login.pq", "400"},
        {trust + "-H 'Content-Length:' -d 'unlimited' " + address + "Login.pq", "411"},
        {trust + address + "Unknown.pq", "404"},
        {trust + Format("https://{0}/../keys", server.Host()), "404"},
    };
    for (const auto& [arguments, status] : cases)
        EXPECT_EQ(Curl("--output /dev/null --write-out '%{http_code}' " + arguments), status) << arguments;
}

// The device's clock can be set while the game runs.
TEST_F(GameTest, TheStandInServersCertificateIsValidWithAnyClock) {
    const TestFolder folder;
    const StandInServer server({folder.Path(), ""});
    const std::string certificate = folder / "certificate.pem";
    for (const std::string secondsSince1970 : {"1", "1000000000", "4000000000", "200000000000"}) {
        EXPECT_EQ(OutputOf(Format("openssl verify -attime {0} -CAfile {1} {2} 2>&1", secondsSince1970,
                                  folder / "authority.pem", certificate)),
                  certificate + ": OK\n");
    }
}

// The player can set the device's clock, but cannot confirm it.
TEST_F(GameTest, TheStandInServerTakesAnUnconfirmedTimeOnlyOnceAfterEachBoot) {
    using std::chrono::days;
    const struct {
        days Saved; // how far the server's clock is ahead of the device's
        bool HasRebooted;
        bool IsConfirmed;
        days Expected;
    } cases[] = {
        {days(-2), false, false, days(-2)},   {days(-2), true, false, days(0)},
        {days(700), false, false, days(700)}, {days(700), true, false, days(700)},
        {days(700), false, true, days(0)},    {days(700), true, true, days(0)},
        {days(-2), false, true, days(0)},
    };
    const auto boot = [] {
        return DateTime::FromClock(std::chrono::system_clock::now()) - ClockReading::MachineUptime();
    };
    for (const auto& [saved, hasRebooted, isConfirmed, expected] : cases) {
        SCOPED_TRACE(Format("{0} days, {1}, {2}", saved.count(), hasRebooted, isConfirmed));
        const TestFolder folder;
        const std::string bootId = hasRebooted ? "another" : ClockReading::CurrentBoot();
        Files::WriteWhole(folder / "clock", ClockReading{boot() + saved, {}, bootId}.ToText());
        const StandInServer server({.Folder = folder.Path(), .IsDeviceTimeConfirmed = isConfirmed});
        const TimeSpan uptime = ClockReading::MachineUptime();
        const auto reading = ClockReading::FromText(*Files::ReadText(folder / "clock"));
        EXPECT_EQ(std::chrono::round<days>(reading->At(uptime) - uptime - boot()), expected);
    }
}

std::uint16_t PortOf(const StandInServer& server) {
    return static_cast<std::uint16_t>(std::stoi(server.Host().substr(server.Host().find(':') + 1)));
}

// A connection to the server in this folder. The first attempt reads the system's certificates and can take
// longer than the server waits.
struct Connection {
    Connection(const StandInServer& server, const TestFolder& folder) {
        while (!Stream) {
            try {
                Transport.emplace().Connect("127.0.0.1", PortOf(server));
                Stream.emplace(*Transport, "127.0.0.1", std::vector{folder / "authority.pem"});
            } catch (const NetworkError&) {
            }
        }
    }
    std::optional<TcpConnection> Transport;
    std::optional<TlsStream> Stream;
};

TEST_F(GameTest, TheStandInServerStopsWithoutWaitingForSilentConnections) {
    const TestFolder folder;
    auto server = std::make_unique<StandInServer>(StandInServer::Options{folder.Path(), ""});
    const Connection afterHandshake(*server, folder);
    std::array<TcpConnection, 9> beforeHandshake;
    for (TcpConnection& connection : beforeHandshake) connection.Connect("127.0.0.1", PortOf(*server));
    std::this_thread::sleep_for(std::chrono::milliseconds(300)); // the server now waits for the first one

    const auto end = std::async(std::launch::async, [&] { server.reset(); });
    EXPECT_EQ(end.wait_for(std::chrono::seconds(25)), std::future_status::ready)
        << "the library would wait 5 s for each connection";
}

TEST_F(GameTest, TheStandInServerFinishesItsAnswerWhenItStops) {
    const TestFolder folder;
    constexpr std::size_t size = 20'000'000; // more than the system's buffers hold
    Files::WriteWhole(folder / "content.xml",
                      "<server><abTest cohort='large'>" + std::string(size, 'x') + "</abTest></server>");
    auto server =
        std::make_unique<StandInServer>(StandInServer::Options{folder.Path(), folder / "content.xml"});
    Connection connection(*server, folder);
    TlsStream& stream = *connection.Stream;
    stream.Write("GET /abtests/large.json HTTP/1.1\r\n\r\n");
    std::vector<char> part(100'000);
    std::size_t received = stream.Read(part);

    const std::uint16_t port = PortOf(*server);
    const std::jthread stop([&] { server.reset(); });
    const auto isListening = [port] {
        try {
            TcpConnection().Connect("127.0.0.1", port);
            return true;
        } catch (const NetworkError&) {
            return false;
        }
    };
    while (isListening()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    while (received < size) {
        const std::size_t count = stream.Read(part);
        ASSERT_GT(count, 0u) << received;
        received += count;
    }
}

TEST_F(GameTest, TheStandInServerReportsAnAccountThatItCannotDelete) {
    const TestFolder folder;
    Files::MakeFolder(folder / "accounts.db"); // so that the database cannot be opened
    StandInServer server({folder.Path(), ""});
    EXPECT_THROW(server.DeleteAccount(1), Error);
}

} // namespace
