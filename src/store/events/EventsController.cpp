#include "store/events/EventsController.h"

#include "profile/PlayerState.h"

namespace Zephrun {

bool EventsController::HasEnteredEvent(int32_t eventId) {
    const PlayerState* const state = PlayerState::Instance();
    return state && std::ranges::count(state->EnteredEvents, eventId) > 0;
}

} // namespace Zephrun
