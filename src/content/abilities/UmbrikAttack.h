#pragma once

#include "core/objects/Visitor.h"
#include "platform/physics/Collider.h"
#include "track/segments/TrackPlaceable.h"

namespace Zephrun {

class SpeedDescriptor;
class TrackObstacle;

// The projectile of Umbrik's mine sweep. It runs down one lane until it hits something or reaches the end of
// its range. Its object also needs a TrackMovable, a SpeedDescriptor, a Body and a collider.
class UmbrikAttack : public TrackPlaceable {
    REFLECTED
public:
    class TriggerEnterVisitor : public Visitor {
    public:
        Ref<platform::Collider> Collider; // the one that was touched last
    };

    // Starts the flight at the running character, which must be on a segment.
    void Initialize(float distance);
    // Stops the projectile. It returns to its pool after the explosion or the fade, or else at once.
    void DestroyAttack(bool explode, bool fade);

protected:
    void OnPrepare() override;
    void OnStep() override;
    void OnFrame() override;

private:
    void BuildVisitor();
    void OnContactBegin(platform::Collider& other);
    void HitObstacle(TrackObstacle* obstacle);
    void ReturnToPool();

    Ref<Object> m_attack; // the visible body
    Ref<Object> m_attackFade;
    Ref<Object> m_attackExplosion;
    float m_attackFadeDuration = 0;
    float m_attackExplosionDuration = 0;

    std::optional<TriggerEnterVisitor> m_collisionVisitor;
    Ref<TrackMovable> m_attackMovable;
    Ref<SpeedDescriptor> m_speed;
    float m_maxDistance = 0;
    float m_currentDistance = 0;
    float m_heightBeforeStep = 0;
    // Set once the projectile has stopped. Of several endings, the one that finishes first counts.
    std::optional<float> m_endingTimeLeft;
};

} // namespace Zephrun
