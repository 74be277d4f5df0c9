#include "platform/log/Console.h"

#include <malloc.h>

[[maybe_unused]] static const bool isSetUp = [] {
    platform::Console::SetVerbose(false); // like in the players' program, so that logging is not measured
    // Keep freed memory. Otherwise it depends on the heap's layout whether an iteration waits for new pages.
#ifdef __GLIBC__
    constexpr int limit = 32 << 20; // the highest that glibc accepts
    mallopt(M_MMAP_THRESHOLD, limit);
    mallopt(M_TRIM_THRESHOLD, 4 * limit);
#endif
    return true;
}();
