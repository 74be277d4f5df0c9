#include "content/placeables/Enemy.h"

#include "content/placeables/Spawning.h"
#include "track/segments/TrackMovable.h"

DESCRIBE_ENUM(Zephrun::Enemy::Kind, Bee, Crab, Rollgrub, BeeWithAttack)

namespace Zephrun {

DESCRIBE(Enemy, Component, m_kind)

Enemy* Enemy::Spawn(const Enemy& source, vxPrefabPool& pools, Object& parent) {
    Enemy* enemy = SpawnFromPool<Enemy>(pools, source.PoolName(), parent);
    if (enemy) enemy->m_kind = source.m_kind;
    // PENDING: Enemy, EnemyAttack. Must register the enemy, find its animator and hide its attack.
    return enemy;
}

std::string_view Enemy::PoolName() const {
    constexpr std::string_view names[] = {"EnemyBee", "EnemyCrab", "EnemyRollgrub", "EnemyBeeWithAttack"};
    return names[static_cast<int>(m_kind)];
}

void Enemy::DistanceActivated() {
    // PENDING: Enemy. Must trigger the start animation, which then confirms; it confirms at once.
    if (TrackMovable* movable = Get<TrackMovable>()) movable->SetHaveConfirmation(true);
}

} // namespace Zephrun
