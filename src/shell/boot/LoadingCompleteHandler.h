#pragma once

#include "core/Platform.h"

namespace Zephrun {

// Receives the animation event that signals that the first page is shown. The event has no effect.
class LoadingCompleteHandler : public Component {
    REFLECTED
public:
    void EnteredSplashScreen() {}
};

} // namespace Zephrun
