#pragma once

#include "core/Platform.h"

namespace Zephrun {

// Lets a page's buttons pause, resume or quit the run.
class RequestPause : public Component {
    REFLECTED
public:
    void Pause();
    void Unpause();
    void Quit();
};

} // namespace Zephrun
