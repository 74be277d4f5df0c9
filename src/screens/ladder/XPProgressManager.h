#pragma once

#include "platform/text/Format.h"
#include "profile/PlayerState.h"

namespace Zephrun {

// Animates the player's XP and level for the pages that show them.
// PENDING: XPProgressManager. Placeholder: it only formats the profile's multiplier.
class XPProgressManager {
public:
    // The profile must be loaded.
    static std::string GlobalMultiplierAsPercentageString() {
        const float bonus = PlayerState::Instance()->GlobalMultiplier - 1;
        return platform::Format("+{0}%", static_cast<int32_t>(bonus * 100));
    }
};

} // namespace Zephrun
