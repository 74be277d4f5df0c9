/*
 * Runs an enemy from its spawn out of a pool to its kill or despawn. Spawn prepares the instance
 * and adds it to the list that the queries search; Kill, Clear and OnDestroy take it out again
 * through Unregister. In between, OnFrame reports a Rollgrub that passes the runner and starts the
 * attack of a bee that has one. The list belongs to the engine's state and is shared by all
 * enemies.
 */
#include "content/placeables/Enemy.h"

#include "content/placeables/ContactEffect.h"
#include "content/placeables/EnemyAttack.h"
#include "content/scoring/Scoring.h"
#include "platform/animation/Animator.h"
#include "profile/PlayerStats.h"
#include "runner/character/Team.h"
#include "track/segments/TrackMovable.h"
#include "track/segments/TrackObject.h"

DESCRIBE_ENUM(Zephrun::Enemy::Kind, Bee, Crab, Rollgrub, BeeWithAttack)

namespace Zephrun {
namespace {

struct EnemyRegistry {
    // Up to 32 enemies fit before the list has to reallocate.
    EnemyRegistry() { s_enemyList.reserve(32); }
    std::vector<Ref<Enemy>> s_enemyList;
};

// The kind's value is the index, so the array must follow the order of Enemy::Kind. BeeWithAttack
// is 3 and counts as a destroyed bee like Bee itself.
PlayerStats::GenericStat KillStatistic(Enemy::Kind kind) {
    using enum PlayerStats::GenericStat;
    constexpr std::array statistics{BeeDestroyed, CrabDestroyed, RollgrubDestroyed, BeeDestroyed};
    return statistics[static_cast<std::size_t>(kind)];
}

} // namespace

DESCRIBE(Enemy, Component, m_kind, m_smashExplosionPoint, m_deathEffect, PlayContactEffect)

std::vector<Ref<Enemy>>& Enemy::LiveEnemies() { return Engine::State<EnemyRegistry>().s_enemyList; }

// Indexed by the kind's value as well, so a new kind needs an entry here and in KillStatistic.
PlaceablePool& Enemy::PoolOf(Kind kind) {
    constexpr std::array pools{&s_beePool, &s_crabPool, &s_rollgrubPool, &s_beeWithAttackPool};
    return *pools[static_cast<std::size_t>(kind)];
}

void Enemy::OnCreate() { m_trackObject = Get<TrackObject>(); }

// The queries rely on a list without destroyed enemies.
void Enemy::OnDestroy() { Unregister(); }

// An instance is reused, so whatever the last use may have changed is set again here. The enemy
// must have left the list before it is spawned again, or it would be listed twice.
Enemy* Enemy::Spawn(const Enemy& source, vxPrefabPool& pools, Object& parent) {
    Enemy* enemy = PoolOf(source.m_kind).Spawn<Enemy>(pools, parent);
    if (!enemy) return nullptr;
    enemy->m_kind = source.m_kind;
    if (enemy->m_kind == Kind::BeeWithAttack) {
        // The search includes inactive objects because the attack is switched off here on each
        // spawn and may still be off from the last use.
        enemy->m_eAttack = enemy->Owner().GetInSubtree<EnemyAttack>(Object::Include::Inactive);
        if (enemy->m_eAttack) enemy->m_eAttack->Owner().SetActive(false);
    }
    LiveEnemies().push_back(enemy);
    enemy->m_movable = enemy->Get<TrackMovable>();
    enemy->m_animator = enemy->Owner().GetInSubtree<Animator>(Object::Include::Inactive);
    // Lets DistanceActivated work once more for this spawn.
    enemy->m_animatorStarted = false;
    return enemy;
}

// Calling this for an enemy that is no longer listed changes nothing, so Clear may follow Kill. It
// also drops references that have become null.
void Enemy::Unregister() {
    std::erase_if(LiveEnemies(), [this](const Ref<Enemy>& enemy) { return !enemy || enemy.Get() == this; });
}

void Enemy::Clear() {
    Unregister();
    if (m_eAttack) m_eAttack->Kill();
}

void Enemy::Kill() {
    Unregister();
    Scoring::AddScore(Scoring::ScoreCriteria::EnemiesDestroyed, 1);
    // The effect has to start before the object is deactivated, because a hidden enemy plays none.
    // Its kill still scores and counts.
    if (Owner().IsActiveInHierarchy()) PlayContactEffect();
    Owner().SetActive(false);
    PlayerStats::IncreaseStatBy(PlayerStats::GenericStat::EnemiesDestroyed, 1);
    PlayerStats::IncreaseStatBy(KillStatistic(m_kind), 1);
}

void Enemy::PlayContactEffect() { ContactEffect::Play(m_deathEffect, Owner()); }

Object* Enemy::GetExplosionPoint() const {
    if (m_smashExplosionPoint) return m_smashExplosionPoint.Get();
    return m_animator ? &m_animator->Owner() : nullptr;
}

void Enemy::DistanceActivated() {
    // The caller may repeat this every frame; the exchange lets only the first call after a spawn
    // through.
    if (std::exchange(m_animatorStarted, true)) return;
    constexpr int32_t activate = Animator::Hash("On_Activate_Distance");
    if (m_animator)
        m_animator->SetTrigger(activate);
    else if (m_movable)
        m_movable->SetHaveConfirmation(true); // there is no animation to wait for
}

void Enemy::OnFrame() {
    if (m_movable && m_kind == Kind::Rollgrub) ReportPassing();
    if (m_eAttack && !m_eAttack->Owner().IsActive()) StartAttackWhenNear();
}

void Enemy::ReportPassing() {
    const bool isMovingAway = m_movable->IsMovingAwayFromCharacter();
    // The state is updated before the runner is looked up. A change that happens while nobody is
    // running is therefore used up and not reported later.
    const bool wasMovingAway = std::exchange(m_previousMovableWasMovingAwayFromCharater, isMovingAway);
    Character* character = Team::RunningCharacter();
    if (character && isMovingAway && !wasMovingAway) character->AnimationController().PassedRollgrub();
}

void Enemy::StartAttackWhenNear() {
    const Character* character = Team::RunningCharacter();
    if (!character) return;
    // Seconds times speed gives a distance: a preload time of 1.5 at a speed of 20 starts the
    // attack within 30 units, compared as 900.
    const float range = m_eAttack->PreLoadTime() * character->CurrentBaseSpeed();
    if (SquaredDistanceTo(character->CurrentPosition()) > range * range) return;
    m_eAttack->Owner().SetActive(true);
    m_eAttack->Spawn();
}

} // namespace Zephrun
