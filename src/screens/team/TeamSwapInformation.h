#pragma once

#include "shell/CharacterDefines.h"

namespace Zephrun {

// The team as the menus and the HUD show it.
// PENDING: TeamSwapInformation. Placeholder: it remembers nothing.
class TeamSwapInformation {
public:
    static void UpdateTeam(int32_t /*slot*/, CharacterDefines::Type /*character*/) {}
};

} // namespace Zephrun
