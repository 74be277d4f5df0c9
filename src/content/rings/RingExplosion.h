#pragma once

#include "content/rings/Ring.h"
#include "core/flags/BitFlags32.h"
#include "core/systems/MonoSingleton.h"

namespace Zephrun {

// Throws the rings that the runner loses in a hit into the air. They cannot be collected again.
class RingExplosion : public MonoSingleton<RingExplosion> {
    REFLECTED
public:
    struct RingProxy {
        glm::vec3 m_velocity{0};
        Ring m_ring;
    };
    struct Explosion {
        bool m_active = false;
        std::vector<RingProxy> m_ringList;
        float m_lifeTime = 0;
        BitFlags32 m_state;
    };

    // Does nothing in a scene without this manager or without a running character.
    static void TriggerRingLoss(int ringCount);

    const std::vector<Explosion>& Explosions() const { return m_explosions; }

protected:
    void OnCreate() override;
    void OnFrame() override;

private:
    void InitialiseExplosionPool();
    // Returns the oldest burst if none is free.
    Explosion& FindFreeExplosion();
    void TriggerExplosion(Explosion& explosion, int ringCount);
    void UpdateExplosion(Explosion& explosion);
    static void ShutdownExplosion(Explosion& explosion);
    glm::vec3 GenerateVelocity() const;
    glm::vec3 CalculateForwardImpulse() const;

    int m_explosionRingCount = 20; // the most rings in one burst
    int m_explosionPoolCount = 3;
    float m_resetTimeOut = 3;
    // The range of a ring's speed on each axis. The signs of x and z are random.
    glm::vec3 m_minimumEjectionImpulse{0};
    glm::vec3 m_maximumEjectionImpulse{0};
    float m_forwardImpulseMultiplier = 1; // the share of the runner's velocity that the rings keep

    std::vector<Explosion> m_explosions;
};

} // namespace Zephrun
