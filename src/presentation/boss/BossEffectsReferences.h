#pragma once

#include "core/Platform.h"

namespace platform {
class AudioSource;
class ParticleSystem;
} // namespace platform

namespace Zephrun {

// A sound and a particle effect that play together. Each of them is optional.
struct BossEffectsReferences {
    REFLECTED_RECORD
    Ref<AudioSource> m_soundEffect;
    Ref<ParticleSystem> m_particleEffect;

    void Play() const;
};

} // namespace Zephrun
