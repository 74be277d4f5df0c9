#pragma once

#include "core/objects/Visitable.h"

namespace Zephrun {

// The beam of an attacking bee.
// PENDING: EnemyAttack. Placeholder: it never fires.
class EnemyAttack : public Component, public Visitable {
    REFLECTED
public:
    void Accept(Visitor& visitor) override { visitor.Visit(*this); }
};

} // namespace Zephrun
