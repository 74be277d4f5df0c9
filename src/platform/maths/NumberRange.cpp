#include "platform/maths/NumberRange.h"

#include "platform/text/Parse.h"

namespace platform {

bool FromText(std::string_view text, NumberRange& range) {
    const std::optional<float> low = ParseNumber<float>(TakeToken(text, ' '));
    const std::optional<float> high = text.empty() ? low : ParseNumber<float>(text);
    if (!low || !high || *high < *low) return false;
    range = {*low, *high};
    return true;
}

} // namespace platform
