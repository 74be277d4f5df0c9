#include "server/abtests/ABGameObjectDestroyer.h"

namespace Zephrun {

DESCRIBE(ABGameObjectDestroyer, Component, m_destroyGameObject)

void ABGameObjectDestroyer::OnFrame() {
    Component::OnFrame();
    if (m_destroyGameObject) Object::Destroy(&Owner());
}

} // namespace Zephrun
