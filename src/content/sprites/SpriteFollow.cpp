/*
 * Copies the pose of an attach point to the sprite in each late update. SetTarget or a team swap
 * looks the point up and stores it, and ResetTransform reads it from there.
 */
#include "content/sprites/SpriteFollow.h"

#include "core/events/PQEventDispatch.h"
#include "runner/character/Team.h"

namespace Zephrun {

DESCRIBE(SpriteFollow, Component, Event_StartRunning, Event_TeamSwapCharacterSelected)

void SpriteFollow::OnStart() {
    PQEventDispatch::RegisterInterest(EventNames::StartRunning, this);
    PQEventDispatch::RegisterInterest(EventNames::TeamSwapCharacterSelected, this);
    ResetTransform();
}

void SpriteFollow::OnDestroy() { PQEventDispatch::UnregisterAllInterests(this); }

void SpriteFollow::OnLate() {
    if (Team::NotNull() && m_characterTarget && m_characterTarget->TrackRunner()) ResetTransform();
}

void SpriteFollow::SetTarget(Target target) {
    // Returns before storing the target, so the earlier choice stays in force.
    if (!Team::RunningCharacter()) return;
    m_target = target;
    OnTargetChanged();
}

// Only the stored references change here; the sprite itself moves at the next ResetTransform.
// Target::Max matches no case and keeps the previous attach point.
void SpriteFollow::OnTargetChanged() {
    m_characterTarget = Team::RunningCharacter();
    if (!m_characterTarget) return;
    if (m_target == Target::Center) m_spriteTarget = m_characterTarget->SpriteTargetCenter();
    if (m_target == Target::Left) m_spriteTarget = m_characterTarget->SpriteTargetLeft();
    if (m_target == Target::Right) m_spriteTarget = m_characterTarget->SpriteTargetRight();
}

void SpriteFollow::ResetTransform() {
    if (m_spriteTarget) Owner().SetPose(m_spriteTarget->Position(), m_spriteTarget->Rotation());
}

} // namespace Zephrun
