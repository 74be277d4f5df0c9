#pragma once

#include "core/objects/Visitor.h"
#include "platform/physics/SphereCollider.h"

namespace Zephrun {

class Character;

// Counts the enemies and obstacles that the character jumps over, with a sphere that stays on the track below
// it. The movement states activate this object for the length of a jump.
class JumpDetectionController : public Component {
    REFLECTED
protected:
    void OnStart() override;
    void OnFrame() override;

private:
    void OnContactEnd(Collider& other);

    Ref<platform::SphereCollider> m_collider;
    Ref<Character> m_character;
    Visitor m_nearVisitor;
    float m_radius = 0;
};

} // namespace Zephrun
