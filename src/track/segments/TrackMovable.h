#pragma once

#include "platform/physics/Body.h"
#include "runner/motion/TrackRunner.h"

namespace Zephrun {

class TrackPlaceable;

// Lets a placeable run along the track by itself once the runner comes near. Stands beside a speed ladder of
// its own.
class TrackMovable : public Component {
    REFLECTED
public:
    // Takes over a template's ladder and distance. Without a ladder on either side it does not move.
    void MoveLike(const TrackMovable* like);
    // Waits in a lane of the track on which its segment lies.
    void Initialize(TrackPiece::Lane lane);
    // At once, however far the runner is.
    void ForceActivate() { m_active = true; }
    // Until it is enabled anew.
    void ForceStop() { m_forceStop = true; }
    void Clear();

    // So near the runner must come.
    float ActivationDistance() const { return m_activationDistance; }
    void EnforceMaxActivationDistance(float max) {
        m_activationDistance = std::min(m_activationDistance, max);
    }
    // The distance to the runner grew in the last physics step.
    bool IsMovingAwayFromCharacter() const { return m_isMovingAway; }
    // An enemy moves only after its animation has released it.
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

    Ref<SpeedDescriptor> m_speedDescriptor;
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
