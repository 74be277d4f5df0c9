#pragma once

#include "core/objects/Visitable.h"

#include <limits>

namespace Zephrun {

// The beam of an attacking bee. It is a child of its enemy and has its own collider.
class EnemyAttack : public Component, public Visitable {
    REFLECTED
public:
    // Shows the beam and restarts its timer.
    void Spawn();
    // Hides the beam's model. The attack's object and its collider stay active.
    void Kill();
    // An attack holds nothing that a despawn must release.
    void Clear() {}

    // The attack starts when the runner is this many seconds away.
    float PreLoadTime() const { return m_attackPreLoadTime; }

    void Accept(Visitor& visitor) override { visitor.Visit(*this); }

protected:
    void OnFrame() override;

private:
    float m_attackDuration = std::numeric_limits<float>::max();
    float m_attackPreLoadTime = 0;
    Ref<Object> m_attackRepresentation;

    float m_timer = 0; // seconds left
};

} // namespace Zephrun
