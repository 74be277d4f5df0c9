#pragma once

#include <unistd.h>

namespace platform {

// The one that runs the frames: the program's first.
inline bool IsMainThread() { return gettid() == getpid(); }

} // namespace platform
