#pragma once

#include "core/objects/Visitor.h"
#include "platform/physics/BoxCollider.h"

namespace Zephrun {

class Character;

// Rewards close calls. A hazard counts when it leaves a box in front of the character, and both are unharmed.
class NearMissController : public Component {
    REFLECTED
public:
    // The box extends upwards and forwards from this object's origin.
    void ShapeColliderAs(const glm::vec3& size);
    void SetShapeRunning() { ShapeColliderAs(m_sizeRunning); }
    void SetShapeRolling() { ShapeColliderAs(m_sizeRolling); }

protected:
    void OnStart() override;
    void OnFrame() override;

private:
    void OnContactEnd(Collider& other);
    bool CanScoreNearMiss() const;
    void ScoreNearMiss();

    glm::vec3 m_sizeRunning{0};
    glm::vec3 m_sizeRolling{0};
    Ref<platform::BoxCollider> m_collider;
    Ref<Character> m_character;
    glm::vec3 m_center{0}; // only x is authored
    Visitor m_nearVisitor;
    float m_timer = 0; // seconds until the next near miss can count
};

} // namespace Zephrun
