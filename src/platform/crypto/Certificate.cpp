#include "platform/crypto/Certificate.h"

#include "platform/Errors.h"

#include <memory>

#include <openssl/pem.h>
#include <openssl/rand.h>
#include <openssl/x509v3.h>

namespace platform {
namespace {

template <class T, void (*release)(T*)>
struct Releaser {
    void operator()(T* object) const { release(object); }
};
using KeyPointer = std::unique_ptr<EVP_PKEY, Releaser<EVP_PKEY, EVP_PKEY_free>>;
using CertificatePointer = std::unique_ptr<X509, Releaser<X509, X509_free>>;
using Buffer = std::unique_ptr<BIO, Releaser<BIO, BIO_free_all>>;

template <class Write>
std::string ToPem(Write write) {
    const Buffer buffer(BIO_new(BIO_s_mem()));
    write(buffer.get());
    char* text = nullptr;
    const long size = BIO_get_mem_data(buffer.get(), &text);
    return {text, static_cast<std::size_t>(size)};
}

void AddExtension(X509* certificate, X509* issuer, int kind, const std::string& value) {
    X509V3_CTX context;
    X509V3_set_ctx(&context, issuer, certificate, nullptr, nullptr, 0);
    X509_EXTENSION* const extension = X509V3_EXT_conf_nid(nullptr, &context, kind, value.c_str());
    if (!extension) throw InvalidArgumentError("A certificate cannot be issued for \"" + value + "\"");
    X509_add_ext(certificate, extension, -1);
    X509_EXTENSION_free(extension);
}

} // namespace

Certificate Certificate::Make(const Options& options, const Certificate* issuer) {
    const KeyPointer key(EVP_EC_gen("P-256"));
    const CertificatePointer certificate(X509_new());
    KeyPointer issuerKey;
    CertificatePointer issuerCertificate;
    if (issuer) {
        const Buffer text(BIO_new_mem_buf(issuer->Text.data(), static_cast<int>(issuer->Text.size())));
        issuerCertificate.reset(PEM_read_bio_X509(text.get(), nullptr, nullptr, nullptr));
        const Buffer keyText(BIO_new_mem_buf(issuer->Key.data(), static_cast<int>(issuer->Key.size())));
        issuerKey.reset(PEM_read_bio_PrivateKey(keyText.get(), nullptr, nullptr, nullptr));
        if (!issuerKey || !issuerCertificate)
            throw InvalidArgumentError("The issuer is no valid certificate");
    }

    X509_set_version(certificate.get(), X509_VERSION_3);
    std::int64_t serialNumber = 0;
    RAND_bytes(reinterpret_cast<unsigned char*>(&serialNumber), sizeof(serialNumber));
    ASN1_INTEGER_set_int64(X509_get_serialNumber(certificate.get()), serialNumber & INT64_MAX);
    ASN1_TIME_set(X509_getm_notBefore(certificate.get()), /*1970*/ 0);
    ASN1_TIME* const end = X509_getm_notAfter(certificate.get());
    if (options.End)
        X509_gmtime_adj(end, options.End->count());
    else
        ASN1_TIME_set_string(end, "99991231235959Z"); // X.509 reserves this time for "never"
    X509_set_pubkey(certificate.get(), key.get());
    X509_NAME* const subject = X509_get_subject_name(certificate.get());
    const std::string name = options.Host.empty() ? "Local authority" : options.Host;
    X509_NAME_add_entry_by_txt(subject, "CN", MBSTRING_UTF8,
                               reinterpret_cast<const unsigned char*>(name.c_str()), -1, -1, 0);
    X509* const signer = issuerCertificate ? issuerCertificate.get() : certificate.get();
    X509_set_issuer_name(certificate.get(), X509_get_subject_name(signer));

    AddExtension(certificate.get(), signer, NID_basic_constraints,
                 options.Host.empty() ? "critical,CA:TRUE" : "CA:FALSE");
    if (!options.Host.empty()) {
        const bool isAddress = options.Host.find(':') != std::string::npos ||
                               options.Host.find_first_not_of("0123456789.") == std::string::npos;
        AddExtension(certificate.get(), signer, NID_subject_alt_name,
                     (isAddress ? "IP:" : "DNS:") + options.Host);
    }
    if (X509_sign(certificate.get(), issuerKey ? issuerKey.get() : key.get(), EVP_sha256()) == 0)
        throw InvalidOperationError("OpenSSL cannot sign the certificate");

    return {ToPem([&](BIO* buffer) { PEM_write_bio_X509(buffer, certificate.get()); }),
            ToPem([&](BIO* buffer) {
                PEM_write_bio_PrivateKey(buffer, key.get(), nullptr, nullptr, 0, nullptr, nullptr);
            })};
}

} // namespace platform
