#pragma once

#include "platform/reflection/Enumeration.h"
#include "platform/text/Format.h"

namespace Zephrun {

// Converts text and page identifiers to strings.
class CorvaneEnumExtensions {
public:
    // Returns the identifier's name, or "0x" and eight hexadecimal digits if the value has no name.
    template <class E>
    static std::string GetString(E identifier) {
        const std::string_view name = platform::EnumName(identifier);
        return name.empty() ? platform::Format("0x{0:X8}", static_cast<uint32_t>(identifier))
                            : std::string(name);
    }
};

} // namespace Zephrun
