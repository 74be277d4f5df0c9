#pragma once

#include "core/Platform.h"

namespace Zephrun {

// Lets the character switch page tell the team that its animation has reached the freeze frame.
class CharacterSwitchEvents : public Component {
    REFLECTED
public:
    void StartLoadingNextZone();
};

} // namespace Zephrun
