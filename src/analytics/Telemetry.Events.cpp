#include "analytics/Telemetry.h"

#include "core/values/Saturating.h"
#include "server/ServerDispatchEvents.h"
#include "store/events/Event.h"

namespace Zephrun {
namespace {

void AddCompletion(TelemetryEvent& report, const Event& event) {
    report.AddParameter("CompletionPercent", SaturatingCast<int32_t>(event.PercentageComplete()));
}

void AddRanking(TelemetryEvent& report, const Event& event) {
    int32_t position = 0, size = 0;
    event.LocalPlayerRanking(position, size);
    report.AddParameter("LeaderboardPosition", position);
    report.AddParameter("LeaderboardSize", size);
}

void AddBracketAndCompletion(TelemetryEvent& report, const Event& event) {
    int32_t position = 0, size = 0;
    event.LocalPlayerRanking(position, size);
    report.AddParameter("CurrentBracket", event.GetSegmentPercentage(position - 1)); // positions count from 1
    AddCompletion(report, event);
}

} // namespace

// How the events of one kind differ from those of the others.
struct Telemetry::EventActionKind {
    std::string_view EventType;
    std::string_view RewardState; // in this state the player's latest reward is reported
    void (*AddResult)(TelemetryEvent& report, const Event& event);
    bool HasLeagues = false;
};

void Telemetry::SendEventAction(const EventActionKind& kind, const Event& event, std::string_view state) {
    const auto seconds = [](TimeSpan time) {
        return std::chrono::duration_cast<std::chrono::seconds>(time).count();
    };
    TelemetryEvent report(kind.EventType);
    report.AddParameter("EventId", event.EventId());
    report.AddParameter("EventAction", state);
    report.AddParameter("TimeSinceEventStart", -seconds(event.TimeUntilStart()));
    report.AddParameter("TimeToEventEnd", seconds(event.TimeRemaining()));
    if (state == kind.RewardState) {
        if (kind.HasLeagues)
            report.AddParameter("NewLeague",
                                ServerDispatchEvents::PlayerRank() + (event.PromotionConfirmed() ? 1 : 0));
        report.AddParameter("RewardItem", event.LatestReward());
        report.AddParameter("RewardQuantity", 1);
    }
    AddCommonTelemetryData(report);
    kind.AddResult(report, event);
    SendTelemetryEventInternal(std::move(report));
}

void Telemetry::A13_ProgressEventAction(const Event& theEvent, std::string_view eventState) {
    SendEventAction({"ProgressEventAction", "Event Reward", AddCompletion}, theEvent, eventState);
}
void Telemetry::A14_LeaderboardEventAction(const Event& theEvent, std::string_view eventState) {
    SendEventAction({"LeaderboardEventAction", "Event Complete", AddRanking}, theEvent, eventState);
}
void Telemetry::A15_RankingEventAction(const Event& theEvent, std::string_view eventState) {
    SendEventAction({"RankingEventAction", "Event End", AddRanking, true}, theEvent, eventState);
}
void Telemetry::A16_GlobalEventAction(const Event& theEvent, std::string_view eventState) {
    SendEventAction({"GlobalEventAction", "Event Reward", AddBracketAndCompletion}, theEvent, eventState);
}
void Telemetry::A17_DailyEventAction(const Event& theEvent, std::string_view eventState) {
    SendEventAction({"DailyEventAction", "Event Reward", AddCompletion}, theEvent, eventState);
}

} // namespace Zephrun
