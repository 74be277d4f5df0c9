#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "shell/text/LanguageStringIdentifier.h"

namespace Zephrun {

// The names of text identifiers, for data and messages that carry them as text.
class CorvaneEnumExtensions {
public:
    // "0x" and eight hexadecimal digits for a value without a name.
    static std::string GetString(LanguageStringIdentifier identifier);

    // Nothing for a text that names no identifier. Capitals matter.
    static std::optional<LanguageStringIdentifier> ParseLanguageStringIdentifier(std::string_view name);
};

} // namespace Zephrun
