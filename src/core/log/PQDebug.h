#pragma once

#include <cstdint>
#include <string>

namespace Zephrun {

class PQDebug {
public:
    // "1.50KB"; the next unit begins above 1024 of the last one.
    static std::string FormatMemorySize(int64_t sizeInBytes);
};

} // namespace Zephrun
