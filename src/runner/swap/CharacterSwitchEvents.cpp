/*
 * Asks the current team to freeze the game, and does nothing while no team exists.
 */
#include "runner/swap/CharacterSwitchEvents.h"

#include "runner/character/Team.h"

namespace Zephrun {

DESCRIBE(CharacterSwitchEvents, Component, StartLoadingNextZone)

void CharacterSwitchEvents::StartLoadingNextZone() {
    if (Team* team = Team::Instance()) team->FreezeGame();
}

} // namespace Zephrun
