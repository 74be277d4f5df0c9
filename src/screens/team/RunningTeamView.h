#pragma once

#include "core/Platform.h"
#include "shell/CharacterDefines.h"

namespace Zephrun {

// Lets a layout bind to the team of the current or last run. Unlike the profile's slots, it follows team
// swaps and an event's fixed line-up.
class RunningTeamView : public Component {
    REFLECTED
public:
    CharacterDefines::Type LeftMember() const;
    CharacterDefines::Type Runner() const;
    CharacterDefines::Type RightMember() const;
    // "Air" or "Ground", for a ChildSelector.
    std::string RunnerPlace() const;
};

} // namespace Zephrun
