#include "runner/collision/TrackCollisionController.h"

#include "analytics/Telemetry.h"
#include "content/placeables/Enemy.h"
#include "content/placeables/EnemyAttack.h"
#include "content/scoring/Dashing.h"
#include "core/events/PQEventDispatch.h"
#include "presentation/boss/BossMineController.h"
#include "presentation/tutorial/FTUEManager.h"
#include "runner/character/Character.h"
#include "track/segments/ObstacleCollision.h"
#include "track/segments/TrackObstacle.h"

namespace Zephrun {

bool TrackCollisionController::IsInvincible() const {
    return m_character->IsDebugInvincible() || m_character->Invincibility().Invincible();
}

bool TrackCollisionController::IgnoresObstacles() const {
    return !m_character->EnableInput() || IsInvincible() || FTUEManager::GameplayTutorialInProgress();
}

bool TrackCollisionController::CanTakeSoftDamage() const {
    return !IgnoresObstacles() && !Dashing::IsDashing() && !m_character->IsInShieldMode() &&
           !Movement().IsResurrecting();
}

// --- Enemies ---

void TrackCollisionController::TouchEnemy(Enemy& enemy) {
    if (Movement().IsResurrecting()) return;
    Telemetry::SetLastCollidedHazard(EnumName(enemy.m_kind));
    const bool isExposed = Movement().isVulnerabletoEnemies() && !m_character->ProtectedAgainst(enemy);

    if (m_character->IsInSmashMode()) {
        KillEnemy(enemy);
        Animation().TriggerSmashModeKill();
    } else if (Dashing::IsDashing() || m_character->IsInShieldMode()) {
        KillEnemy(enemy);
        if (!m_character->IsInShieldMode()) Animation().TriggerSmashModeKill();
        if (isExposed) m_character->BreakShield();
    } else if (!IsInvincible()) {
        if (isExposed)
            m_character->TakeSoftHit(false);
        else
            KillEnemy(enemy);
    }
}

void TrackCollisionController::KillEnemy(Enemy& enemy) {
    PQEventDispatch::GenerateEvent(EventNames::OnEnemyAttacked, enemy);
    enemy.Kill();
    TriggerKillPFXOfRightEnemy(enemy);
}

void TrackCollisionController::TriggerKillPFXOfRightEnemy(const Enemy& enemy) {
    switch (enemy.m_kind) {
    case Enemy::Kind::Bee:
    case Enemy::Kind::BeeWithAttack:
        return Animation().TriggerKillBee();
    case Enemy::Kind::Crab:
        return Animation().TriggerKillCrab();
    case Enemy::Kind::Rollgrub:
        return Animation().TriggerKillRollgrub();
    }
}

void TrackCollisionController::TouchEnemyAttack(EnemyAttack& attack) {
    Telemetry::SetLastCollidedHazard("EnemyAttack");
    if (Movement().IsResurrecting()) return;
    attack.Kill();
    Animation().TriggerKillBeeAttack();
    if (IsInvincible() || m_character->IsInSmashMode() || Dashing::IsDashing()) return;
    if (!m_character->ProtectedAgainst(ProtectionAbility::ThreatType::Stingvane))
        m_character->TakeSoftHit(false);
}

// --- Obstacles ---

void TrackCollisionController::TouchObstacle(ObstacleCollision& marker) {
    if (const Object* parent = marker.Owner().Parent()) Telemetry::SetLastCollidedHazard(parent->Name());
    if (IgnoresObstacles()) return;
    TrackObstacle* obstacle = marker.Owner().GetInAncestors<TrackObstacle>();

    if (Dashing::IsDashing() || m_character->IsInShieldMode()) {
        SmashObstacle(obstacle);
    } else if (marker.Type() == ObstacleCollision::Density::Soft) {
        if (obstacle) StumbleOverObstacle(*obstacle);
    } else if (m_character->IsAlive()) {
        Movement().OnCollisionEnter({Result::Hard, m_collisionVisitor.Collider});
    }
}

void TrackCollisionController::SmashObstacle(TrackObstacle* obstacle) {
    if (!m_character->IsInShieldMode())
        Animation().TriggerSmashModeKill();
    else if (!obstacle || !m_character->ProtectedAgainst(obstacle->m_type))
        m_character->BreakShield();
    if (!obstacle) return;
    obstacle->Kill(true);
    Animation().TriggerObstacleSmashed();
    if (obstacle->m_type == TrackObstacle::Type::Mine) Animation().TriggerKillMine();
}

void TrackCollisionController::StumbleOverObstacle(TrackObstacle& obstacle) {
    if (!m_character->ProtectedAgainst(obstacle.m_type)) m_character->TakeSoftHit(false);
    if (obstacle.m_type != TrackObstacle::Type::Mine) return;
    obstacle.Kill(false);
    Animation().TriggerKillMine();
}

// --- Boss mines ---

void TrackCollisionController::TouchInteractableBossMine(BossInteractableMineController& mine) {
    if (Movement().isVulnerabletoEnemies())
        TouchBossMine(mine);
    else
        mine.OnAttackedByCharacter();
}

void TrackCollisionController::TouchBossMine(BossMineController& mine) {
    if (Dashing::IsDashing()) {
        Animation().TriggerSmashModeKill();
        Animation().TriggerKillMine();
        return mine.Smash();
    }
    if (!CanTakeSoftDamage()) return;
    m_character->TakeSoftHit(false);
    Animation().TriggerKillMine();
    mine.OnHitCharacter();
}

} // namespace Zephrun
