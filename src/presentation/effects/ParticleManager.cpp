/*
 * Drives the registered activations and cleans up one-shot effects. In each frame OnFrame first
 * evaluates the activations and then checks the one-shot systems. Both lists hold references that
 * may have become empty, so each entry is tested before use.
 */
#include "presentation/effects/ParticleManager.h"

#include "presentation/effects/ParticleActivation.h"

#include <algorithm>

namespace Zephrun {

DESCRIBE(ParticleManager, MonoSingleton<ParticleManager>)

void ParticleManager::OnCreate() {
    MonoSingleton::OnCreate();
    // A pooled object registers when it is first used, which must not allocate during a run.
    constexpr std::size_t expectedActivations = 512;
    m_particleActivationList.reserve(expectedActivations);
}

void ParticleManager::RegisterParticleSystem(ParticleActivation& activation) {
    const auto isSame = [&](const Ref<ParticleActivation>& listed) { return listed.Get() == &activation; };
    if (std::ranges::none_of(m_particleActivationList, isSame))
        m_particleActivationList.push_back(&activation);
}

void ParticleManager::UnregisterParticleSystem(const ParticleActivation& activation) {
    std::erase_if(m_particleActivationList, [&](const Ref<ParticleActivation>& listed) {
        // Entries whose activation is already gone are dropped along the way.
        return !listed || listed.Get() == &activation;
    });
}

void ParticleManager::RegisterParticlesToDestroy(platform::ParticleSystem& system) {
    m_particlesToDestroyList.push_back(&system);
}

void ParticleManager::OnFrame() {
    // An evaluation may activate objects whose activations then register.
    for (std::size_t i = 0; i < m_particleActivationList.size(); ++i) {
        // Access by index survives a reallocation of the list, which would invalidate iterators.
        // Activations added during the loop are evaluated in the same frame.
        if (ParticleActivation* activation = m_particleActivationList[i].Get()) activation->Evaluate();
    }
    DestroyFinishedEffects();
}

void ParticleManager::DestroyFinishedEffects() {
    // Going backwards, an erase shifts only entries that were already checked. The index is
    // signed, so an empty list starts at -1 and ends the loop.
    for (auto i = std::ssize(m_particlesToDestroyList) - 1; i >= 0; --i) {
        const platform::ParticleSystem* system = m_particlesToDestroyList[i].Get();
        if (system && system->IsAlive()) continue;
        if (system) Object::Destroy(&system->Owner());
        m_particlesToDestroyList.erase(m_particlesToDestroyList.begin() + i);
    }
}

} // namespace Zephrun
