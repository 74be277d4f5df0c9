#include "standins/server/StandInServer.h"

#include "platform/text/Format.h"
#include "tests/GameTest.h"

namespace {

using namespace Zephrun;
using platform::Format;

// Runs the program curl and returns what it prints.
std::string Curl(const std::string& arguments) {
    FILE* const curl = popen(("curl --silent --noproxy '*' " + arguments).c_str(), "r");
    std::string output(1000, '\0');
    output.resize(fread(output.data(), 1, output.size(), curl));
    pclose(curl);
    return output;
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

} // namespace
