#pragma once

#include "core/objects/Visitable.h"
#include "core/pooling/vxPrefabPool.h"

namespace Zephrun {

// An enemy on the track. It hurts the runner on contact, and the runner can kill it.
// PENDING: Enemy, TrackCollisionController. Contact, kills and the list of live enemies are missing.
class Enemy : public Component, public Visitable {
    REFLECTED
public:
    enum class Kind { Bee = 0, Crab = 1, Rollgrub = 2, BeeWithAttack = 3 };

    static Enemy* Spawn(const Enemy& source, vxPrefabPool& pools, Object& parent);
    // The name of the pool for this kind of enemy.
    std::string_view PoolName() const;
    // Called while the runner is within the activation distance. Lets the enemy start moving.
    void DistanceActivated();
    // PENDING: Enemy, EnemyAttack. Must unregister the enemy and end its attack.
    void Clear() {}

    Kind m_kind = Kind::Bee;

    void Accept(Visitor& visitor) override { visitor.Visit(*this); }
};

} // namespace Zephrun
