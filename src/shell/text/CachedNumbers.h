#pragma once

#include "platform/text/Format.h"

#include <optional>
#include <string>
#include <tuple>

namespace Zephrun {

// Caches a formatted string for labels that update every frame. The string is rebuilt only when a number
// changes, so other calls allocate nothing.
template <class... Numbers>
class CachedStringFormat {
public:
    // With `formatInfo`, every number has these separators, whatever its format. They must outlive the cache.
    explicit CachedStringFormat(std::string format = {},
                                const platform::NumberSeparators* formatInfo = nullptr)
        : m_formatInfo(formatInfo), m_format(std::move(format)) {}

    const std::string& GetString(Numbers... numbers) {
        const std::tuple arguments(numbers...);
        if (!m_cachedString || m_cachedArguments != arguments) {
            m_cachedArguments = arguments;
            m_cachedString = platform::Format(m_formatInfo, m_format, numbers...);
        }
        return *m_cachedString;
    }

private:
    const platform::NumberSeparators* m_formatInfo;
    std::string m_format;
    std::tuple<Numbers...> m_cachedArguments;
    std::optional<std::string> m_cachedString;
};

using CachedStringFormatInt = CachedStringFormat<int32_t>;
using CachedStringFormatFloat = CachedStringFormat<float>;
using CachedStringFormatIntTwoArgs = CachedStringFormat<int32_t, int32_t>;
using CachedStringFormatFloatTwoArgs = CachedStringFormat<float, float>;

// These format a single number with no other text.
struct CachedInt : CachedStringFormatInt {
    CachedInt() : CachedStringFormat("{0}") {}
};
struct CachedFloat : CachedStringFormatFloat {
    CachedFloat() : CachedStringFormat("{0}") {}
};

// Caches a number formatted with the separators of the player's language, whatever its format.
template <class Number>
class CachedFormattedNumber {
public:
    explicit CachedFormattedNumber(std::string format = "n0") : m_format(std::move(format)) {}

    const std::string& GetString(Number value) { return GetString(m_format, value); }
    const std::string& GetString(std::string_view format, Number value) {
        if (!m_cachedString || format != m_format || value != m_cachedValue) {
            m_cachedString = platform::ToText(value, format, &platform::PlayerNumberSeparators());
            m_format = format;
            m_cachedValue = value;
        }
        return *m_cachedString;
    }

private:
    std::string m_format;
    Number m_cachedValue{};
    std::optional<std::string> m_cachedString;
};

using CachedFormattedInt = CachedFormattedNumber<int32_t>;
using CachedFormattedFloat = CachedFormattedNumber<float>;

} // namespace Zephrun
