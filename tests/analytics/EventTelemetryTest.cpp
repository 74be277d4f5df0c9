#include "analytics/Telemetry.h"
#include "core/events/PQEventDispatch.h"
#include "server/ServerDispatch.h"
#include "server/ServerDispatchEvents.h"
#include "store/events/EventsController.h"
#include "tests/EventFixtures.h"
#include "tests/analytics/SentTelemetry.h"

namespace Zephrun {
namespace {

class EventTelemetry : public GameTest {
protected:
    // The player is the second of three, in the second of three bands, and has reached 45.6 percent.
    static std::shared_ptr<Event> MakeEventInProgress(EventDef::EventType type) {
        const auto event = MakeEvent([&](EventDef& data) {
            data.m_type = type;
            data.m_globalProgressTarget = 1000;
            data.m_progressRewards.emplace_back().m_threshold = 1000;
            data.m_startTimeUTC -= 500; // away from the full second
            data.m_endTimeUTC += 500;
        });
        event->SetProgress(456);
        event->SetGlobalProgress(456, 0);
        std::vector<EventLeaderboardEntry> entries(3);
        std::vector<EventSegmentEntry> bands(3);
        for (int32_t i = 0; i < 3; ++i) {
            entries[i].m_playerId = i == 1 ? ServerDispatch::SafeLocalPlayerID() : 1000 + i;
            entries[i].m_score = 900 - 200 * i;
            bands[i].m_score = 800 - 400 * i;
            bands[i].m_percent = 10 + 20 * i;
        }
        event->SetLeaderboard(entries, 1, false);
        event->SetSegments(bands);
        event->SetLatestReward("GoldBox");
        return event;
    }

    SentTelemetry m_telemetry{DataFolder()};
};

TEST_F(EventTelemetry, EachKindReportsItsRewardAndTheStanding) {
    Start();
    using Action = void (*)(const Event&, std::string_view);
    struct Case {
        EventDef::EventType Type;
        Action Report;
        std::string_view RewardState;
        int32_t SecondsLeft;
        std::string Name, RewardKeys, RewardValues, ResultKeys, ResultValues;
    };
    const std::string league = ToText(ServerDispatchEvents::PlayerRank() + 1);
    const std::string rewardKeys = "RewardItem RewardQuantity ";
    const std::string rewardValues = "GoldBox|1|";
    const std::string ranking = "LeaderboardPosition LeaderboardSize ";
    for (const Case& c :
         {Case{EventDef::Progress, Telemetry::A13_ProgressEventAction, "Event Reward", 172800,
               "ProgressEventAction", rewardKeys, rewardValues, "CompletionPercent ", "45|"},
          {EventDef::Progress, Telemetry::A14_LeaderboardEventAction, "Event Complete", 172800,
           "LeaderboardEventAction", rewardKeys, rewardValues, ranking, "2|3|"},
          {EventDef::Ranking, Telemetry::A15_RankingEventAction, "Event End", 172800, "RankingEventAction",
           "NewLeague " + rewardKeys, league + "|" + rewardValues, ranking, "2|3|"},
          {EventDef::Global, Telemetry::A16_GlobalEventAction, "Event Reward", 172800, "GlobalEventAction",
           rewardKeys, rewardValues, "CurrentBracket CompletionPercent ", "30|45|"},
          {EventDef::Daily, Telemetry::A17_DailyEventAction, "Event Reward", 82799, "DailyEventAction",
           rewardKeys, rewardValues, "CompletionPercent ", "45|"}}) {
        const auto event = MakeEventInProgress(c.Type);
        event->SetPromotionConfirmed();
        m_telemetry.Take();
        c.Report(*event, c.RewardState);
        c.Report(*event, "Event Fail");
        const std::vector<SentEvent> sent = m_telemetry.Take(c.Name);
        ASSERT_EQ(sent.size(), 2u) << c.Name;
        const std::string head = "EventId EventAction TimeSinceEventStart TimeToEventEnd ";
        const std::string tail =
            "XP PlaysTotal MissionsCompletedTotal RunDistanceTotal RunDurationTotal CurrentLeague " +
            c.ResultKeys;
        EXPECT_EQ(sent[0].Keys(), head + c.RewardKeys + tail);
        EXPECT_EQ(sent[1].Keys(), head + tail);
        std::string values;
        for (const auto& [key, value] : sent[0].Parameters) {
            if (tail.find(key + " ") == tail.npos || c.ResultKeys.find(key + " ") != tail.npos)
                values += value + "|";
        }
        EXPECT_EQ(values, Format("7|{0}|3600|{1}|{2}{3}", c.RewardState, c.SecondsLeft, c.RewardValues,
                                 c.ResultValues));
    }
}

TEST_F(EventTelemetry, TheFirstEntryAndTheEndOfAnEventAreReported) {
    OfferEvents();
    Start();
    RunUntil([] { return EventsController::GetNumEvents() >= 4; });
    std::set<EventDefinition::Classification> classifications;
    m_telemetry.Take();
    for (int32_t i = 0; i < EventsController::GetNumEvents(); ++i) {
        const std::shared_ptr<Event> event = EventsController::GetEvent(i);
        if (!event->IsOpen() || !classifications.insert(event->EventClassification()).second) continue;
        EventsController::StartEventRun(event);

        EventDataResponse response;
        EventData& data = response.m_eventDatas.emplace_back();
        data.m_eventId = event->EventId();
        data.m_eventState = EventDef::Closed;
        event->SetLatestReward("GoldBox");
        event->SetPromotionConfirmed();
        PQEventDispatch::GenerateEvent(EventNames::EventDataUpdated, response);

        using enum EventDefinition::Classification;
        const std::map<EventDefinition::Classification, std::string> expected{
            {Progress, "ProgressEventAction Event Start|LeaderboardEventAction Event Start|"
                       "ProgressEventAction Event Fail|LeaderboardEventAction Event Fail|"},
            {Ranking, "RankingEventAction Event Start|RankingEventAction Event End|"},
            {Daily, "DailyEventAction Event Start|DailyEventAction Event Fail|"},
            {Global, "GlobalEventAction Event Start|GlobalEventAction Event Fail|"}};
        std::string actions;
        for (const SentEvent& sent : m_telemetry.Take())
            actions += sent.Type + " " + sent.Get({"EventAction"});
        EXPECT_EQ(actions, expected.at(event->EventClassification()));
    }
    EXPECT_EQ(classifications.size(), 4u);
}

} // namespace
} // namespace Zephrun
