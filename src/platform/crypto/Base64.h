#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace platform {

std::string ToBase64(std::string_view bytes);
// Returns nullopt unless the text has only Base64 characters and is padded to a multiple of four.
std::optional<std::string> FromBase64(std::string_view text);

} // namespace platform
