#pragma once

#include "platform/physics/Body.h"
#include "runner/motion/TrackRunner.h"

namespace Zephrun {

class TrackPlaceable;

// Moves a placeable along the track once the runner comes near. Its object also needs a SpeedDescriptor.
class TrackMovable : public Component {
    REFLECTED
public:
    // Copies the template's speed ladder and activation distance. Disables this component if either side has
    // no ladder.
    void CopyMovement(const TrackMovable* prototype);
    // Puts the placeable in a lane of its segment's track, not yet moving.
    void Initialize(TrackPiece::Lane lane);
    // Starts moving at once, however far away the runner is.
    void ForceActivate() { m_active = true; }
    // Stops moving until the component is enabled again.
    void ForceStop() { m_forceStop = true; }
    // Lets a stopped placeable move again, at its own object's speeds.
    void Reset();
    void Clear();

    // The ladder of its speeds. By default this is the one on its own object.
    Zephrun::SpeedDescriptor* SpeedDescriptor() const;
    void SetSpeedDescriptor(Zephrun::SpeedDescriptor* speeds) { m_speedDescriptor = speeds; }
    // The distance to the runner at which it starts moving.
    float ActivationDistance() const { return m_activationDistance; }
    void SetActivationDistance(float distance) { m_activationDistance = distance; }
    void EnforceMaxActivationDistance(float max) {
        m_activationDistance = std::min(m_activationDistance, max);
    }
    bool IsMoving() const { return IsEnabled() && m_active && !m_forceStop; }
    // Whether the distance to the runner grew in the last physics step.
    bool IsMovingAwayFromCharacter() const { return m_isMovingAway; }
    void SetIsMovingAwayFromCharacter(bool isMovingAway) { m_isMovingAway = isMovingAway; }
    // An enemy starts moving only after its activation animation has set this.
    bool HaveConfirmation() const { return m_haveConfirmation; }
    void SetHaveConfirmation(bool haveConfirmation) { m_haveConfirmation = haveConfirmation; }

protected:
    void OnCreate() override;
    void OnEnable() override { m_forceStop = false; }
    void OnStep() override;

private:
    void Event_ResetToOrigin(const glm::mat4& resetTransform);

    void TryActivate();
    void Move();

    float m_activationDistance = 0;

    Ref<Zephrun::SpeedDescriptor> m_speedDescriptor;
    Ref<TrackPlaceable> m_placeable;
    Ref<Enemy> m_enemy;
    Ref<Body> m_rigidBody;
    bool m_active = false;
    bool m_forceStop = false;
    bool m_haveConfirmation = false;
    bool m_isMovingAway = false;
    float m_squaredPreviousDistance = std::numeric_limits<float>::infinity();
    std::optional<TrackRunner> m_trackRunner;
    Ref<TrackSegment> m_previousSegment;
};

} // namespace Zephrun
