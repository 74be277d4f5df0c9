#pragma once

#include "core/Platform.h"
#include "platform/Errors.h"
#include "platform/reflection/Enumeration.h"
#include "platform/text/Parse.h"

#include <utility>

namespace Zephrun {

// Lists and parses the members of reflected enumerations. Members are sorted as unsigned numbers, so
// -1 comes last.
class EnumUtilities {
public:
    template <class T>
    static std::vector<T> GetValues() {
        std::vector<T> values;
        for (const auto& member : EnumerationOf<T>().Members())
            values.push_back(static_cast<T>(member.Value));
        return values;
    }
    template <class T>
    static std::vector<int32_t> GetValuesAsInt() {
        std::vector<int32_t> values;
        for (const T value : GetValues<T>()) values.push_back(static_cast<int32_t>(value));
        return values;
    }
    template <class T>
    static std::vector<std::string_view> GetNames() {
        std::vector<std::string_view> names;
        for (const auto& member : EnumerationOf<T>().Members()) names.push_back(member.Name);
        return names;
    }

    // Accepts a member's name, a number, or several names whose values are combined as flags.
    template <class T>
    static T Parse(std::string_view enumName) {
        const std::optional<T> value = TryParse<T>(enumName);
        if (!value)
            throw InvalidArgumentError("\"" + std::string(enumName) +
                                       "\" is not a member of the enumeration");
        return *value;
    }
    template <class T>
    static T SafeParse(std::string_view enumName, T fallback) {
        return TryParse<T>(enumName).value_or(fallback);
    }
    // Like Parse, for an enumeration that is only known at run time. Returns nullopt on failure.
    static std::optional<int64_t> ValueOf(const Enumeration& members, std::string_view text) {
        if (const std::optional<int64_t> number = ParseNumber<int64_t>(text)) return number;
        return Trim(text).empty() ? std::nullopt : ParseFlags(members, text);
    }

private:
    template <class T>
    static std::optional<T> TryParse(std::string_view text) {
        const std::optional<int64_t> value = ValueOf(EnumerationOf<T>(), text);
        if (!value || !std::in_range<std::underlying_type_t<T>>(*value)) return {};
        return static_cast<T>(*value);
    }
};

} // namespace Zephrun
