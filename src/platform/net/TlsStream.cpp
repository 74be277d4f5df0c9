/*
 * Runs a TLS client over any ByteStream by giving OpenSSL a custom BIO whose callbacks read and
 * write that stream. The constructor takes a shared context, sets the expected host and performs
 * the handshake, so a constructed object is ready for Read() and Write(). An exception of the
 * transport is stored by the callback and rethrown by Fail() once OpenSSL has returned. Operations
 * first clear OpenSSL's per-thread error queue, because LastError() and SSL_get_error() depend on
 * it.
 */
#include "platform/net/TlsStream.h"

#include "platform/files/Files.h"

#include <mutex>

#include <openssl/err.h>
#include <openssl/x509v3.h>

namespace platform {
namespace {

// Takes the oldest entry of the queue. When the queue is empty, the code is 0, which has no reason
// string, so the fallback text is used.
std::string LastError() {
    const unsigned long error = ERR_get_error();
    const char* const reason = ERR_reason_error_string(error);
    return reason ? reason : "the peer has closed it";
}

using Context = std::shared_ptr<SSL_CTX>;

Context MakeContext(const std::vector<std::string>& authorityFiles) {
    Context context(SSL_CTX_new(TLS_client_method()), &SSL_CTX_free);
    if (!context) throw NetworkError("OpenSSL offers no TLS: " + LastError());
    SSL_CTX_set_min_proto_version(context.get(), TLS1_2_VERSION);
    // By default a client goes on despite a bad certificate; this makes the handshake fail
    // instead.
    SSL_CTX_set_verify(context.get(), SSL_VERIFY_PEER, nullptr);
    SSL_CTX_set_default_verify_paths(context.get());
    for (const std::string& file : authorityFiles) {
        if (SSL_CTX_load_verify_locations(context.get(), file.c_str(), nullptr) != 1)
            throw NetworkError("Cannot read the certificate authorities in " + file + ": " + LastError());
    }
    return context;
}

// Reading the system's authorities takes about 30 ms, so connections share them until a file changes.
Context ShareContext(const std::vector<std::string>& authorityFiles) {
    struct Cache {
        std::mutex Mutex;
        std::vector<std::string> Contents;
        Context Shared;
    };
    static Cache& cache = *new Cache; // never destroyed, because worker threads end after the first statics
    std::vector<std::string> contents;
    // The cache is compared by contents, not by paths, so a file replaced in place is noticed. A
    // file that cannot be read counts as empty here.
    for (const std::string& file : authorityFiles) contents.push_back(Files::ReadWhole(file).value_or(""));
    const std::lock_guard lock(cache.Mutex);
    if (!cache.Shared || cache.Contents != contents) {
        // If this throws, the cache keeps its old state and the next call tries again.
        cache.Shared = MakeContext(authorityFiles);
        cache.Contents = std::move(contents);
    }
    return cache.Shared;
}

} // namespace

TlsStream::TlsStream(ByteStream& transport, const std::string& host,
                     const std::vector<std::string>& authorityFiles)
    : m_transport(transport) {
    ERR_clear_error();
    m_ssl.reset(SSL_new(ShareContext(authorityFiles).get())); // keeps the context alive
    X509_VERIFY_PARAM* const verification = SSL_get0_param(m_ssl.get());
    // Succeeds only for a literal IP address, which must then be among the certificate's
    // addresses. Anything else is checked as a name and also sent as SNI, which does not allow
    // addresses.
    const bool isAddress = X509_VERIFY_PARAM_set1_ip_asc(verification, host.c_str()) == 1;
    if (!isAddress) {
        // Rejects patterns such as "w*.example.com", while "*.example.com" still works.
        X509_VERIFY_PARAM_set_hostflags(verification, X509_CHECK_FLAG_NO_PARTIAL_WILDCARDS);
        // An empty name would turn the check off.
        if (host.empty() || X509_VERIFY_PARAM_set1_host(verification, host.c_str(), host.size()) != 1 ||
            SSL_set_tlsext_host_name(m_ssl.get(), host.c_str()) != 1)
            throw NetworkError("\"" + host + "\" is no host name");
    }
    BIO* const connection = BIO_new(TransportMethods());
    BIO_set_data(connection, this);
    BIO_set_init(connection, 1);
    SSL_set_bio(m_ssl.get(), connection, connection); // takes ownership
    if (SSL_connect(m_ssl.get()) != 1) {
        // A refused certificate gets its own, more exact message. If none has arrived, the verdict
        // stays X509_V_OK, so a transport failure goes on to Fail().
        const long verdict = SSL_get_verify_result(m_ssl.get());
        if (verdict != X509_V_OK)
            throw NetworkError("The certificate of " + host +
                               " is refused: " + X509_verify_cert_error_string(verdict));
        Fail("open");
    }
}

std::size_t TlsStream::Read(std::span<char> buffer) {
    ERR_clear_error();
    const int count = SSL_read(m_ssl.get(), buffer.data(), static_cast<int>(buffer.size()));
    if (count > 0) return static_cast<std::size_t>(count);
    // The peer has ended the session with a close alert. A transport that merely ends gives
    // another error and throws, so truncated data does not look complete.
    if (SSL_get_error(m_ssl.get(), count) == SSL_ERROR_ZERO_RETURN) return 0;
    Fail("read from");
}

void TlsStream::Write(std::string_view bytes) {
    // SSL_write() has undefined behaviour for zero bytes.
    if (bytes.empty()) return;
    ERR_clear_error();
    const int count = SSL_write(m_ssl.get(), bytes.data(), static_cast<int>(bytes.size()));
    if (count <= 0) Fail("write to"); // otherwise everything is written
}

void TlsStream::Fail(const std::string& action) {
    if (m_transportError) std::rethrow_exception(m_transportError);
    throw NetworkError("Cannot " + action + " the TLS connection: " + LastError());
}

const BIO_METHOD* TlsStream::TransportMethods() {
    static BIO_METHOD* const methods = [] {
        BIO_METHOD* const created = BIO_meth_new(BIO_get_new_index() | BIO_TYPE_SOURCE_SINK, "ByteStream");
        BIO_meth_set_write(created, &WriteTransport);
        BIO_meth_set_read(created, &ReadTransport);
        // Flushing must report success, or the handshake fails; other commands are answered with
        // 0, as unsupported.
        BIO_meth_set_ctrl(created,
                          [](BIO*, int command, long, void*) { return command == BIO_CTRL_FLUSH ? 1L : 0L; });
        return created;
    }();
    return methods;
}

int TlsStream::WriteTransport(BIO* transport, const char* bytes, int size) {
    auto* const self = static_cast<TlsStream*>(BIO_get_data(transport));
    try {
        self->m_transport.Write({bytes, static_cast<std::size_t>(size)});
        return size;
    } catch (...) {
        self->m_transportError = std::current_exception();
        return -1;
    }
}

int TlsStream::ReadTransport(BIO* transport, char* buffer, int size) {
    auto* const self = static_cast<TlsStream*>(BIO_get_data(transport));
    try {
        return static_cast<int>(self->m_transport.Read({buffer, static_cast<std::size_t>(size)}));
    } catch (...) {
        self->m_transportError = std::current_exception();
        return -1;
    }
}

} // namespace platform
