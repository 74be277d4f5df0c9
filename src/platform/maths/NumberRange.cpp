/*
 * Parses one number into a range with equal ends, or two that do not descend; on failure the
 * output is left unchanged.
 */
#include "platform/maths/NumberRange.h"

#include "platform/reflection/ValueType.h"

#include <array>

namespace platform {

bool FromText(std::string_view text, NumberRange& range) {
    std::array<float, 2> numbers{};
    if (ParseFloats(text, {numbers.data(), 1}))
        numbers[1] = numbers[0];
    else if (!ParseFloats(text, numbers) || numbers[1] < numbers[0])
        return false;
    range = {numbers[0], numbers[1]};
    return true;
}

} // namespace platform
