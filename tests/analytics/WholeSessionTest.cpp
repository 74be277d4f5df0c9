/*
 * Plays one session from the start through a run, a payment and a purchase to the end, and then
 * reads the log files it left. During the run the files in the data folder must not change; after
 * Stop the logs must have their events in order, no events may be waiting, and the JSON lines must
 * parse.
 */
#include "platform/files/Files.h"
#include "platform/json/JsonTree.h"
#include "publisher/payments/MarovoSDKPay.h"
#include "shell/flow/GameFlow.h"
#include "store/Vendor.h"
#include "tests/RunTest.h"

#include <filesystem>
#include <sstream>

namespace {

using namespace Zephrun;

class WholeSession : public RunTest {
protected:
    using FileState = std::pair<std::uintmax_t, std::filesystem::file_time_type>;

    // The size and the time of each file in the data folder.
    std::map<std::string, FileState> FileStates() const {
        // The time is kept beside the size, so that a file rewritten with the same length is
        // noticed too.
        std::map<std::string, FileState> states;
        for (const auto& file : std::filesystem::recursive_directory_iterator(DataFolder().Path())) {
            if (file.is_regular_file()) states[file.path()] = {file.file_size(), file.last_write_time()};
        }
        return states;
    }
    // A missing file reads as empty text, which then fails in ExpectInOrder at the first part.
    std::string Read(const std::string& name) const {
        return Files::ReadWhole(DataFolder() / name).value_or("");
    }
};

// Each search begins where the last part was found, so other events may stand in between. The line
// breaks around a name keep it from matching inside a longer line.
void ExpectInOrder(const std::string& log, std::initializer_list<std::string_view> parts) {
    std::size_t position = 0;
    for (const std::string_view part : parts) {
        position = log.find(part, position);
        ASSERT_NE(position, std::string::npos) << part << " is missing or comes too early in:\n" << log;
    }
}

TEST_F(WholeSession, LeavesCompleteLogsAndWritesNothingDuringTheRun) {
    SetSetting("publisher.payment", "silent");
    StartOn(PlainRoad);
    RunFor(1);
    const auto files = FileStates();
    RunFor(5);
    // Had the run ended early, unchanged files would prove nothing about it.
    ASSERT_TRUE(GameFlow::RunInProgress());
    EXPECT_EQ(FileStates(), files);
    Runner().KillPlayer();
    WaitForResults();

    Vendor::AttemptPurchase("KorrinRingPack1", 0, true, {});
    RunFor(0.5);
    MarovoSDKPay::Instance().OnPayFinshResult(ZNADPayEnum::Success, "zephrun.korrin_rings_1", "an order");
    RunFor(1);
    Vendor::AttemptPurchase("Ticket", 0, true, {});
    // The logs are read after the game has ended, because the end of the session is among the
    // expected entries.
    Stop();

    const std::string telemetry = Read("telemetry_events.log");
    ExpectInOrder(telemetry,
                  {"\nBootTime\n", "\nSessionInfo\n", "\"session_started\"", "\"run_start\"", "\nEndRun\n",
                   "\nBenefitGranted\n", "\nIAPCompletedClient\n", "\nBenefitUsed\n"});
    ExpectInOrder(Read("tracking_log.txt"), {"\nzr_pve_runend\n", "\naf_purchase\n", "\naf_spent_credits\n",
                                             "\nzr_session_end\n\ngoldRingsBalance : 0\n"});
    // Every event has been sent.
    EXPECT_FALSE(Files::Exists(DataFolder() / "pending_events.log"));
    EXPECT_FALSE(Files::Exists(DataFolder() / "failed_events.log"));
    std::istringstream lines(telemetry + Read("persistent_data.log"));
    int jsonLines = 0;
    for (std::string line; std::getline(lines, line);) {
        // The logs mix plain text with JSON, and a line counts as JSON if it begins with a brace.
        // The minimum of three below keeps the loop from passing without having parsed anything.
        if (!line.starts_with('{')) continue;
        ++jsonLines;
        EXPECT_TRUE(JsonTree::Parse(line)) << line;
    }
    EXPECT_GE(jsonLines, 3);
}

} // namespace
