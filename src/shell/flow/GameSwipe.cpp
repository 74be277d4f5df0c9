#include "shell/flow/GameSwipe.h"

#include "profile/PlayerState.h"
#include "shell/flow/GameFlow.h"
#include "track/supply/TrackResourcesManager.h"

namespace Zephrun {

DESCRIBE(GameSwipe, Component, TriggerLoading, TriggerStartRunning, Slot0Character, Slot1Character,
         Slot2Character, ZoneID)

void GameSwipe::TriggerLoading() {
    if (GameFlow* flow = GameFlow::Instance()) flow->OnGameSwipeComplete();
}

const std::string& GameSwipe::ZoneID() const { return TrackResourcesManager::Instance()->CurrentZoneID(); }

CharacterDefines::Type GameSwipe::CharacterInSlot(int32_t slot) {
    return PlayerState::Instance()->GetCharacterSlot(slot);
}

} // namespace Zephrun
