#pragma once

#include "core/objects/Visitable.h"

namespace Zephrun {

// Marks the obstacle collider on the same object as soft or hard.
class ObstacleCollision : public Component, public Visitable {
    REFLECTED
public:
    enum class Density { Soft = 0, Hard = 1 };

    void Accept(Visitor& visitor) override { visitor.Visit(*this); }
    Density Type() const { return m_collisionType; }

private:
    Density m_collisionType = Density::Soft;
};

} // namespace Zephrun
