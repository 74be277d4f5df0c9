#include "content/placeables/Enemy.h"

#include "content/placeables/Spawning.h"
#include "track/segments/TrackMovable.h"

DESCRIBE_ENUM(Zephrun::Enemy::Kind, Bee, Crab, Rollgrub, BeeWithAttack)

namespace Zephrun {

DESCRIBE(Enemy, Component, m_kind)

Enemy* Enemy::Spawn(const Enemy& source, vxPrefabPool& pools, Object& parent) {
    Enemy* enemy = SpawnFromPool<Enemy>(pools, "Enemy" + std::string(EnumName(source.m_kind)), parent);
    if (enemy) enemy->m_kind = source.m_kind;
    return enemy;
}

void Enemy::DistanceActivated() {
    if (TrackMovable* movable = Get<TrackMovable>()) movable->SetHaveConfirmation(true);
}

} // namespace Zephrun
