#pragma once

#include <string_view>

namespace platform {

// A range of numbers to pick from. In data it is "0.4 0.8", or "0.5" for a single value.
struct NumberRange {
    static constexpr std::string_view ExpectedFormat = "one number, or the lowest and the highest";

    float Low = 0;
    float High = 0;

    float At(float fraction) const { return Low + (High - Low) * fraction; }

    bool operator==(const NumberRange&) const = default;
};

bool FromText(std::string_view text, NumberRange& range);

} // namespace platform
