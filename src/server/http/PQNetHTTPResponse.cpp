/*
 * Reads an HTTP response from a stream and unpacks its body on demand. ReadFromStream() takes the
 * status line, the headers and then the body, either by its stated length or chunk by chunk,
 * through a Reader that enforces the size limits. The body stays as received until Bytes() is
 * first called, which unpacks it if necessary and keeps the result for later calls.
 */
#include "server/http/PQNetHTTPResponse.h"

#include "platform/compression/Gzip.h"
#include "platform/text/Parse.h"
#include "platform/text/Unicode.h"

#include <charconv>

#include <strings.h>

namespace Zephrun {

using namespace platform;

// Reads lines byte by byte, so that what follows a response stays in the stream.
class PQNetHTTPResponse::Reader {
public:
    Reader(ByteStream& stream, std::atomic<float>& progress) : m_stream(stream), m_progress(progress) {}

    std::string ReadLine() {
        std::string line;
        for (char next; true; line.push_back(next)) {
            try {
                if (m_stream.Read({&next, 1}) == 0) throw PQNetHTTPException("Unterminated Stream");
            } catch (const NetworkError&) {
                // Turns a broken connection into the same kind of error as an early end, so
                // callers of ReadLine() handle one type for both.
                throw PQNetHTTPException("Terminated Stream");
            }
            if (next == '\n') return std::string(Trim(line));
            // The line break is checked first, so a line of exactly 65,536 characters still passes
            // and one more character fails.
            if (line.size() == MaxLine) throw PQNetHTTPException("A line of the response is too long");
        }
    }

    // Ends at an empty line, or at one without a colon.
    void ReadHeaders(PQNetHTTPHeaders& headers) {
        while (true) {
            const std::string line = ReadLine();
            const std::size_t colon = line.find(':');
            if (colon == std::string::npos) return;
            // The count belongs to the Reader, so the headers and the trailer of a chunked body
            // share one limit.
            if (++m_headerCount > MaxHeaders) throw PQNetHTTPException("The response has too many headers");
            headers.Add(Trim(std::string_view(line).substr(0, colon)),
                        std::string(Trim(std::string_view(line).substr(colon + 1))));
        }
    }

    // Ends early if the stream does.
    void ReadBytes(std::size_t size, std::string& body) {
        // The body never exceeds MaxBody, so the subtraction cannot wrap, whereas adding a huge
        // `size` to the body's size could. With 30 MiB received, 2 MiB are left and a chunk of 3
        // MiB is refused.
        if (size > MaxBody - body.size()) throw PQNetHTTPException("The response is too large");
        m_progress = 0;
        for (std::size_t remaining = size; remaining > 0;) {
            std::array<char, 16 * 1024> part;
            // Never asks for more than the rest of this block, since what follows belongs to the
            // next chunk or another reader.
            const std::size_t count = m_stream.Read(std::span(part).first(std::min(remaining, part.size())));
            if (count == 0) return;
            body.append(part.data(), count);
            remaining -= count;
            m_progress = 1 - static_cast<float>(remaining) / static_cast<float>(size);
        }
    }

private:
    ByteStream& m_stream;
    std::atomic<float>& m_progress;
    int m_headerCount = 0;
};

void PQNetHTTPResponse::ReadFromStream(ByteStream& stream, std::atomic<float>& progress) {
    Reader reader(stream, progress);
    progress = 0;
    const std::string statusLine = reader.ReadLine();
    std::string_view rest = statusLine;
    // "HTTP/1.1 404 Not Found" loses its version here, then gives the status 404 and leaves "Not
    // Found" as the message.
    TakeToken(rest, ' '); // the version
    const std::optional<int32_t> code = ParseNumber<int32_t>(TakeToken(rest, ' '));
    if (!code || *code < 100 || *code > 999)
        throw PQNetHTTPException("Bad Status Code, server probably dropped the connection.");
    status = *code;
    message = rest;

    headers.Clear();
    reader.ReadHeaders(headers);
    const auto equals = [this](std::string_view name, const char* value) {
        return strcasecmp(headers.Get(name).c_str(), value) == 0;
    };
    cacheable = !headers.Get("Etag").empty();
    zipped = equals("Content-Encoding", "gzip");
    output.clear();
    bytes.reset();
    if (!equals("Transfer-Encoding", "chunked")) {
        const std::optional<int64_t> length = ParseNumber<int64_t>(headers.Get("Content-Length"));
        if (length && *length > 0) reader.ReadBytes(static_cast<std::size_t>(*length), output);
        return;
    }
    for (std::string line = reader.ReadLine(); line != "0"; line = reader.ReadLine()) {
        std::size_t size = 0;
        const char* const end = line.data() + line.size();
        // Sizes are hexadecimal: "1A" announces 26 bytes. The whole line must be digits, so an
        // empty line fails as well, as does a number too large for `size`.
        if (const auto [last, error] = std::from_chars(line.data(), end, size, 16);
            error != std::errc() || last != end)
            throw PQNetHTTPException("The response contains an invalid chunk size");
        reader.ReadBytes(size, output);
        // A line break follows the data of each chunk. If the size was right, nothing stands
        // before it.
        if (!reader.ReadLine().empty()) throw PQNetHTTPException("A chunk is longer than its size");
    }
    reader.ReadHeaders(headers);
}

const std::string& PQNetHTTPResponse::Bytes() {
    if (!bytes) {
        // A plain body is moved out of `output`, so from then on only `bytes` holds it. The limit
        // also applies to the unpacked size, since a small gzip body can grow enormously.
        bytes = zipped ? Gunzip(output, MaxBody) : std::move(output);
        if (!bytes) throw PQNetHTTPException("The response is not valid gzip data");
    }
    return *bytes;
}

// Replaces the body for later calls of Bytes(), which then neither reads nor unpacks `output`.
void PQNetHTTPResponse::SetBytes(std::string newBytes) { bytes = std::move(newBytes); }

} // namespace Zephrun
