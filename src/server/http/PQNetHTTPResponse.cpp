#include "server/http/PQNetHTTPResponse.h"

#include "platform/compression/Gzip.h"
#include "platform/text/Parse.h"
#include "platform/text/Unicode.h"

#include <charconv>

#include <strings.h>

namespace Zephrun {

using namespace platform;

// Reads lines and bytes of the response through a buffer.
class PQNetHTTPResponse::Reader {
public:
    Reader(ByteStream& stream, std::atomic<float>& progress) : m_stream(stream), m_progress(progress) {}

    std::string ReadLine() {
        std::string line;
        while (true) {
            if (m_rest.empty()) {
                try {
                    Fill();
                } catch (const NetworkError&) {
                    throw PQNetHTTPException("Terminated Stream");
                }
                if (m_rest.empty()) throw PQNetHTTPException("Unterminated Stream");
            }
            const char next = m_rest.front();
            m_rest = m_rest.subspan(1);
            if (next == '\n') return std::string(Trim(line));
            if (line.size() == MaxLine) throw PQNetHTTPException("A line of the response is too long");
            line.push_back(next);
        }
    }

    // Ends at an empty line, or at one without a colon.
    void ReadHeaders(PQNetHTTPHeaders& headers) {
        while (true) {
            const std::string line = ReadLine();
            const std::size_t colon = line.find(':');
            if (colon == std::string::npos) return;
            headers.Add(Trim(std::string_view(line).substr(0, colon)),
                        std::string(Trim(std::string_view(line).substr(colon + 1))));
        }
    }

    // Ends early if the stream does.
    void ReadBytes(std::size_t size, std::string& body) {
        if (size > MaxBody - body.size()) throw PQNetHTTPException("The response is too large");
        m_progress = 0;
        for (std::size_t remaining = size; remaining > 0;) {
            if (m_rest.empty()) Fill();
            if (m_rest.empty()) return;
            const std::size_t count = std::min(remaining, m_rest.size());
            body.append(m_rest.data(), count);
            m_rest = m_rest.subspan(count);
            remaining -= count;
            m_progress = 1 - static_cast<float>(remaining) / static_cast<float>(size);
        }
    }

private:
    void Fill() { m_rest = std::span(m_buffer).first(m_stream.Read(m_buffer)); }

    ByteStream& m_stream;
    std::atomic<float>& m_progress;
    std::array<char, 16 * 1024> m_buffer;
    std::span<char> m_rest;
};

void PQNetHTTPResponse::ReadFromStream(ByteStream& stream, std::atomic<float>& progress) {
    Reader reader(stream, progress);
    const std::string statusLine = reader.ReadLine();
    std::string_view rest = statusLine;
    TakeToken(rest, ' '); // the version
    const std::optional<int32_t> code = ParseNumber<int32_t>(TakeToken(rest, ' '));
    if (!code) throw PQNetHTTPException("Bad Status Code, server probably dropped the connection.");
    status = *code;
    message = rest;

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
        if (const auto [last, error] = std::from_chars(line.data(), end, size, 16);
            error != std::errc() || last != end)
            throw PQNetHTTPException("\"" + line + "\" is no chunk size");
        reader.ReadBytes(size, output);
        reader.ReadLine();
    }
    reader.ReadHeaders(headers);
}

const std::string& PQNetHTTPResponse::Bytes() {
    if (!bytes) {
        bytes = zipped ? Gunzip(output, MaxBody) : std::move(output);
        if (!bytes) throw PQNetHTTPException("The response is not valid gzip data");
    }
    return *bytes;
}

void PQNetHTTPResponse::SetBytes(std::string newBytes) { bytes = std::move(newBytes); }

} // namespace Zephrun
