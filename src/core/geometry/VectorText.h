#pragma once

#include <span>
#include <string>
#include <string_view>

namespace Zephrun {

// Formats the components of a vector or rotation for debugging: "(1.00, 2.50, 3.00)".
std::string ToVectorText(std::span<const float> parts, int numDecimalPlaces);
// Returns false and leaves `parts` unchanged if the text is malformed or has the wrong number of components.
bool ParseVectorText(std::string_view text, std::span<float> parts);

} // namespace Zephrun
