#pragma once

#include <cstdint>
#include <string_view>

namespace platform {

// The standard CRC-32 checksum, as in gzip and PNG.
uint32_t Crc32(std::string_view bytes);

} // namespace platform
