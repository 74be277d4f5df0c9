#include "shell/flow/GameSwipe.h"

#include "platform/interface/Rectangle.h"
#include "profile/PlayerState.h"
#include "shell/flow/GameFlow.h"
#include "store/events/EventsController.h"
#include "track/supply/TrackResourcesManager.h"

namespace Zephrun {

DESCRIBE(GameSwipe, Component, TriggerLoading, TriggerStartRunning, Slot0Character, Slot1Character,
         Slot2Character, ZoneID, CurtainHeight, SetCurtainHeight, m_curtain, m_curtainMargin)

void GameSwipe::TriggerLoading() {
    if (GameFlow* flow = GameFlow::Instance()) flow->OnGameSwipeComplete();
}

void GameSwipe::SetCurtainHeight(float height) {
    m_curtainHeight = height;
    if (m_curtain) m_curtain->SetAnchoredPosition({0, height * (m_curtain->Size().y + m_curtainMargin)});
}

const std::string& GameSwipe::ZoneID() const { return TrackResourcesManager::Instance()->CurrentZoneID(); }

CharacterDefines::Type GameSwipe::CharacterInSlot(int32_t slot) {
    // The line-up changes only after the page has covered the screen.
    const std::shared_ptr<Event>& event = EventsController::EnrolledEvent();
    if (event && event->Def().HasSpecialLineUp()) return event->Def().SpecialLineUp().at(slot);
    return PlayerState::Instance()->GetCharacterSlot(slot);
}

} // namespace Zephrun
