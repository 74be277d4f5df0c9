#pragma once

#include "platform/objects/Engine.h"

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace platform {
class Picture;
}

namespace Zephrun {

class Event;

// Creates and manages the live events that the server defines.
// PENDING: EventsController. Placeholder: there are no events.
class EventsController {
public:
    // The number of events that the last update of the definitions added.
    static int32_t GetNewEventCount() { return 0; }
    // The events that announce themselves with a dialog.
    static std::vector<std::shared_ptr<Event>> GetEventListWithInterstitial() { return {}; }
    static bool HasEvent(int32_t /*eventId*/) { return false; }
    // Whether the player has taken part in the event.
    static bool HasEnteredEvent(int32_t eventId);
    // True during the run of a live event.
    static bool HasEnrolledEvent() { return false; }
    // The event whose run has just ended; null again when the next run starts.
    static std::shared_ptr<Event> EventRunEnded() { return platform::Engine::State<State>().m_eventRunEnded; }
    // PENDING: Event, EventsController. An event must call this when its run ends, and "StartRunning" must
    // clear it.
    static void SetEventRunEnded(std::shared_ptr<Event> event) {
        platform::Engine::State<State>().m_eventRunEnded = std::move(event);
    }
    // The event of the current or the last event run.
    static std::shared_ptr<Event> LastActiveEvent() { return nullptr; }
    static std::string GetEnrolledEventTitle() { return {}; }
    // One for each division of each league.
    static constexpr int32_t MaxRankIcons = 7 * 3;
    // PENDING: EventsController. Must return the league icon of a rank from 0 to 20, from m_rankDisplayData.
    static std::shared_ptr<platform::Picture> RankSprite(int32_t /*rank*/) { return nullptr; }
    // The name of a league and the division within it, for a rank of 0 or more.
    static std::string GetEventRankString(int32_t /*rank*/) { return {}; }

private:
    struct State {
        std::shared_ptr<Event> m_eventRunEnded;
    };
};

} // namespace Zephrun
