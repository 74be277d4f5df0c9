#pragma once

#include "core/systems/MonoSingleton.h"

namespace Zephrun {

class EventDefinition;
class PQPropertyList;
struct EventEnterResponse;
struct EventsFetchResponse;
struct KeepAliveResponse;
struct LoginResponse;

// Exchanges the live events with the game server: their definitions, the player's entries and results, and
// the player's league rank.
class ServerDispatchEvents : public MonoSingleton<ServerDispatchEvents> {
    REFLECTED
public:
    // The definitions of the last fetch that still matter to the player, in the server's order.
    const std::vector<std::shared_ptr<EventDefinition>>& EventDefinitions() const {
        return m_eventDefinitions;
    }
    // The player's league rank from 0 to 20.
    static int32_t PlayerRank() { return NotNull() ? Instance()->m_playerRank : 0; }

    void OnLogin(const LoginResponse& response);
    void OnKeepAlive(const KeepAliveResponse& response);

    // Fetches the definitions if the server's hash differs from that of the last fetch.
    void RefreshEvents(const std::string& eventsHash);
    // The answer arrives as "EnterEventResponse". That of an earlier request for another event is ignored.
    void EnterEvent(int32_t eventId);
    // The answers arrive as "EventDataUpdated".
    void EventsDataFetch(const std::vector<int32_t>& eventIds);
    void EventDataFetch(int32_t eventId);
    // Counts goals that the player has reached in live events.
    void AddGoalsReached(int32_t numGoalsReached) { m_goalsReachedAcc += numGoalsReached; }

protected:
    void OnCreate() override;

private:
    void SetPlayerRank(int32_t rank);
    void OnDefinitionsFetched(const EventsFetchResponse& response);
    Routine SendEntry(int32_t eventId);
    void OnEventEntered(int32_t eventId, const EventEnterResponse* response);
    void SendDataRequest(std::vector<int32_t> eventIds);

    void Event_OnPropertyStoreSave(PQPropertyList& propertyList);
    void Event_OnPropertyStoreLoad(PQPropertyList& propertyList);

    std::string m_eventsHash = "none";
    bool m_isFetchingDefinitions = false;
    std::vector<std::shared_ptr<EventDefinition>> m_eventDefinitions;
    int32_t m_enteringEvent = 0; // of the last request to enter
    int32_t m_playerRank = 0;
    int32_t m_goalsReached = 0;
    int32_t m_goalsReachedAcc = 0; // since the last data request
};

} // namespace Zephrun
