#pragma once

#include "platform/Errors.h"

#include <span>
#include <string_view>

namespace platform {

// A connection could not be established, or it broke.
struct NetworkError : Error {
    using Error::Error;
};

// A two-way connection to a peer. Both calls block, and throw a NetworkError if the connection fails.
class ByteStream {
public:
    virtual ~ByteStream() = default;

    // Waits until at least one byte arrives. Returns the number of bytes, or 0 at the end of the stream.
    virtual std::size_t Read(std::span<char> buffer) = 0;
    virtual void Write(std::string_view bytes) = 0;
};

} // namespace platform
