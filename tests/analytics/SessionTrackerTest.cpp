#include "analytics/SessionTracker.h"
#include "analytics/EventLog.h"
#include "analytics/pipeline/Payload.h"
#include "core/json/JSONSerializer.h"
#include "platform/objects/Time.h"
#include "server/ServerDispatch.h"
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
        PassTime(time);
        SetHidden(false);
        RunFor(1); // the server sets the clock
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
    // The names of the events, with the number and the length of the session.
    std::string TakeEventText() {
        std::string text;
        for (const auto& event : TakeEvents()) {
            const JSONHashtable& data = *event->GetObject("data");
            text += data.GetString("eventName");
            for (const char* detail : {"session_number", "session_length"}) {
                const auto value = data.GetObject("eventDetail")->TryGet<int32_t>(detail);
                if (value) text += ":" + ToText(*value);
            }
            text += " ";
        }
        return text;
    }

private:
    std::size_t m_readLength = 0;
};

TEST_F(PlaySessions, EndAfterAnAbsenceOfMoreThanHalfAnHour) {
    Start();
    RunFor(1);
    EXPECT_EQ(TakeEventText(), "session_started:1 new_player ");
    const double start = Time::Real();
    for (const TimeSpan time : {TimeSpan(59s), TimeSpan(10min), TimeSpan(30min - 1s)}) Leave(time);
    EXPECT_EQ(TakeEventText(), "");
    // Only the absence of less than a minute counts as play.
    const int64_t played = std::llround(Time::Real() - start) + 1 + 59;
    Leave(30min + 1s);
    EXPECT_EQ(TakeEventText(), Format("session_ended:1:{0} session_started:2 ", played));

    Restart();
    RunFor(1);
    EXPECT_EQ(SessionID(), 2) << "a quick restart continues the session";
    SetHidden(true);
    RunFrame();
    PassTime(31min);
    Restart();
    RunFor(1);
    EXPECT_EQ(SessionID(), 3);
}

TEST_F(PlaySessions, ARunIsReportedWithItsPlayerAndSession) {
    Start();
    StartRun();
    const std::vector<JSONPtr<JSONHashtable>> events = TakeEvents();
    ASSERT_EQ(events.size(), 3u);
    const JSONHashtable& data = *events.back()->GetObject("data");
    const JSONHashtable& session = *data.GetObject("session");
    for (const auto& event : events)
        EXPECT_EQ(event->GetObject("data")->GetObject("session")->GetString("session_id"), "1");
    EXPECT_EQ(Format("{0} {1} {2} {3} {4}", data.GetString("eventName"),
                     data.GetObject("eventDetail")->GetString("run_mode"), session.GetString("account_id"),
                     session.GetString("session_id"), session.GetInt("event_idx")),
              Format("run_start FreeRun {0} 1 2", ServerDispatch::LocalPlayerID()));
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

TEST_F(SessionNumbers, AreReportedWithTheFirstAccountOfTheProcess) {
    for (const char* setting : {"adverts.phoneUnit", "adverts.tabletUnit"})
        SettingsFile::Override(setting, "unit");
    Object::Make("server").Add<ServerDispatch>();
    const auto accountAfterLoading = [](int64_t player) {
        PQPropertyList save;
        save.AddProperty("ServerDispatch_LastUsedPlayerID", player);
        PQEventDispatch::GenerateEvent(EventNames::OnPropertyStoreLoad, save);
        IPayload payload;
        PayloadDataProvider::SetPayloadLateData(payload);
        return payload.AccountID;
    };
    EXPECT_EQ(accountAfterLoading(5), "5");
    EXPECT_EQ(accountAfterLoading(6), "5");
}

} // namespace
} // namespace Zephrun
