/*
 * Feeds literal HTTP responses to PQNetHTTPResponse through an in-memory stream and compares the
 * outcome with expected text. The table test and the gzip test go through ReadResponse, which
 * folds the status, message and body, or else the error text, into one string, so success and
 * refusal are checked in the same way. The last test reads into a response of its own, because it
 * goes on to examine and change the headers that the reading left behind.
 */
#include "server/http/PQNetHTTPResponse.h"
#include "platform/compression/Gzip.h"
#include "platform/text/Format.h"

#include <gtest/gtest.h>

namespace {

using namespace Zephrun;

// Delivers a response in pieces of a given size.
class Pieces : public platform::ByteStream {
public:
    // Keeps only a view, so the bytes must outlive the stream.
    Pieces(std::string_view bytes, std::size_t size) : m_rest(bytes), m_size(size) {}

    std::size_t Read(std::span<char> buffer) override {
        // string_view::copy stops at the end of the view. Once the bytes are used up, the count is
        // 0 and the reader sees the end of the stream. With a size of 1 each call yields one byte,
        // however large the buffer is.
        const std::size_t count = m_rest.copy(buffer.data(), std::min(buffer.size(), m_size));
        m_rest.remove_prefix(count);
        return count;
    }
    void Write(std::string_view) override {}

private:
    std::string_view m_rest;
    std::size_t m_size;
};

// Returns the response's status, message and body, or its error.
std::string ReadResponse(std::string_view raw, std::size_t pieceSize = 1000) {
    Pieces stream(raw, pieceSize);
    std::atomic<float> progress = 0.5f;
    PQNetHTTPResponse response;
    try {
        response.ReadFromStream(stream, progress);
        return platform::Format("{0} [{1}] {2}", response.status, response.message, response.Text());
    } catch (const platform::Error& error) {
        // Only platform::Error counts as a refusal. Another exception type would leave this
        // function and fail the test.
        return error.what();
    }
}

TEST(HttpResponse, IsReadOrRefused) {
    // The capital letter lets these cases also show that the coding's name is matched regardless
    // of case.
    const std::string chunked = "HTTP/1.1 200 OK\r\nTransfer-Encoding: Chunked\r\n\r\n";
    const std::string badStatus = "Bad Status Code, server probably dropped the connection.";
    // Without a usable length the body stays empty, even if bytes follow. A body shorter than its
    // Content-Length is kept, but a chunk that ends early is an error. Chunk sizes are hexadecimal
    // in either case: 1a and 1A are both 26. The size ffffffffffffffff is the largest 64-bit
    // value, which would wrap around if it were added to a running total. The letter c is written
    // as \x63 because \x01c would be a single escape.
    const struct {
        std::string Raw;
        std::string Expected;
    } cases[] = {
        {"HTTP/1.0 404 Not  Found\r\nContent-Length: 3\r\n\r\nabcde", "404 [Not  Found] abc"},
        {"HTTP/1.0 200\nCONTENT-length:3\n\nabc", "200 [] abc"},
        {"HTTP/1.0 200 OK\r\n\r\nabc", "200 [OK] "},
        {"HTTP/1.0 200 OK\r\nContent-Length: -1\r\n\r\nabc", "200 [OK] "},
        {"HTTP/1.0 200 OK\r\nContent-Length: 5\r\n\r\nabc", "200 [OK] abc"}, // cut off
        {"HTTP/1.0 200 OK\r\nno header\r\nContent-Length: 3\r\n\r\nabc", "200 [OK] "},
        {"HTTP/1.0 200 O", "Unterminated Stream"},
        {"HTTP/1.0\r\n\r\n", badStatus},
        {"HTTP/1.0 OK 200\r\n\r\n", badStatus},
        {"HTTP/1.0 2147483647 OK\r\n\r\n", badStatus},
        {"HTTP/1.0 -1 OK\r\n\r\n", badStatus},
        {"HTTP/1.0 200 OK\r\nContent-Length: 33554433\r\n\r\n", "The response is too large"},
        {"HTTP/1.0 200 OK\r\nA: " + std::string(65536, 'x'), "A line of the response is too long"},
        {"HTTP/1.0 200 OK\r\nA: b\x01\x63\r\n\r\n", "A header contains control characters"},
        {chunked + "4\r\nabcd\r\n5\r\nefghi\r\n0\r\n\r\n", "200 [OK] abcdefghi"},
        {chunked + "1a\r\n" + std::string(26, 'x') + "\r\n1A\r\n" + std::string(26, 'y') + "\r\n0\r\n\r\n",
         "200 [OK] " + std::string(26, 'x') + std::string(26, 'y')},
        {chunked + "4\r\nab", "Unterminated Stream"},
        {chunked + "4\r\nabcdef\r\n0\r\n\r\n", "A chunk is longer than its size"},
        {chunked + "4;name=value\r\nabcd\r\n0\r\n\r\n", "The response contains an invalid chunk size"},
        {chunked + "ffffffffffffffff\r\nabcd\r\n0\r\n\r\n", "The response is too large"},
    };
    for (const auto& [raw, expected] : cases) {
        EXPECT_EQ(ReadResponse(raw), expected) << raw.substr(0, 200);
        // In pieces of one byte, line ends, chunk sizes and bodies are split between reads, which
        // must not change the result.
        EXPECT_EQ(ReadResponse(raw, 1), expected) << "byte by byte: " << raw.substr(0, 200);
    }
    std::string manyHeaders = "HTTP/1.0 200 OK\r\n";
    // The loop includes the limit itself, so it adds one header too many.
    for (int i = 0; i <= PQNetHTTPResponse::MaxHeaders; ++i) manyHeaders += "a:b\r\n";
    EXPECT_EQ(ReadResponse(manyHeaders + "\r\n"), "The response has too many headers");
}

TEST(HttpResponse, UnpacksAGzipBody) {
    // Content-Length counts the packed bytes, not the text that they unpack to.
    const auto packed = [](const std::string& body) {
        return platform::Format("HTTP/1.0 200 OK\r\ncontent-encoding: GZIP\r\nContent-Length: {0}\r\n\r\n{1}",
                                body.size(), body);
    };
    EXPECT_EQ(ReadResponse(packed(platform::Gzip("text"))), "200 [OK] text");
    EXPECT_EQ(ReadResponse(packed("text")), "The response is not valid gzip data");
    const std::string megabyte = platform::Gzip(std::string(1024 * 1024, 'x'));
    std::string tooLarge;
    // Gzip members written one after another unpack to their joined contents. The loop runs once
    // more than the limit has megabytes, so the body becomes too large only while it is unpacked.
    for (std::size_t size = 0; size <= PQNetHTTPResponse::MaxBody; size += 1024 * 1024) tooLarge += megabyte;
    EXPECT_EQ(ReadResponse(packed(tooLarge)), "The response is not valid gzip data");
}

TEST(HttpResponse, KeepsHeadersAndTrailersInOrder) {
    // The last header follows the final chunk, as a trailer. Its value contains a colon, so only
    // the first colon may separate name and value.
    Pieces stream("HTTP/1.1 200 OK\r\nTransfer-Encoding: chunked\r\nSet-Cookie: a\r\nETag: \"1\"\r\n"
                  "set-cookie: b\r\n\r\n0\r\nLast: c:d\r\n\r\n",
                  1000);
    std::atomic<float> progress;
    PQNetHTTPResponse response;
    response.ReadFromStream(stream, progress);
    PQNetHTTPHeaders& headers = response.headers;
    EXPECT_EQ(headers.GetAll("SET-COOKIE"), (std::vector<std::string>{"a", "b"}));
    EXPECT_EQ(headers.Get("last"), "c:d");
    EXPECT_TRUE(response.cacheable);

    // A lookup enters the name, but only names with values are written.
    headers.Clear();
    // This puts Missing first in the order and fixes its spelling. The later Set with MISSING
    // fills the same entry.
    EXPECT_EQ(headers.Get("Missing"), "");
    headers.Add("First", "1");
    headers.Add("Second", "2");
    headers.Set("MISSING", "");
    headers.Add("first", "3");
    EXPECT_EQ(headers.Keys(), (std::vector<std::string>{"Missing", "First", "Second"}));
    headers.Pop("second");
    // Unset now has an entry without a value and is not written. Missing has an empty value, which
    // is written.
    headers.Get("Unset");
    std::string written;
    headers.Write(written);
    EXPECT_EQ(written, "Missing: \r\nFirst: 1\r\nFirst: 3\r\n");
}

} // namespace
