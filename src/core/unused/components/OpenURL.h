#pragma once

#include "core/Platform.h"

#include <string>

namespace Zephrun {

// Opens an external link. Wire a button to LaunchLink().
class OpenURL : public Component {
    REFLECTED
public:
    void LaunchLink();

private:
    std::string url;
};

} // namespace Zephrun
