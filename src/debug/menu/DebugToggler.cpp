/*
 * Hides the object at creation; a later call with true shows it again just when m_enableOnActivate
 * is set.
 */
#include "debug/menu/DebugToggler.h"

namespace Zephrun {

DESCRIBE(DebugToggler, Component, m_enableOnActivate, SetDebugObjectActive)
DESCRIBE(DebugToggleManager, MonoSingleton<DebugToggleManager>)

void DebugToggler::OnCreate() {
    Component::OnCreate();
    Owner().SetActive(false);
}

void DebugToggler::SetDebugObjectActive(bool isActive) {
    // Read before SetActive(false) below changes the answer.
    if (!isActive) m_enableOnActivate = Owner().IsActive();
    if (!isActive || m_enableOnActivate) Owner().SetActive(isActive);
}

} // namespace Zephrun
