#pragma once

#include "shell/text/LanguageStringIdentifierFwd.h"

namespace Zephrun {

// Knows at which level of the XP ladder each part of the game opens.
// PENDING: FeatureUnlockManager. Placeholder: every feature is open from the start.
class FeatureUnlockManager {
public:
    // Returns whether a player of this level has the feature with this name.
    static bool CheckFeatureUnlockStatus(int32_t /*level*/, LanguageStringIdentifier /*feature*/) {
        return true;
    }
};

} // namespace Zephrun
