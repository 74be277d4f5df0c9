#pragma once

#include "core/Platform.h"

#include <string>

namespace Zephrun {

// For a button that leads out of the game.
class OpenURL : public Component {
    REFLECTED
public:
    void LaunchLink();

private:
    std::string url;
};

} // namespace Zephrun
