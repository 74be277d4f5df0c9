#pragma once

#include "platform/net/ByteStream.h"
#include "server/http/PQNetHTTPHeaders.h"

#include <atomic>
#include <cstdint>
#include <optional>
#include <string>

namespace Zephrun {

// The peer sent something that is not HTTP, or closed the connection too early.
struct PQNetHTTPException : platform::Error {
    using Error::Error;
};

// A response to a PQNetHTTPRequest. A worker thread reads it before the game sees it.
class PQNetHTTPResponse {
public:
    // A broken or hostile server must not exhaust the memory.
    static constexpr std::size_t MaxLine = 64 * 1024;
    static constexpr int MaxHeaders = 1000;
    static constexpr std::size_t MaxBody = 32 * 1024 * 1024;

    // Keeps `progress` at the share of the body that has arrived, from 0 to 1. Throws a PQNetHTTPException or
    // a NetworkError.
    void ReadFromStream(platform::ByteStream& stream, std::atomic<float>& progress);

    // The body, unpacked. Throws a PQNetHTTPException if it is not valid gzip.
    const std::string& Bytes();
    void SetBytes(std::string bytes);
    const std::string& Text() { return Bytes(); } // the body is UTF-8

    std::string GetHeader(std::string_view name) { return headers.Get(name); }

    int32_t status = 200;
    std::string message = "OK";
    PQNetHTTPHeaders headers; // also holds the trailer of a chunked body
    bool cacheable = false;   // the server sent an ETag

private:
    class Reader;

    std::string output; // the body as received
    std::optional<std::string> bytes;
    bool zipped = false;
};

} // namespace Zephrun
