#pragma once

#include <unistd.h>

namespace platform {

// The main thread is the process's first thread; it runs the frames.
inline bool IsMainThread() { return gettid() == getpid(); }

} // namespace platform
