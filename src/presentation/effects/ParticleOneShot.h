#pragma once

#include "core/Platform.h"

namespace Zephrun {

// Plays a copy of an effect at its object. ParticleManager destroys the copy when it has finished. Copying
// allocates, so effects that recur during a run use ParticleActivation or a pool instead.
class ParticleOneShot : public Component {
    REFLECTED
public:
    // Clips call this.
    void TriggerEffect();

protected:
    void OnCreate() override;

private:
    bool m_triggerOnAwake = false;
    Ref<Object> m_effectTemplate; // an inactive object with a particle system
};

} // namespace Zephrun
