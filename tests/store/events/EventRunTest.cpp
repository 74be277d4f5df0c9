#include "core/events/PQEventDispatch.h"
#include "profile/PlayerStateManager.h"
#include "profile/PlayerStateWriter.h"
#include "screens/hud/GameplayHud.h"
#include "server/ServerDispatch.h"
#include "store/events/EventLeaderboard.h"
#include "store/events/EventsController.h"
#include "tests/EventFixtures.h"
#include "tests/SwapTest.h"

namespace {

using namespace Zephrun;

EventRewardDef TierAt(int32_t threshold) {
    EventRewardDef tier;
    tier.m_threshold = threshold;
    return tier;
}

class EventRun : public SwapTest {
protected:
    void StartOnPlainRoad() {
        SetRoad(PlainRoad);
        Start();
        SetRunSpeed(14);
        SetJunctionInterval(1000);
    }
    // Plays one run that collects this many rings. Returns the score that is reported to the server.
    std::optional<int64_t> Play(const std::shared_ptr<Event>& event, int32_t rings,
                                const std::string& reason = "Completed") {
        StartEventRun(event);
        Collect(rings);
        const std::optional<int64_t> score = End(reason);
        WaitForResults();
        return score;
    }
    static void Collect(int32_t rings) {
        PlayerStats::IncreaseStatBy(PlayerStats::GenericStat::RingsCollected, rings);
    }
    static std::optional<int64_t> End(const std::string& reason = "Completed") {
        PlayerStateWriter writer("End of the test's run");
        PQEventDispatch::GenerateEvent(EventNames::EndRunning, writer, reason);
        const std::optional<EventScoreReport> report = writer.EventScoreData();
        writer.Dispose();
        if (!report) return {};
        return report->m_score;
    }
    static std::shared_ptr<Event> MakeRingEvent(EventDef::EventType type = EventDef::Progress,
                                                bool countsBestRun = false) {
        return MakeEvent([=](EventDef& data) {
            data.m_type = type;
            data.m_scoringStat = "collect_rings";
            if (type == EventDef::Progress) data.m_progressRewards = {TierAt(100), TierAt(250), TierAt(500)};
            if (!countsBestRun) return;
            data.m_params.emplace_back().m_key = "updatescorenotadd";
            data.m_params.back().m_value = "true";
        });
    }
};

TEST_F(EventRun, AddsItsScoreOrKeepsTheBest) {
    StartOnPlainRoad();
    struct Case {
        EventDef::EventType Type;
        bool CountsBestRun;
        int32_t Before, Rings, Reported, After;
    };
    for (const Case& c : {Case{EventDef::Progress, false, 300, 250, 250, 550},
                          {EventDef::Progress, true, 300, 250, 0, 300},
                          {EventDef::Progress, true, 300, 420, 120, 420},
                          {EventDef::Ranking, false, 900, 250, 250, 250}}) {
        const auto event = MakeRingEvent(c.Type, c.CountsBestRun);
        event->SetProgress(c.Before);
        EventLeaderboardEntry row;
        row.m_playerId = ServerDispatch::SafeLocalPlayerID();
        row.m_score = c.Before;
        event->SetLeaderboard(std::vector{row}, 4, false);
        EXPECT_EQ(Play(event, c.Rings), c.Reported);
        EXPECT_EQ(event->Progress(), c.After);
        EXPECT_EQ(event->GetLocalPlayerScore(), std::max(c.Before, c.After));
        EXPECT_TRUE(EventsController::HasEnteredEvent(event->EventId()));
        EXPECT_FALSE(EventsController::HasEnrolledEvent());
    }
}

TEST_F(EventRun, ReportsNoScoreIfThePlayerQuits) {
    StartOnPlainRoad();
    const auto event = MakeRingEvent();
    event->SetProgress(240);
    EXPECT_EQ(Play(event, 50, "Cancelled"), std::nullopt);
    EXPECT_EQ(event->Progress(), 240);
    EXPECT_FALSE(EventsController::HasEnteredEvent(event->EventId()));
    EXPECT_EQ(Play(event, 50), 50) << "the next run counts again";
}

TEST_F(EventRun, AnnouncesEachTierOnceAndAllocatesNothingInBetween) {
    StartOnPlainRoad();
    const auto event = MakeRingEvent();
    event->SetProgress(240);
    StartEventRun(event);
    const auto notice = [&] {
        RunFrame();
        auto& hud = *Scenes::FindFirst<GameplayHud>();
        return std::exchange(hud.EventHeaderText, "") + "|" + std::exchange(hud.EventText, "");
    };
    EXPECT_EQ(notice(), "|") << "the first tier was reached in an earlier run";
    Collect(9);
    EXPECT_EQ(notice(), "|");
    Collect(1);
    EXPECT_EQ(notice(), "第2阶段完成！|收集250个金环");
    EXPECT_TRUE(ScreenText().find("收集250个金环") != std::string::npos);
    EXPECT_EQ(notice(), "|");
    EXPECT_EQ(CountAllocations(8), 0);
    const auto next = MakeRingEvent();
    next->SetProgress(240);
    next->Enrol();
    next->Update();
    EXPECT_EQ(notice(), "|") << "its own run has not started yet";
    next->ConcludeEvent(false);
    End();
}

TEST_F(EventRun, CountsOnlyTheTurnsOfTheRequiredCharacter) {
    PrepareTeam(Fenlo, Velko, Brakka);
    const auto makeEventFor = [](const char* character) {
        return MakeEvent([=](EventDef& data) {
            data.m_scoringStat = "distance";
            data.m_requiredCharacter = character;
        });
    };
    const auto velkosEvent = makeEventFor("Velko"), fenlosEvent = makeEventFor("Fenlo");
    fenlosEvent->Enrol(); // a second event in the same run, for comparison
    StartEventRun(velkosEvent);
    EXPECT_EQ(fenlosEvent->Progress(), 0);
    SwapTo(0);
    const int64_t velkosPart = velkosEvent->Progress();
    EXPECT_GT(velkosPart, 30);
    LeaveTunnel();
    RunFor(1);
    End();
    EXPECT_EQ(velkosEvent->Progress(), velkosPart);
    EXPECT_GT(fenlosEvent->Progress(), 20);
    EXPECT_EQ(velkosPart + fenlosEvent->Progress(), GetStat(Stat::DistanceRun_Run));
}

TEST_F(EventRun, CountsEvenIfTheEventEndsDuringTheRun) {
    StartOnPlainRoad();
    for (const bool isClosedByServer : {false, true}) {
        const auto event = MakeRingEvent();
        StartEventRun(event);
        if (isClosedByServer) {
            event->CloseEvent();
        } else {
            event->UpdateDefinition(MakeEventDefinition([](EventDef& data) {
                data.m_scoringStat = "collect_rings";
                data.m_endTimeUTC = PQTime::GetUnixTimestampMilliseconds() - 1;
            }));
        }
        RunFor(0.5);
        EXPECT_TRUE(event->HasExpired() && EventsController::HasEnrolledEvent());
        Collect(30);
        EXPECT_EQ(End(), 30);
        WaitForResults();
        event->Update();
        EXPECT_TRUE(event->HasFinished());
    }
}

TEST_F(EventRun, OnlyADailyEventEndsWithItsGoal) {
    StartOnPlainRoad();
    for (const auto type : {EventDef::Progress, EventDef::Daily, EventDef::Global}) {
        const auto makeEvent = [=](int32_t progress) {
            const auto event = MakeEvent([=](EventDef& data) {
                data.m_type = type;
                data.m_scoringStat = "collect_rings";
                data.m_progressRewards = {TierAt(100), TierAt(500)};
            });
            event->SetProgress(progress);
            return event;
        };
        const auto event = makeEvent(300);
        Play(event, 100);
        event->Update();
        EXPECT_FALSE(event->HasFinished()) << type;
        Play(event, 100);
        EXPECT_EQ(event->HasFinished(), type == EventDef::Daily) << type;
        const auto restored = makeEvent(500); // as after a restart
        restored->Update();
        EXPECT_EQ(restored->HasFinished(), type == EventDef::Daily) << type;
    }
}

// The server's answer may arrive during a run, and not include the previous run yet.
TEST_F(EventRun, KeepsItsScoreWhenTheServerSendsAnOlderProgress) {
    StartOnPlainRoad();
    struct Case {
        EventDef::EventType Type;
        int32_t Before;
    };
    for (const Case& c : {Case{EventDef::Ranking, 0}, {EventDef::Progress, 300}}) {
        const auto event = MakeRingEvent(c.Type);
        event->SetProgress(300);
        StartEventRun(event);
        Collect(70);
        event->SetProgress(20);
        EXPECT_EQ(event->Progress(), c.Before + 70);
        EXPECT_EQ(End(), 70);
        WaitForResults();
        event->SetProgress(20);
        EXPECT_EQ(event->Progress(), 20);
    }
}

} // namespace
