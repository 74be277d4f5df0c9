#pragma once

#include "core/objects/Visitable.h"

namespace Zephrun {

// The beam of an attacking bee. So far none attacks.
class EnemyAttack : public Component, public Visitable {
    REFLECTED
public:
    void Accept(Visitor& visitor) override { visitor.Visit(*this); }
};

} // namespace Zephrun
