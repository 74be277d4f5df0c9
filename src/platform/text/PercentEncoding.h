#pragma once

#include <string>
#include <string_view>

namespace platform {

// Encodes a URL component or form value: every byte except letters, digits and the given punctuation becomes
// %XX.
std::string PercentEncode(std::string_view text, std::string_view plainPunctuation = "-._~");

} // namespace platform
