#pragma once

#include "core/Platform.h"

namespace Zephrun {

// A clip of the first page may say here that it stands. Nothing waits for that.
class LoadingCompleteHandler : public Component {
    REFLECTED
public:
    void EnteredSplashScreen() {}
};

} // namespace Zephrun
