#pragma once

#include "platform/net/ByteStream.h"

#include <exception>
#include <memory>
#include <string>
#include <vector>

#include <openssl/ssl.h>

namespace platform {

// The client's end of a TLS connection (version 1.2 or newer) over another stream.
class TlsStream final : public ByteStream {
public:
    // Performs the handshake. Throws a NetworkError unless the certificate is valid now, was issued for
    // `host` (a name or a literal IP address), and leads to an authority of the system or of the given files.
    TlsStream(ByteStream& transport, const std::string& host, const std::vector<std::string>& authorityFiles);
    TlsStream(const TlsStream&) = delete;

    std::size_t Read(std::span<char> buffer) override;
    void Write(std::string_view bytes) override;

private:
    static const BIO_METHOD* TransportMethods();
    static int WriteTransport(BIO* transport, const char* bytes, int size);
    static int ReadTransport(BIO* transport, char* buffer, int size);
    [[noreturn]] void Fail(const std::string& action);

    struct Releaser {
        void operator()(SSL* ssl) const { SSL_free(ssl); }
    };

    ByteStream& m_transport;
    std::exception_ptr m_transportError; // caught in a callback of OpenSSL, which exceptions must not cross
    std::unique_ptr<SSL, Releaser> m_ssl;
};

} // namespace platform
