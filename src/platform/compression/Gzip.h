#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace platform {

// Compresses at the best level, into the gzip format.
std::string Gzip(std::string_view bytes);
// Returns nullopt if the data is not valid gzip, ends early, or unpacks to more than `maxSize` bytes.
std::optional<std::string> Gunzip(std::string_view bytes, std::size_t maxSize);

} // namespace platform
