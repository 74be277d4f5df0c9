#pragma once

#include "runner/motion/TrackRunner.h"

#include <limits>

namespace platform {
class Body;
}

namespace Zephrun {

// Moves the boss along the track, together with the running character. A TrackRunner of its own follows the
// middle lane. The body flies towards a point beside that runner: horizontally at a set speed, vertically on
// a damped spring.
class BossMovementController : public Component {
    REFLECTED
public:
    enum class LookAt { MovementDirection = 0, CurrentCharacter = 1 };

    // `splineOffsetFromCharacter` is how far the runner is ahead of the character, and `movementSpeed` is
    // relative to the runner.
    void MoveTo(float splineOffsetFromCharacter, const glm::vec3& offsetFromSpline, float movementSpeed);
    // Places the boss in the next physics step. The first MoveTo() must come after it.
    void MoveToImmediate(float splineOffsetFromCharacter, const glm::vec3& offsetFromSpline);
    bool IsAtDestination(float delta) const;

    void LookAtCharacter() { m_lookAtDirection = LookAt::CurrentCharacter; }
    void LookInMovementDirection() { m_lookAtDirection = LookAt::MovementDirection; }

    // Null until the controller is enabled for the first time.
    const TrackRunner* Runner() const { return m_trackRunner ? &*m_trackRunner : nullptr; }
    // The runner's position between two physics steps, for what moves with the boss in every frame.
    glm::vec3 VisibleRunnerPosition() const;

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnStep() override;

private:
    void Event_ResetToOrigin(const glm::mat4& resetTransform);
    void Event_OnRevive() { m_recalculateSplinePosition = true; }
    void PlaceRunner(const glm::vec3& characterPosition);
    // Both return the direction of the movement.
    glm::vec3 Teleport(const glm::vec3& target);
    glm::vec3 Follow(const glm::vec3& target, const glm::vec3& travelled);
    void Turn(const glm::vec3& movement, const glm::vec3& characterPosition);

    float m_pullFactor = 20;        // the vertical speed that a gap of 1 adds in each physics step
    float m_airResistance = 0.001f; // the share of the vertical speed that each physics step removes

    std::optional<TrackRunner> m_trackRunner;
    float m_targetSplineOffsetFromCharacter = 0;
    glm::vec3 m_targetOffsetFromSpline{0};
    float m_targetMovementSpeed = 0;
    // The offset at which the runner was placed last.
    float m_currentSplineOffsetFromVelko = std::numeric_limits<float>::max();
    bool m_immediatelyMoveTo = false;
    Ref<Body> m_rigidbody;
    glm::vec3 m_virtualPositon{0}; // the body's target without the vertical spring
    bool m_recalculateSplinePosition = false;
    float m_velocity = 0; // vertical
    LookAt m_lookAtDirection = LookAt::MovementDirection;
};

} // namespace Zephrun
