/*
 * Destroys both itself and the particle system at creation if the feature is not supported, and
 * otherwise does nothing.
 */
#include "presentation/effects/ParticleInhibitor.h"

#include "platform/particles/ParticleSystem.h"

namespace Zephrun {

DESCRIBE(ParticleInhibitor, Component, m_feature)

void ParticleInhibitor::OnCreate() {
    if (SupportedFeatures::IsFeatureSupported(m_feature)) return;
    Object::Destroy(this);
    Object::Destroy(Get<platform::ParticleSystem>());
}

} // namespace Zephrun
