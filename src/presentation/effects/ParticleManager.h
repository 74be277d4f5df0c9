#pragma once

#include "core/systems/MonoSingleton.h"
#include "platform/particles/ParticleSystem.h"

namespace Zephrun {

class ParticleActivation;

// Evaluates every ParticleActivation once a frame, including those whose objects are inactive, and destroys
// one-shot effects that have finished.
class ParticleManager : public MonoSingleton<ParticleManager> {
    REFLECTED
public:
    // Registering an activation twice has no effect.
    void RegisterParticleSystem(ParticleActivation& activation);
    void UnregisterParticleSystem(const ParticleActivation& activation);
    // Destroys the system's object once the system is no longer alive.
    void RegisterParticlesToDestroy(platform::ParticleSystem& system);

protected:
    void OnCreate() override;
    void OnFrame() override;

private:
    void DestroyFinishedEffects();

    std::vector<Ref<ParticleActivation>> m_particleActivationList;
    std::vector<Ref<platform::ParticleSystem>> m_particlesToDestroyList;
};

} // namespace Zephrun
