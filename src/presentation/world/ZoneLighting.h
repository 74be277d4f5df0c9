#pragma once

#include "core/Platform.h"

namespace Zephrun {

// A zone's light, fog, weather and clouds. So far it holds none.
class ZoneLighting : public Component {
    REFLECTED
public:
};

} // namespace Zephrun
