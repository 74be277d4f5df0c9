#pragma once

#include "core/Platform.h"

namespace Zephrun {

// Activates or deactivates its object depending on the platform. On `m_platform` the active state is set to
// `m_enabled`; on other platforms it is set to the opposite.
class PlatformSpecificEnabler : public Component {
    REFLECTED
public:
    enum class Platform : int32_t { Android = 1, iOS = 2, Both = 3 };

    Platform m_platform = Platform::Android;
    bool m_enabled = true;

protected:
    void OnCreate() override;
};

// Marks a development-only object. This edition always deactivates it.
class ShowIfDev : public Component {
    REFLECTED
protected:
    void OnCreate() override;
};

} // namespace Zephrun
