#pragma once

#include "core/Platform.h"

namespace Zephrun {

// Keeps its object for some platforms: they get `m_enabled`, the others the opposite.
class PlatformSpecificEnabler : public Component {
    REFLECTED
public:
    enum class Platform : int32_t { Android = 1, iOS = 2, Both = 3 };

    Platform m_platform = Platform::Android;
    bool m_enabled = true;

protected:
    void OnCreate() override;
};

// For development alone: the edition that is shipped never shows its object.
class ShowIfDev : public Component {
    REFLECTED
protected:
    void OnCreate() override;
};

} // namespace Zephrun
