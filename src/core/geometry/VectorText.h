#pragma once

#include <span>
#include <string>
#include <string_view>

namespace Zephrun {

// Vectors and rotations as developers read them: "(1.00, 2.50, 3.00)".
std::string ToVectorText(std::span<const float> parts, int numDecimalPlaces);
// False, with the parts as they were, when there is another number of them or anything else is wrong.
bool ParseVectorText(std::string_view text, std::span<float> parts);

} // namespace Zephrun
