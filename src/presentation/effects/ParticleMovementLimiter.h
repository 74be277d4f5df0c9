#pragma once

#include "core/Platform.h"
#include "platform/particles/ParticleSystem.h"

namespace Zephrun {

class Enemy;

// Holds a playing effect at its world position on the locked axes, while its parent moves on. That position
// is where the effect started, or where the runner last attacked an enemy. Rebasing does not move it.
class ParticleMovementLimiter : public Component {
    REFLECTED
public:
    // True if a particle system of this object or of a descendant is playing.
    bool IsParticlePlaying() const;
    // These two are messages from the object's ParticleActivation.
    void PlayingEffect();
    void OnActivatorDestroyed();

protected:
    void OnPrepare() override;
    void OnCreate() override;
    void OnLate() override; // after the runner has moved
    void OnDestroy() override;

private:
    void Event_OnEnemyAttacked(Enemy& enemy);

    std::vector<Ref<platform::ParticleSystem>> m_particleSystems;
    glm::vec3 m_cachedWorldPosition{0};
    glm::vec3 m_cachedLocalPosition{0};
    bool m_isActive = false; // the effect has played at least once

    bool m_lockX = false;
    bool m_lockY = false;
    bool m_lockZ = false;
    bool m_snapToLastAttacked = false;
};

} // namespace Zephrun
