#pragma once

#include "core/Platform.h"

namespace Zephrun {

// Will bend the world as the zone's animation says.
class GlobalBendShader {
public:
    // None: the default animation. May be called before the component has started.
    static void StopAndRegenerate(const Object* /*animation*/) {}
};

} // namespace Zephrun
