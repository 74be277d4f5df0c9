#pragma once

#include "core/Platform.h"

namespace Zephrun {

// The texts of a new level, for an entry of the inbox that announces it.
class InboxLevelUp : public Component {
    REFLECTED
public:
    std::string LevelString;
    std::string GlobalMultiplierString;
};

} // namespace Zephrun
