#include "core/unused/components/GameObjectActivator.h"

#include "platform/objects/Object.h"

namespace Zephrun {

DESCRIBE(GameObjectActivator, Component, m_objectToActivate)

void GameObjectActivator::OnStart() {
    if (m_objectToActivate) m_objectToActivate->SetActive(true);
}

} // namespace Zephrun
