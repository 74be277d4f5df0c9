#include "platform/compression/Gzip.h"

#include <algorithm>

#include <zlib.h>

namespace platform {
namespace {

constexpr int gzipWindow = 15 + 16; // the largest window, with a gzip header

z_stream StreamOf(std::string_view bytes) {
    z_stream stream{};
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(bytes.data()));
    stream.avail_in = static_cast<uInt>(bytes.size());
    return stream;
}

} // namespace

std::string Gzip(std::string_view bytes) {
    z_stream stream = StreamOf(bytes);
    deflateInit2(&stream, Z_BEST_COMPRESSION, Z_DEFLATED, gzipWindow, 8, Z_DEFAULT_STRATEGY);
    std::string packed(deflateBound(&stream, bytes.size()), '\0');
    stream.next_out = reinterpret_cast<Bytef*>(packed.data());
    stream.avail_out = static_cast<uInt>(packed.size());
    deflate(&stream, Z_FINISH);
    packed.resize(stream.total_out);
    deflateEnd(&stream);
    return packed;
}

std::optional<std::string> Gunzip(std::string_view bytes, std::size_t maxSize) {
    z_stream stream = StreamOf(bytes);
    inflateInit2(&stream, gzipWindow);
    std::string plain;
    int result = Z_OK;
    while (result == Z_OK && plain.size() <= maxSize) {
        char part[16 * 1024];
        stream.next_out = reinterpret_cast<Bytef*>(part);
        stream.avail_out = sizeof(part);
        result = inflate(&stream, Z_NO_FLUSH);
        plain.append(part, sizeof(part) - stream.avail_out);
        // Compressed data may consist of several members, one after the other.
        if (result == Z_STREAM_END && stream.avail_in > 0) result = inflateReset(&stream);
    }
    inflateEnd(&stream);
    if (result != Z_STREAM_END || plain.size() > maxSize) return {};
    return plain;
}

} // namespace platform
