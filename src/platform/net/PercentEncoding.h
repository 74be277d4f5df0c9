#pragma once

#include <string>
#include <string_view>

namespace platform {

// Encodes a URL component or form value: every byte except letters, digits and "-._~" becomes %XX.
std::string PercentEncode(std::string_view text);

} // namespace platform
