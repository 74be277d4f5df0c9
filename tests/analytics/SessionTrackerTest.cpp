#include "analytics/SessionTracker.h"
#include "analytics/EventLog.h"
#include "analytics/pipeline/AnalyticsFiles.h"
#include "platform/objects/Time.h"
#include "tests/GameTest.h"
#include "tests/profile/ProfileTest.h"

namespace Zephrun {
namespace {

using namespace std::chrono_literals;

class PlaySessions : public GameTest {
protected:
    static int32_t SessionID() { return ProcessManager::GetSystem<SessionTracker>()->SessionID(); }

    // Hides the game for this time.
    void Leave(TimeSpan time) {
        SetHidden(true);
        RunFrame();
        Time::SetWallClock(Time::UtcNow() + time);
        SetHidden(false);
        RunFrame();
    }

    // Returns the analytics events that were logged since the last call.
    std::vector<JSONPtr<JSONHashtable>> TakeEvents() {
        EventLog::Flush();
        const std::string log = Files::ReadWhole(DataFolder() / "telemetry_events.log").value_or("");
        std::istringstream lines(log.substr(std::min(std::exchange(m_readLength, log.size()), log.size())));
        std::vector<JSONPtr<JSONHashtable>> events;
        for (std::string line; std::getline(lines, line);) {
            if (line.starts_with("{\"data\"")) events.push_back(JSONSerializer::Decode<JSONHashtable>(line));
        }
        return events;
    }
    // The names of the events, each followed by its details.
    std::string TakeEventText() {
        std::string text;
        for (const auto& event : TakeEvents()) {
            const JSONHashtable& data = *event->GetObject("data");
            text += data.GetString("eventName") + JSONSerializer::Encode(*data.GetObject("eventDetail"));
        }
        return text;
    }

private:
    std::size_t m_readLength = 0;
};

TEST_F(PlaySessions, EndAfterAnAbsenceOfMoreThanHalfAnHour) {
    Start();
    RunUntil([] { return SessionID() == 1; });
    RunFor(1);
    std::cout << Files::ReadWhole(DataFolder() / "telemetry_events.log").value_or("") << "\n";
    EXPECT_EQ(TakeEventText(), "");
    Leave(59s);
    Leave(10min);
    Leave(30min - 1s);
    EXPECT_EQ(TakeEventText(), "");
    Leave(30min + 1s);
    EXPECT_EQ(TakeEventText(), "");
    EXPECT_EQ(SessionID(), 2);

    Restart();
    RunUntil([] { return SessionID() > 0; });
    EXPECT_EQ(SessionID(), 2);
    SetHidden(true);
    RunFrame();
    Time::SetWallClock(Time::UtcNow() + 31min);
    Restart();
    RunUntil([] { return SessionID() > 0; });
    EXPECT_EQ(SessionID(), 3);
    EXPECT_EQ(TakeEventText(), "");
}

// An exception in one load handler would keep the systems after it from loading, and the next save would
// write them empty.
TEST_F(PlaySessions, ADamagedSaveReachesEverySystem) {
    Start();
    PQPropertyStore::Save();
    const PQPropertyList saved = PQPropertyStore::ActiveProperties();
    EXPECT_GT(saved.Properties().size(), 100u);
    for (const char* damaged : {"?", "", "2000000000", "-1", "{\"a\":[1"}) {
        PQPropertyList list;
        for (const PQPropertyList::Property& property : saved.Properties())
            list.AddProperty(property.m_nameCRC, damaged);
        EXPECT_NO_THROW(PQEventDispatch::GenerateEvent(EventNames::OnPropertyStoreLoad, list)) << damaged;
    }
    TakeErrors();
}

class SessionNumbers : public ProfileTest {
protected:
    SessionNumbers() { m_tracker.ProcessSystemAction(SystemAction::AppInitialise, nullptr); }
    static int64_t Counted() { return PlayerStats::GetStat(PlayerStats::Stat::NumSessions_TotalProfile); }
    static bool HasSave() {
        return Files::Exists(PQPropertyStore::GetFilePath(PQPropertyStore::FileType::Primary));
    }

    SessionTracker m_tracker;
};

TEST_F(SessionNumbers, ArePausedWithoutASaveUntilTheSaveIsLoaded) {
    m_tracker.ApplicationPause(true);
    EXPECT_FALSE(HasSave());
    Load();
    std::filesystem::remove_all(m_folder.Path() + "/save");
    m_tracker.ApplicationPause(true);
    EXPECT_TRUE(HasSave());
}

TEST_F(SessionNumbers, ContinueFromTheBackup) {
    Load();
    PlayerStateWriter writer("nine sessions");
    PlayerStats::IncreaseStatBy(PlayerStats::GenericStat::NumSessions, 9);
    writer.Dispose();
    PQPropertyList save = PQPropertyStore::ActiveProperties();
    save.AddProperty("BackupSessionID", 12);
    save.AddProperty("SessionSuspendedTimestamp", PQTime::GetUnixTimestampMilliseconds());
    PQEventDispatch::GenerateEvent(EventNames::OnPropertyStoreLoad, save);

    PQPropertyList offline;
    PQEventDispatch::GenerateEvent(EventNames::OnPropertyStoreSave, offline);
    EXPECT_EQ(offline.AsInt("BackupSessionID"), 12) << "the backup must survive a start without a login";

    PQEventDispatch::GenerateEvent(EventNames::WQNETLoginComplete, true);
    EXPECT_EQ(m_tracker.SessionID(), 12);
    EXPECT_EQ(Counted(), 12);
    EXPECT_EQ(Pending().back(), "Resolve session ID conflict");
}

} // namespace
} // namespace Zephrun
