#pragma once

#include <cstdint>
#include <string>

namespace Zephrun {

// Formats values for debug output.
class PQDebug {
public:
    // Returns a string such as "1.50KB". The next unit is used for values greater than 1024.
    static std::string FormatMemorySize(int64_t sizeInBytes);
};

} // namespace Zephrun
