#pragma once

#include "shell/text/LanguageStringIdentifier.h"

#include <string>

namespace Zephrun {

class CorvaneEnumExtensions {
public:
    // The identifier's name; "0x" and eight hexadecimal digits for a value without one.
    static std::string GetString(LanguageStringIdentifier identifier);
};

} // namespace Zephrun
