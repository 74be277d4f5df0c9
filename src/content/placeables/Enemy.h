#pragma once

#include "core/objects/Visitable.h"
#include "core/pooling/vxPrefabPool.h"

namespace Zephrun {

// Hurts the runner, who can kill it. So far it only stands there, or runs when it can move.
class Enemy : public Component, public Visitable {
    REFLECTED
public:
    enum class Kind { Bee = 0, Crab = 1, Rollgrub = 2, BeeWithAttack = 3 };

    static Enemy* Spawn(const Enemy& source, vxPrefabPool& pools, Object& parent);
    // Of the pool that holds its kind.
    std::string_view PoolName() const;
    // Starts the animation that lets it run; without one it runs at once.
    void DistanceActivated();
    void Clear() {}

    Kind m_kind = Kind::Bee;

    void Accept(Visitor& visitor) override { visitor.Visit(*this); }
};

} // namespace Zephrun
