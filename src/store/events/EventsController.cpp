#include "store/events/EventsController.h"

#include "analytics/Telemetry.h"
#include "core/events/PQEventDispatch.h"
#include "core/save/PQPropertyList.h"
#include "core/time/PQTime.h"
#include "profile/PlayerState.h"
#include "profile/PlayerStats.h"
#include "server/ServerDispatch.h"
#include "server/ServerDispatchEvents.h"
#include "ui/pages/PageIdentifiers.h"
#include "ui/stacks/OverlaySystem.h"

namespace Zephrun {

DESCRIBE_RECORD(EventsController::RankDisplayData, m_sprite, m_stringId, m_level)
DESCRIBE(EventsController, MonoSingleton<EventsController>, Event_StartRunning, Event_CutsceneFinished,
         Event_EventDefinitionsUpdated, Event_EventDataUpdated, Event_OnInboxMessagesHasNewMessage,
         Event_OnInboxMessagesFetched, Event_OnPropertyStoreSave, Event_OnPropertyStoreLoad,
         Event_EventPlayerRankChanged, Event_PlayerStateLoadComplete, m_eventRefreshTime,
         m_eventHurryUpWarningTime, m_eventNotificationThresholdInHours,
         m_miniProgressEventDisplayFinishedTimeInHours, m_miniProgressEventThresholdInHours,
         m_maxiProgressEventDisplayFinishedTimeInHours, m_timeAfterFirstEventUntilNotificationsAllowed,
         m_useDisplaySlotsFromServer, m_rankDisplayData, m_bannerSprites)

namespace {

constexpr auto dataRequestInterval = std::chrono::seconds(256);

} // namespace

void EventsController::OnStart() {
    MonoSingleton::OnStart();
    PQEventDispatch::RegisterInterest(EventNames::StartRunning, this);
    PQEventDispatch::RegisterInterest(EventNames::EventDefinitionsUpdated, this);
    PQEventDispatch::RegisterInterest(EventNames::EventDataUpdated, this);
    PQEventDispatch::RegisterInterest(EventNames::OnInboxMessagesHasNewMessage, this);
    PQEventDispatch::RegisterInterest(EventNames::OnInboxMessagesFetched, this);
    PQEventDispatch::RegisterInterest(EventNames::CutsceneFinished, this);
    PQEventDispatch::RegisterInterest(EventNames::OnPropertyStoreSave, this);
    PQEventDispatch::RegisterInterest(EventNames::OnPropertyStoreLoad, this);
    PQEventDispatch::RegisterInterest(EventNames::EventPlayerRankChanged, this);
    PQEventDispatch::RegisterInterest(EventNames::PlayerStateLoadComplete, this);
}

void EventsController::OnSuspend(bool suspended) {
    MonoSingleton::OnSuspend(suspended);
    if (!suspended) RefreshEvents();
}

// --- The list ---

const EventsController::EventList& EventsController::Events() {
    static const EventList none;
    return NotNull() ? Instance()->m_events : none;
}

std::shared_ptr<Event> EventsController::GetEvent(int32_t index) {
    if (index < 0) return EventRunEnded();
    return index < GetNumEvents() ? Events()[index] : nullptr;
}

std::shared_ptr<Event> EventsController::FindEvent(int32_t eventId) {
    const auto found =
        std::ranges::find(Events(), eventId, [](const auto& event) { return event->EventId(); });
    return found == Events().end() ? nullptr : *found;
}

bool EventsController::HasActiveEvents(Classification classification) {
    return std::ranges::any_of(Events(), [classification](const auto& event) {
        return event->EventClassification() == classification && !event->HasExpired();
    });
}

void EventsController::ClearNumNewEvents() {
    if (NotNull()) Instance()->m_newEvents = 0;
}

void EventsController::SortEvents() {
    // The place of each classification, in the order of their enumeration: daily events come first.
    constexpr std::array order{1, 2, 0, 3};
    const DateTime now = PQTime::Now(); // read once, so that the comparisons agree
    const auto key = [&](const std::shared_ptr<Event>& event) {
        const TimeSpan remaining = event->Def().Expiry() - now;
        const bool hasExpired = event->Def().IsClosed() || remaining < TimeSpan(0);
        return std::tuple(order.at(static_cast<std::size_t>(event->EventClassification())),
                          std::chrono::floor<std::chrono::seconds>(event->Duration()), hasExpired,
                          hasExpired ? -remaining : remaining);
    };
    std::ranges::stable_sort(m_events, {}, key);
}

// --- The player and the runs ---

bool EventsController::HasEnteredEvent(int32_t eventId) {
    const PlayerState* const profile = PlayerState::Instance();
    return profile && std::ranges::count(profile->EnteredEvents, eventId) > 0;
}

DateTime EventsController::FirstEventPlayTime() {
    const PlayerState* const profile = PlayerState::Instance();
    return profile ? profile->FirstEventPlayTime : DateTime();
}

const std::shared_ptr<Event>& EventsController::EnrolledEvent() {
    static const std::shared_ptr<Event> none;
    if (IsNull()) return none;
    // The server may have withdrawn the event during its run.
    if (const auto& active = Instance()->m_lastActiveEvent; active && active->Enrolled()) return active;
    const auto found = std::ranges::find_if(Events(), [](const auto& event) { return event->Enrolled(); });
    return found == Events().end() ? none : *found;
}

const std::string& EventsController::GetEnrolledEventTitle() {
    static const std::string none;
    return EnrolledEvent() ? EnrolledEvent()->Title() : none;
}

void EventsController::SetLastActiveEvent(std::shared_ptr<Event> event) {
    if (NotNull()) Instance()->m_lastActiveEvent = std::move(event);
}

void EventsController::SetEventRunEnded(std::shared_ptr<Event> event) {
    if (NotNull()) Instance()->m_eventRunEnded = std::move(event);
}

void EventsController::SetAskToEnableEventFinishNotification(bool ask) {
    if (NotNull()) Instance()->m_askToEnableEventFinishNotification = ask;
}

void EventsController::StartEventRun(const std::shared_ptr<Event>& runEvent) {
    if (PlayerStats* statistics = PlayerStats::Instance()) statistics->ResetStatsPerRun();
    runEvent->Enrol();
    if (HasEnteredEvent(runEvent->EventId())) return;
    constexpr std::string_view action = "Event Start";
    switch (runEvent->EventClassification()) {
    case Classification::Progress:
        Telemetry::A13_ProgressEventAction(*runEvent, action);
        return Telemetry::A14_LeaderboardEventAction(*runEvent, action);
    case Classification::Ranking:
        return Telemetry::A15_RankingEventAction(*runEvent, action);
    case Classification::Daily:
        return Telemetry::A17_DailyEventAction(*runEvent, action);
    case Classification::Global:
        return Telemetry::A16_GlobalEventAction(*runEvent, action);
    }
}

void EventsController::Event_CutsceneFinished() {
    if (HasEnrolledEvent()) OverlaySystem::Instance()->ShowPage(OverlayPageIdentifier::ingame_event);
}

// --- Every frame ---

void EventsController::OnFrame() {
    const std::shared_ptr<Event>& enrolled = EnrolledEvent();
    bool isEnrolledListed = false;
    int32_t startedEvents = 0;
    for (const std::shared_ptr<Event>& event : m_events) {
        event->Update();
        if (event->TimeUntilStart() <= TimeSpan(0)) ++startedEvents;
        isEnrolledListed |= event == enrolled;
    }
    if (enrolled && !isEnrolledListed) enrolled->Update(); // withdrawn, but its run goes on
    // An event that starts takes the place of an earlier one.
    if (std::exchange(m_startedEvents, startedEvents) != startedEvents) RefreshEventBanners();

    if (ServerDispatch::IsServerOnline()) {
        FirstTimeRefresh();
        RefreshData();
        CountDownDelayedRefreshes();
    }
    if (std::exchange(m_refreshNotifications, false)) PlanNotifications();
}

void EventsController::FirstTimeRefresh() {
    EventsController* const self = Instance();
    if (!self || self->m_firstRefreshComplete || !ServerDispatch::IsServerOnline()) return;
    self->m_refreshEvents = self->m_firstRefreshComplete = true;
}

void EventsController::RefreshEvents() {
    EventsController* const self = Instance();
    if (self && (!self->m_lastRefresh || Time::Uptime() - *self->m_lastRefresh > dataRequestInterval))
        self->m_refreshEvents = true;
}

void EventsController::RefreshData() {
    if (!m_refreshEvents) {
        m_refreshEvents = m_lastRefresh && Time::Uptime() - *m_lastRefresh > dataRequestInterval;
        return; // the request goes out in the next frame
    }
    std::vector<int32_t> ids;
    if (const PlayerState* profile = PlayerState::Instance()) ids = profile->EnteredEvents;
    for (const std::shared_ptr<Event>& event : m_events) {
        if (event->EventClassification() == Classification::Global && event->HasStarted() &&
            !event->HasFinished() && !std::ranges::count(ids, event->EventId()))
            ids.push_back(event->EventId());
    }
    if (!ids.empty()) ServerDispatchEvents::Instance()->EventsDataFetch(ids);
    m_refreshEvents = false;
    m_lastRefresh = Time::Uptime();
}

void EventsController::DelayedRefreshEventData(int32_t eventId, float delay, bool forceKeepAlive) {
    if (IsNull()) return;
    // Every answer about an event that still has no result plans the next request. Without this check, each
    // request from elsewhere would start another such series.
    std::vector<RefreshEventData>& planned = Instance()->m_delayedRefreshEvents;
    const bool isPlanned = std::ranges::any_of(planned, [&](const RefreshEventData& refresh) {
        return refresh.m_eventId == eventId && refresh.m_timeLeft <= delay &&
               refresh.m_forceKeepAlive >= forceKeepAlive;
    });
    if (!isPlanned) planned.push_back({delay, eventId, forceKeepAlive});
}

void EventsController::CountDownDelayedRefreshes() {
    std::erase_if(m_delayedRefreshEvents, [](RefreshEventData& refresh) {
        refresh.m_timeLeft -= Time::Delta();
        if (refresh.m_timeLeft > 0) return false;
        if (refresh.m_forceKeepAlive) ServerDispatch::ForceKeepAlive();
        ServerDispatchEvents::Instance()->EventDataFetch(refresh.m_eventId);
        return true;
    });
}

// --- Saving ---

void EventsController::Event_OnPropertyStoreSave(PQPropertyList& propertyList) {
    // The current run still counts after its event has ended or left the list.
    EventList events = m_events;
    const std::shared_ptr<Event>& enrolled = EnrolledEvent();
    if (enrolled && !std::ranges::count(events, enrolled)) events.push_back(enrolled);
    int32_t count = 0;
    for (const std::shared_ptr<Event>& event : events) {
        if (event->HasExpired() && event != enrolled && !HasEnteredEvent(event->EventId())) continue;
        event->OnPropertyStoreSave(propertyList, Format("Event_{0}", count++));
    }
    propertyList.AddProperty("Events_Count", count);
    propertyList.AddProperty("Processed_Messages_Count", m_processedMessages.size());
    for (std::size_t i = 0; i < m_processedMessages.size(); ++i)
        propertyList.AddProperty(Format("Event_Message_{0}", i), m_processedMessages[i]);
}

void EventsController::Event_OnPropertyStoreLoad(PQPropertyList& propertyList) {
    const int32_t count = propertyList.AsInt("Events_Count");
    m_refreshNotifications |= propertyList.PropertyValid("Events_Count");
    for (int32_t i = 0; i < count; ++i) {
        const std::string prefix = Format("Event_{0}", i);
        if (!propertyList.PropertyValid(prefix + "Event_Id")) break; // the count is damaged
        std::shared_ptr<Event> event = Event::OnPropertyStoreLoad(propertyList, prefix);
        if (HasEvent(event->EventId())) continue;
        LoadEventBannerImage(*event);
        m_events.push_back(std::move(event));
    }
    if (propertyList.PropertyValid("Processed_Messages_Count")) {
        m_processedMessages.clear();
        const int32_t messages = propertyList.AsInt("Processed_Messages_Count");
        for (int32_t i = 0; i < messages; ++i) {
            const std::string key = Format("Event_Message_{0}", i);
            if (!propertyList.PropertyValid(key)) break;
            m_processedMessages.push_back(propertyList.AsLong(key));
        }
    }
    m_refreshEvents = true;
    SortEvents();
}

} // namespace Zephrun
