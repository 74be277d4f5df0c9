/*
 * Decides once, on creation, whether an object is active.
 */
#include "shell/device/PlatformSpecificEnabler.h"

DESCRIBE_ENUM(Zephrun::PlatformSpecificEnabler::Platform, Android, iOS, Both)

namespace Zephrun {

DESCRIBE(PlatformSpecificEnabler, Component, m_platform, m_enabled)
DESCRIBE(ShowIfDev, Component)

void PlatformSpecificEnabler::OnCreate() {
    const bool isListed = m_platform != Platform::iOS;
    // Android and Both count as listed. For iOS, m_enabled = true deactivates the object and false
    // activates it.
    Owner().SetActive(m_enabled == isListed);
}

void ShowIfDev::OnCreate() { Owner().SetActive(false); }

} // namespace Zephrun
