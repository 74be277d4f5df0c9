/*
 * Listens for the creation of a player's state and edits it through the writer that comes with the
 * event, after the listeners of higher priority have had their turn.
 */
#include "tests/FinishedTutorial.h"

#include "core/events/PQEventDispatch.h"
#include "presentation/tutorial/FTUEManager.h"
#include "profile/PlayerStateWriter.h"

namespace Zephrun {

DESCRIBE(FinishedTutorial, Component, Event_PlayerStateCreated)

void FinishedTutorial::OnCreate() {
    Component::OnCreate();
    // After FTUEManager.
    PQEventDispatch::RegisterInterest(EventNames::PlayerStateCreated, this,
                                      PQEventDispatch::Priority::Lowest);
}

void FinishedTutorial::Event_PlayerStateCreated(PlayerStateWriter& writer) {
    // The XP ladder still opens the events.
    constexpr auto events = static_cast<int32_t>(FTUEManager::Phase::FTUE_Events);
    writer.PlayerState.SetActiveFTUEPhases(0);
    // The complement sets every bit but those of `events`, so that phase alone is left
    // uncompleted.
    writer.PlayerState.SetCompletedFTUEPhases(~events);
    writer.PlayerState.SpendKorrinRings(PlayerState::Instance()->KorrinRings());
}

} // namespace Zephrun
