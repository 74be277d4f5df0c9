/*
 * Starts and stops a particle system by comparing the trigger object's state with the last
 * recorded playing state. The component registers with ParticleManager, whose frame call to
 * Evaluate does all the work after that.
 */
#include "presentation/effects/ParticleActivation.h"

#include "platform/objects/Time.h"
#include "presentation/effects/ParticleManager.h"

namespace Zephrun {

DESCRIBE(ParticleActivation, Component, m_triggerObject, m_clearOnDisable, m_playNonLoopedPFXToEnd,
         m_maxParticles, PlayingEffect)

void ParticleActivation::OnCreate() {
    if (!m_triggerObject) {
        // The message goes out first, so that a ParticleMovementLimiter on the same object removes
        // itself too.
        Owner().Send("OnActivatorDestroyed");
        return Object::Destroy(this);
    }
    m_particleSystem = Get<platform::ParticleSystem>();
    // The routine is only the fallback, because starting one may allocate.
    if (ParticleManager* manager = ParticleManager::Instance())
        manager->RegisterParticleSystem(*this);
    else
        StartRoutine(RegisterWhenManagerExists());
}

Routine ParticleActivation::RegisterWhenManagerExists() {
    Routine wait = ParticleManager::WaitOnInstance();
    co_await wait;
    ParticleManager::Instance()->RegisterParticleSystem(*this);
}

void ParticleActivation::OnDestroy() {
    if (ParticleManager* manager = ParticleManager::Instance()) manager->UnregisterParticleSystem(*this);
}

void ParticleActivation::Evaluate() {
    // A ParticleInhibitor may have removed the system.
    if (!m_triggerObject || !m_particleSystem) return;
    // A cap of 0 allows no particles, and a fraction is cut off: 12.7 becomes 12.
    if (m_maxParticles >= 0) m_particleSystem->maxParticles = static_cast<int>(m_maxParticles);
    // Once recorded, the state wins over the system's own. An effect that has run out by itself is
    // thus not restarted while its trigger stays active.
    const bool isPlaying = m_particleSystemPlaying.value_or(m_particleSystem->IsPlaying());
    if (m_triggerObject->IsActiveInHierarchy()) {
        if (!isPlaying) StartEffect();
        return;
    }
    if (isPlaying) StopEffect();
    WindDown();
}

void ParticleActivation::StartEffect() {
    // An earlier StopEffect or WindDown may have left the object inactive.
    Owner().SetActive(true);
    m_particleSystem->Play();
    Owner().Send(PlayingEffectName);
    m_particleSystemPlaying = true; // after the message, which this component receives too
}

void ParticleActivation::StopEffect() {
    constexpr float windDownSeconds = 2;
    m_particleSystemPlaying = false;
    m_deactivateTimer = windDownSeconds;
    // The effect counts as stopped from here on, but its system plays on until WindDown finds no
    // particles left.
    if (m_playNonLoopedPFXToEnd && !m_particleSystem->loop) return;
    m_particleSystem->Stop();
    if (!m_clearOnDisable) return;
    m_particleSystem->Clear();
    Owner().SetActive(false);
}

void ParticleActivation::WindDown() {
    // The timer runs only while no particles are left, so the object goes inactive about 2 s after
    // the last one. Before any stop the timer is 0, and an idle object goes inactive almost at
    // once.
    if (!Owner().IsActive() || m_particleSystem->ParticleCount() > 0) return;
    m_deactivateTimer -= Time::Delta();
    if (m_deactivateTimer < 0) Owner().SetActive(false);
}

} // namespace Zephrun
