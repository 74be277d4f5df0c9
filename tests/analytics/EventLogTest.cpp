#include "analytics/EventLog.h"
#include "analytics/PQPlugin.h"
#include "analytics/TrackingEvent.h"
#include "platform/files/Files.h"
#include "shell/flow/GameFlow.h"
#include "tests/GameTest.h"
#include "tests/platform/EngineTest.h"

#include <regex>

namespace Zephrun {
namespace {

// Replaces each line that is a date and time in the log's format.
std::string ReadWithoutDates(const std::string& path) {
    static const std::regex date(R"((^|\n)\d\d/\d\d/\d{4} \d\d:\d\d:\d\d\n)");
    return std::regex_replace(Files::ReadWhole(path).value_or("no file"), date, "$1DATE\n");
}

class EventLogTest : public EngineTest {
protected:
    EventLogTest() { Files::SetDataFolder(m_folder.Path()); }
    ~EventLogTest() override { Files::SetDataFolder({}); }

    const TestFolder m_folder;
};

TEST_F(EventLogTest, WritesTheFormatsOfBothFiles) {
    Console::HideAccount("0123456789abcdef");
    TelemetryEvent event("Sale");
    event.AddParameter("FacebookID", "0123456789abcdef");
    event.AddParameter("Item", "金环");
    event.AddParameter("Missing", std::optional<std::string>());
    event.AddParameter("Price", 0.1f);
    event.AddParameter("Item", "");
    PQPlugin::Analytics::SendTelemetryEvent(event);
    PQPlugin::Analytics::SendTelemetryEvent(TelemetryEvent("Empty"));
    EXPECT_EQ(ReadWithoutDates(m_folder / "telemetry_events.log"),
              "DATE\nSale\nFacebookID: <account>\nItem: 金环\nPrice: 0.1\nItem: \n\nDATE\nEmpty\n");

    EXPECT_FALSE(TrackingEvent::Inited());
    TrackingEvent::Send("af_b", {{"z", "1"}, {"a", ""}});
    TrackingEvent::Send("af_a", {});
    EXPECT_EQ(ReadWithoutDates(m_folder / "tracking_log.txt"),
              "=========================\naf_b\n\nz : 1\n\na : \n=========================\naf_a\n");
}

TEST_F(EventLogTest, TheFilesOnlyGrow) {
    const std::string earlier(10'000'000, 'x');
    Files::WriteWhole(m_folder / "tracking_log.txt", earlier);
    for (const char* name : {"a", "b"}) TrackingEvent::Send(name, {});
    EXPECT_TRUE(Files::ReadWhole(m_folder / "tracking_log.txt") ==
                earlier + "=========================\na\n=========================\nb\n");
}

TEST_F(EventLogTest, EventsThatCannotBeWrittenAreLost) {
    Files::WriteWhole(m_folder / "file", "");
    Files::SetDataFolder(m_folder / "file/folder");
    TrackingEvent::Send("lost", {});
    EXPECT_EQ(TakeErrors().size(), 1u);
    Files::SetDataFolder(m_folder.Path());
    TrackingEvent::Send("written", {});
    EXPECT_EQ(ReadWithoutDates(m_folder / "tracking_log.txt"), "=========================\nwritten\n");
}

class EventLogInAGame : public GameTest {
protected:
    std::string TrackingLog() const {
        return Files::ReadWhole(DataFolder() / "tracking_log.txt").value_or("");
    }
};

TEST_F(EventLogInAGame, KeepsTheTextOfARunInMemory) {
    Start();
    StartRun();
    const std::string before = TrackingLog();
    TrackingEvent::Send("af_during_the_run", {});
    RunFor(1);
    EXPECT_EQ(TrackingLog(), before);
    EventLog::Flush();
    EXPECT_EQ(TrackingLog(), before + "=========================\naf_during_the_run\n");

    // The profile reports the end of the session while the game quits.
    ASSERT_TRUE(GameFlow::RunInProgress());
    Stop();
    EXPECT_NE(TrackingLog().find("zr_session_end\n\ngoldRingsBalance : 0\n\nkorrinRingsBalance : "),
              std::string::npos);
}

} // namespace
} // namespace Zephrun
