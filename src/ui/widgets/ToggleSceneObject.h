#pragma once

#include "core/Platform.h"

namespace Zephrun {

// Lets a button show and hide this component's object.
class ToggleSceneObject : public Component {
    REFLECTED
public:
    void Toggle();
};

} // namespace Zephrun
