#pragma once

#include "platform/reflection/Enumeration.h"

namespace Zephrun {

class EnumUtilities {
public:
    // Ascending as unsigned numbers, so that -1 comes last.
    template <class T>
    static std::vector<T> GetValues() {
        std::vector<T> values;
        for (const auto& member : platform::EnumerationOf<T>().Members())
            values.push_back(static_cast<T>(member.Value));
        return values;
    }
};

} // namespace Zephrun
