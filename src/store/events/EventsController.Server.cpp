#include "store/events/EventsController.h"
#include "analytics/Telemetry.h"
#include "platform/objects/Random.h"
#include "profile/PlayerState.h"
#include "profile/PlayerStateWriter.h"
#include "server/ServerDispatchEvents.h"
#include "server/ServerDispatchMessages.h"

// What the server sends about the live events.
namespace Zephrun {
namespace {

// Whether telemetry reports that the player wins no ranking reward. `rank` counts from 1 and the tiers from
// 0, so this includes the last rank that is paid.
bool IsOutOfRankingRewards(const Event& event, int32_t rank) {
    const int32_t tier = event.CalcRewardIndexFromRank(rank);
    return tier < 0 || tier >= event.GetNumRankingRewards();
}

bool HasMissedPromotion(const Event& event) {
    int32_t position = 0, total = 0;
    event.LocalPlayerRanking(position, total);
    return event.GetPromotionRank() < position;
}

// Reports how a closed event has ended for the player.
void ReportEnd(const Event& event) {
    const std::string_view result = event.PercentageComplete() >= 100 ? "Event Complete" : "Event Fail";
    switch (event.EventClassification()) {
        using enum EventDefinition::Classification;
    case Progress: {
        Telemetry::A13_ProgressEventAction(event, result);
        int32_t position = 0, total = 0;
        event.LocalPlayerRanking(position, total);
        if (IsOutOfRankingRewards(event, position))
            Telemetry::A14_LeaderboardEventAction(event, "Event Fail");
        return;
    }
    case Ranking:
        if (!event.LatestReward().empty() && (HasMissedPromotion(event) || event.PromotionConfirmed()))
            Telemetry::A15_RankingEventAction(event, "Event End");
        return;
    case Daily:
        return Telemetry::A17_DailyEventAction(event, result);
    case Global:
        return Telemetry::A16_GlobalEventAction(event, result);
    }
}

} // namespace

void EventsController::Event_EventDefinitionsUpdated() {
    const auto& definitions = ServerDispatchEvents::Instance()->EventDefinitions();
    m_newEvents = 0;
    for (const std::shared_ptr<EventDefinition>& definition : definitions) {
        if (!definition->IsValid()) continue;
        std::shared_ptr<Event> event = FindEvent(*definition);
        if (event) {
            event->UpdateDefinition(definition);
        } else {
            event = std::make_shared<Event>(definition);
            m_events.push_back(event);
            ++m_newEvents;
            // All players share its progress, so it counts before the player's first run.
            m_refreshEvents |= event->EventClassification() == Classification::Global;
        }
        LoadEventBannerImage(*event);
    }
    std::erase_if(m_events, [&](const std::shared_ptr<Event>& event) {
        return !std::ranges::count(definitions, event->EventId(),
                                   [](const auto& definition) { return definition->EventId(); });
    });

    if (const PlayerState* profile = PlayerState::Instance()) {
        std::vector<int32_t> dead = profile->EnteredEvents;
        std::erase_if(dead, HasEvent);
        if (!dead.empty()) {
            PlayerStateWriter writer("Removing Dead Entered Events");
            for (const int32_t eventId : dead) writer.PlayerState.RemoveEnteredEvent(eventId);
        }
    }
    SortEvents();
    RefreshEventBanners();
}

void EventsController::OnAccountChange() {
    if (IsNull()) return;
    for (std::shared_ptr<Event>& event : Instance()->m_events)
        event = std::make_shared<Event>(std::make_shared<EventDefinition>(event->Def()));
    Instance()->m_processedMessages.clear();
    Instance()->Event_EventPlayerRankChanged();
}

void EventsController::Event_EventPlayerRankChanged() {
    for (const std::shared_ptr<Event>& event : m_events) LoadEventBannerImage(*event);
}

void EventsController::Event_EventDataUpdated(const EventDataResponse& response) {
    m_refreshNotifications = true;
    for (const EventData& data : response.m_eventDatas) {
        if (const std::shared_ptr<Event> event = FindEvent(data.m_eventId)) ApplyEventData(*event, data);
    }
}

void EventsController::ApplyEventData(Event& event, const EventData& data) {
    const bool isClosed = data.m_eventState == EventDef::Closed;
    event.SetProgress(data.m_eventProgress);
    if (event.EventClassification() == Classification::Global) {
        event.SetGlobalProgress(data.m_eventGlobalProgress, data.m_eventGlobalProgressVelocity);
        event.SetSegments(data.m_segments);
    } else {
        event.SetLeaderboard(data.m_entries, data.m_rankUpThreshold, isClosed);
    }
    if (!event.IsOpen()) return;
    if (isClosed) {
        event.CloseEvent();
        ReportEnd(event);
    } else if (event.HasFinished() && event.EventClassification() != Classification::Daily) {
        // The server is still working out the result.
        DelayedRefreshEventData(event.EventId(), 64 + Random::Range(0.0f, 64.0f), true);
    }
}

void EventsController::Event_OnInboxMessagesHasNewMessage() {
    // An id outside the list of messages leaves all of them to "OnInboxMessagesFetched", which follows.
    const int64_t lastMessageId = ServerDispatchMessages::LastFetchedMessageId();
    if (std::in_range<int32_t>(lastMessageId))
        ProcessServerDispatchMessages(static_cast<int32_t>(lastMessageId));
}

void EventsController::ProcessServerDispatchMessages(int32_t startIndex) {
    const std::vector<ServerDispatchMessages::MessageEntry>* const messages =
        ServerDispatchMessages::Messages();
    if (!messages || startIndex < 0) return;
    for (std::size_t i = startIndex; i < messages->size(); ++i) {
        const ServerDispatchMessages::MessageEntry& message = (*messages)[i];
        if (std::ranges::count(m_processedMessages, message.MessageID())) continue;
        const std::shared_ptr<Event> event = FindEvent(message.EventId());
        if (event && ProcessRewardMessage(*event, message.MessageType(), message.GiftProductId()))
            m_processedMessages.push_back(message.MessageID());
    }
}

bool EventsController::ProcessRewardMessage(Event& event, int32_t messageType, const std::string& productId) {
    constexpr std::string_view reward = "Event Reward", end = "Event End";
    const Classification classification = event.EventClassification();
    switch (messageType) {
    case MessageItem::EventRank:
        event.SetPromotionConfirmed();
        if (!event.IsOpen() && !event.LatestReward().empty()) Telemetry::A15_RankingEventAction(event, end);
        return false;
    case MessageItem::EventRewardProgress:
        event.SetLatestReward(productId);
        if (classification == Classification::Global) Telemetry::A16_GlobalEventAction(event, reward);
        if (classification == Classification::Daily) Telemetry::A17_DailyEventAction(event, reward);
        if (classification == Classification::Progress && event.IsOpen())
            Telemetry::A13_ProgressEventAction(event, reward);
        return true;
    case MessageItem::EventRewardFinal:
        event.SetLatestReward(productId);
        if (classification == Classification::Global) Telemetry::A16_GlobalEventAction(event, reward);
        if (classification == Classification::Ranking && !event.IsOpen() &&
            (HasMissedPromotion(event) || event.PromotionConfirmed()))
            Telemetry::A15_RankingEventAction(event, end);
        if (classification == Classification::Progress)
            Telemetry::A14_LeaderboardEventAction(event, "Event Complete");
        return true;
    default:
        return false;
    }
}

} // namespace Zephrun
