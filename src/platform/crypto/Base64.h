#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace platform {

std::string ToBase64(std::string_view bytes);
// None unless the text is whole: only letters of the alphabet, padded to a multiple of four.
std::optional<std::string> FromBase64(std::string_view text);

} // namespace platform
