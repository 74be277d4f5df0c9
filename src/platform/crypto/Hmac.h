#pragma once

#include <string>
#include <string_view>

namespace platform {

// Returns the 20 bytes of the HMAC-SHA1 of the text.
std::string HmacSha1(std::string_view key, std::string_view text);

} // namespace platform
