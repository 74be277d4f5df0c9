#include "runner/collision/NearMissController.h"

#include "content/placeables/Enemy.h"
#include "content/placeables/EnemyAttack.h"
#include "content/scoring/Scoring.h"
#include "platform/objects/Time.h"
#include "presentation/boss/BossMineController.h"
#include "profile/PlayerStats.h"
#include "runner/character/Team.h"
#include "track/segments/ObstacleCollision.h"

namespace Zephrun {

DESCRIBE(NearMissController, Component, m_sizeRunning, m_sizeRolling, m_collider, m_center, OnContactEnd)

void NearMissController::OnStart() {
    m_character = Owner().GetInAncestors<Character>();
    SetShapeRunning();
    const auto score = [this](auto& /*hazard*/, Visitor&) { ScoreNearMiss(); };
    m_nearVisitor.AddVisitor<Enemy>(score);
    m_nearVisitor.AddVisitor<ObstacleCollision>(score);
    m_nearVisitor.AddVisitor<EnemyAttack>(score);
    m_nearVisitor.AddVisitor<BossInteractableMineController>(score);
    m_nearVisitor.AddVisitor<BossPermanentMineController>(score);
}

void NearMissController::OnFrame() { m_timer = std::max(m_timer - Time::Delta(), 0.0f); }

void NearMissController::ShapeColliderAs(const glm::vec3& size) {
    m_center = {m_center.x, size.y / 2, size.z / 2};
    m_collider->SetSize(size);
    m_collider->SetCenter(m_center);
}

void NearMissController::OnContactEnd(Collider& other) {
    if (!CanScoreNearMiss() || !other.Owner().IsActiveInHierarchy()) return;
    if (Visitable* hazard = Visitable::Find(other.Owner())) hazard->Accept(m_nearVisitor);
}

bool NearMissController::CanScoreNearMiss() const {
    const Character* character = m_character.Get();
    if (!character || character != Team::RunningCharacter() || m_timer > 0) return false;
    const MainTrackMovementController& movement = character->MainTrackMovementController();
    // At speed, an obstacle can leave the box within the step in which it kills the character.
    if (movement.IsDeathPending()) return false;
    return character->EnableInput() && !character->IsDebugInvincible() &&
           !character->Invincibility().Invincible() && !movement.IsJumping() &&
           !movement.IsJumpingToGrapplex() && !movement.IsDeadState();
}

void NearMissController::ScoreNearMiss() {
    Scoring::AddScore(Scoring::ScoreCriteria::NearMiss, 1);
    PlayerStats::IncreaseStatBy(PlayerStats::GenericStat::NearMiss, 1);
    m_character->AnimationController().TriggerNearMiss();
    m_timer = m_character->CooldownTimeBetweenNearMisses();
}

} // namespace Zephrun
