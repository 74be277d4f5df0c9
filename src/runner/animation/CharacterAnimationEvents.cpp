#include "runner/animation/CharacterAnimationEvents.h"

#include "runner/character/Team.h"

namespace Zephrun {

DESCRIBE(CharacterAnimationEvents, Component, m_ballObject, m_skeletonObject, m_faceObject, SwitchToBall,
         SwitchToSkeleton, ForceSwitchToBall, ForceSwitchToSkeleton, FreezeFrame, FinishedTransitionAnim)

void CharacterAnimationEvents::ShowBall(bool isBall) {
    if (m_ballObject) m_ballObject->SetActive(isBall);
    if (m_skeletonObject) m_skeletonObject->SetActive(!isBall);
    if (m_faceObject) m_faceObject->SetActive(!isBall);
}

void CharacterAnimationEvents::FreezeFrame() {
    if (Team* team = Team::Instance()) team->FreezeGame();
}

void CharacterAnimationEvents::FinishedTransitionAnim() {
    if (Team* team = Team::Instance()) team->FinishedTransitionAnim();
}

} // namespace Zephrun
