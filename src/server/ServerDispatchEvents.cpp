#include "server/ServerDispatchEvents.h"

#include "core/events/PQEventDispatch.h"
#include "core/save/PQPropertyList.h"
#include "profile/PlayerState.h"
#include "profile/PlayerStateManager.h"
#include "profile/PlayerStateWriter.h"
#include "server/ServerDispatch.h"
#include "server/calls/ServerOperations.h"
#include "store/events/Event.h"
#include "store/events/EventsController.h"

namespace Zephrun {

DESCRIBE(ServerDispatchEvents, MonoSingleton<ServerDispatchEvents>, Event_OnPropertyStoreSave,
         Event_OnPropertyStoreLoad)

namespace {

constexpr std::string_view playerRankKey = "ServerDispatchEvents_PlayerRank";
constexpr std::string_view eventsHashKey = "ServerDispatchEvents_EventsHash";
constexpr std::string_view goalsReachedKey = "ServerDispatchEvents_GoalsReached";

bool IsStillOfInterest(const EventDefinition& event) {
    if (event.IsClosed() ? EventsController::HasEvent(event.EventId())
                         : event.TimeUntilStart() < std::chrono::hours(24))
        return true;
    // Its result may still arrive.
    const TimeSpan sinceExpiry = PQTime::Now() - event.Expiry();
    return EventsController::HasEnteredEvent(event.EventId()) && sinceExpiry < std::chrono::hours(48);
}

} // namespace

void ServerDispatchEvents::OnCreate() {
    MonoSingleton::OnCreate();
    PQEventDispatch::RegisterInterest(EventNames::OnPropertyStoreSave, this);
    PQEventDispatch::RegisterInterest(EventNames::OnPropertyStoreLoad, this);
}

void ServerDispatchEvents::OnLogin(const LoginResponse& response) {
    SetPlayerRank(response.m_playerRank);
    RefreshEvents(response.m_eventsHash);
}

void ServerDispatchEvents::OnKeepAlive(const KeepAliveResponse& response) {
    RefreshEvents(response.m_eventsHash);
    SetPlayerRank(response.m_playerRank);
}

void ServerDispatchEvents::SetPlayerRank(int32_t rank) {
    if (std::exchange(m_playerRank, rank) != rank)
        PQEventDispatch::GenerateEvent(EventNames::EventPlayerRankChanged);
}

void ServerDispatchEvents::RefreshEvents(const std::string& eventsHash) {
    if (eventsHash == m_eventsHash) return PQEventDispatch::GenerateEvent(EventNames::EventDataUpToDate);
    // The keep-alive after a login may come before the list that the login has asked for.
    if (std::exchange(m_isFetchingDefinitions, true)) return;
    StartRoutine(WQNetGetEvents::send([this](int32_t, const EventsFetchResponse* response) {
        m_isFetchingDefinitions = false;
        if (response) OnDefinitionsFetched(*response);
    }));
}

void ServerDispatchEvents::OnDefinitionsFetched(const EventsFetchResponse& response) {
    constexpr std::size_t maxEvents = 100; // the pages have places for 32
    std::vector<std::shared_ptr<EventDefinition>> definitions;
    {
        PlayerStateWriter writer("Removing Expired Entered Events");
        for (const EventDef& event : response.m_events) {
            auto definition = std::make_shared<EventDefinition>();
            definition->CreateFromServerData(event);
            if (IsStillOfInterest(*definition)) {
                if (definitions.size() < maxEvents) definitions.push_back(std::move(definition));
            } else if (EventsController::HasEnteredEvent(event.m_eventId)) {
                writer.PlayerState.RemoveEnteredEvent(event.m_eventId);
            }
        }
    }
    m_eventsHash = response.m_eventsHash;
    m_eventDefinitions = std::move(definitions);
    PQEventDispatch::GenerateEvent(EventNames::EventDefinitionsUpdated);
}

void ServerDispatchEvents::EnterEvent(int32_t eventId) {
    m_enteringEvent = eventId;
    StartRoutine(SendEntry(eventId));
}

// A request that cannot be sent is answered at once. So it waits until the page that asked for it listens.
Routine ServerDispatchEvents::SendEntry(int32_t eventId) {
    co_await EndOfFrame();
    EventEnterRequest request;
    request.m_eventId = eventId;
    StartRoutine(WQNetEventEnter::send(request, [this, eventId](int32_t, const EventEnterResponse* response) {
        OnEventEntered(eventId, response);
    }));
}

void ServerDispatchEvents::OnEventEntered(int32_t eventId, const EventEnterResponse* response) {
    // The player may have cancelled this entry and be waiting for another one, whose answer is still to come.
    if (eventId == m_enteringEvent)
        PQEventDispatch::GenerateEvent(EventNames::EnterEventResponse,
                                       response ? response->m_enterStatus : EventEnterResponse::OtherError);
    if (!response || response->m_enterStatus != EventEnterResponse::Entered || !response->m_eventData) return;
    EventDataResponse data;
    data.m_eventDatas.push_back(*response->m_eventData);
    PQEventDispatch::GenerateEvent(EventNames::EventDataUpdated, data);
}

void ServerDispatchEvents::EventsDataFetch(const std::vector<int32_t>& eventIds) {
    if (eventIds.empty()) return;
    SendDataRequest(eventIds);
    if (m_goalsReachedAcc <= 0) return;
    // The first goal ever reached changes what the server offers.
    if (m_goalsReached <= 0) ServerDispatch::ForceKeepAlive();
    m_goalsReached += std::exchange(m_goalsReachedAcc, 0);
}

void ServerDispatchEvents::EventDataFetch(int32_t eventId) { SendDataRequest({eventId}); }

// While a run waits for its upload, the server's data about its event would take the run's score back. The
// answer to the upload names the event, and the game then asks again.
void ServerDispatchEvents::SendDataRequest(std::vector<int32_t> eventIds) {
    std::erase_if(eventIds, PlayerStateManager::IsEventScorePending);
    if (eventIds.empty()) return;
    EventDataRequest request;
    request.m_events = std::move(eventIds);
    StartRoutine(WQNetEventData::send(request, [](int32_t, const EventDataResponse* response) {
        if (!response) return;
        EventDataResponse current = *response;
        std::erase_if(current.m_eventDatas, [](const EventData& event) {
            return PlayerStateManager::IsEventScorePending(event.m_eventId);
        });
        PQEventDispatch::GenerateEvent(EventNames::EventDataUpdated, current);
    }));
}

void ServerDispatchEvents::Event_OnPropertyStoreSave(PQPropertyList& propertyList) {
    propertyList.AddProperty(playerRankKey, m_playerRank);
    propertyList.AddProperty(eventsHashKey, m_eventsHash);
    propertyList.AddProperty(goalsReachedKey, m_goalsReached);
}

void ServerDispatchEvents::Event_OnPropertyStoreLoad(PQPropertyList& propertyList) {
    m_playerRank = propertyList.AsInt(playerRankKey, m_playerRank);
    m_eventsHash = propertyList.AsString(eventsHashKey, m_eventsHash);
    if (!propertyList.PropertyValid(goalsReachedKey)) return;
    m_goalsReached = propertyList.AsInt(goalsReachedKey);
    m_goalsReachedAcc = 0;
}

} // namespace Zephrun
