/*
 * Copies the template, places the copy at this object's origin, plays it and hands its system to
 * ParticleManager for later removal.
 */
#include "presentation/effects/ParticleOneShot.h"

#include "presentation/effects/ParticleManager.h"

namespace Zephrun {

DESCRIBE(ParticleOneShot, Component, m_triggerOnAwake, m_effectTemplate, TriggerEffect)

void ParticleOneShot::OnCreate() {
    if (m_triggerOnAwake) TriggerEffect();
}

void ParticleOneShot::TriggerEffect() {
    if (!m_effectTemplate) return;
    Object& effect = m_effectTemplate->Copy(&Owner());
    effect.SetLocalPosition(glm::vec3(0));
    effect.SetLocalRotation({1, 0, 0, 0});
    // The template is inactive, so its copy has to be activated before the system can play.
    effect.SetActive(true);
    auto* system = effect.Get<platform::ParticleSystem>();
    if (!system) return;
    system->Play();
    if (ParticleManager* manager = ParticleManager::Instance()) manager->RegisterParticlesToDestroy(*system);
}

} // namespace Zephrun
