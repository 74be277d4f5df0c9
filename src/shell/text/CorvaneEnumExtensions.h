#pragma once

#include "platform/reflection/Enumeration.h"
#include "platform/text/Format.h"

namespace Zephrun {

class CorvaneEnumExtensions {
public:
    // The name of a text or a page; "0x" and eight hexadecimal digits for a value without one.
    template <class E>
    static std::string GetString(E identifier) {
        const std::string_view name = platform::EnumName(identifier);
        return name.empty() ? platform::Format("0x{0:X8}", static_cast<uint32_t>(identifier))
                            : std::string(name);
    }
};

} // namespace Zephrun
