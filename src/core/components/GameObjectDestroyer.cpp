/*
 * Runs the feature check as soon as the component is created, so SupportedFeatures must have
 * started before that.
 */
#include "core/components/GameObjectDestroyer.h"

namespace Zephrun {

DESCRIBE(GameObjectDestroyer, Component, m_requiredFeature)

void GameObjectDestroyer::OnCreate() { Evaluate(); }

void GameObjectDestroyer::Evaluate() {
    if (!SupportedFeatures::IsFeatureSupported(m_requiredFeature)) Object::Destroy(&Owner());
}

} // namespace Zephrun
