#pragma once

#include "core/objects/Visitable.h"

namespace Zephrun {

// A mine that a boss has fired at the track.
// PENDING: BossMineController, BossInteractableMineController, BossPermanentMineController. Placeholders:
// they are not components, so no mine exists.
class BossMineController : public Visitable {
public:
    void OnHitCharacter() {}
};

// A mine that the runner can send back to the boss.
class BossInteractableMineController : public BossMineController {
public:
    void OnAttackedByCharacter() {}
    void Accept(Visitor& visitor) override { visitor.Visit(*this); }
};

// A mine that the runner must avoid.
class BossPermanentMineController : public BossMineController {
public:
    void Accept(Visitor& visitor) override { visitor.Visit(*this); }
};

} // namespace Zephrun
