#pragma once

#include "core/systems/MonoSingleton.h"

namespace Zephrun {

// Hides its object at first. Data files call SetDebugObjectActive to hide it later, and to show it again.
class DebugToggler : public Component {
    REFLECTED
public:
    // Switching off remembers whether the object was visible, and switching on restores that.
    void SetDebugObjectActive(bool isActive);

protected:
    void OnCreate() override;

private:
    bool m_enableOnActivate = false;
};

// Marks the scene that holds the debug objects.
class DebugToggleManager : public MonoSingleton<DebugToggleManager> {
    REFLECTED
};

} // namespace Zephrun
