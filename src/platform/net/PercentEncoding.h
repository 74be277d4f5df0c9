#pragma once

#include <string>
#include <string_view>

namespace platform {

// A text as one part of an address or of a form: everything but letters, digits and "-._~" as %XX.
std::string PercentEncode(std::string_view text);

} // namespace platform
