#include "net/transport/certificate.h"

#include <openssl/err.h>
#include <openssl/pem.h>
#include <openssl/ssl.h>

#include <stdexcept>

#include "engine/core/files.h"

namespace Vornholt::Net {

namespace {

template <class T, void (*Free)(T*)>
struct Deleter {
    void operator()(T* object) const { Free(object); }
};
using CertificatePointer = std::unique_ptr<X509, Deleter<X509, X509_free>>;
using KeyPointer = std::unique_ptr<EVP_PKEY, Deleter<EVP_PKEY, EVP_PKEY_free>>;
struct BioDeleter {
    void operator()(BIO* bio) const { BIO_free(bio); }
};
using BioPointer = std::unique_ptr<BIO, BioDeleter>;

[[noreturn]] void Fail(const std::string& what) {
    char reason[256] = "";
    if (const auto error = ERR_get_error()) ERR_error_string_n(error, reason, sizeof reason);
    ERR_clear_error();
    throw std::runtime_error(what + " " + reason);
}

BioPointer Read(std::span<const uint8_t> bytes) {
    return BioPointer(BIO_new_mem_buf(bytes.data(), static_cast<int>(bytes.size())));
}

CertificatePointer Parse(std::span<const uint8_t> bytes) {
    const bool isPem = !bytes.empty() && bytes[0] == '-';
    CertificatePointer certificate(isPem ? PEM_read_bio_X509(Read(bytes).get(), nullptr, nullptr, nullptr)
                                         : d2i_X509_bio(Read(bytes).get(), nullptr));
    if (!certificate) Fail("not a certificate:");
    return certificate;
}

std::vector<uint8_t> RawBytes(X509* certificate) {
    std::vector<uint8_t> raw(i2d_X509(certificate, nullptr));
    uint8_t* end = raw.data();
    i2d_X509(certificate, &end);
    return raw;
}

/// The pin alone decides: no chain, no host name, no dates.
int IsPinned(X509_STORE_CTX* presented, void* pinned) {
    X509* certificate = X509_STORE_CTX_get0_cert(presented);
    return certificate && RawBytes(certificate) == static_cast<const Certificate*>(pinned)->Raw();
}

}  // namespace

Certificate::Certificate(std::span<const uint8_t> certificate, const std::string& privateKey)
    : context_(SSL_CTX_new(TLS_method()), SSL_CTX_free) {
    const CertificatePointer parsed = Parse(certificate);
    raw_ = RawBytes(parsed.get());
    SSL_CTX_set_cert_verify_callback(context_.get(), IsPinned, this);
    if (privateKey.empty()) return;
    const std::span key(reinterpret_cast<const uint8_t*>(privateKey.data()), privateKey.size());
    const KeyPointer parsedKey(PEM_read_bio_PrivateKey(Read(key).get(), nullptr, nullptr, nullptr));
    if (!parsedKey || SSL_CTX_use_certificate(context_.get(), parsed.get()) != 1 ||
        SSL_CTX_use_PrivateKey(context_.get(), parsedKey.get()) != 1) {
        Fail("not the certificate's private key:");
    }
}

std::shared_ptr<const Certificate> Certificate::Load(const std::string& certificateFile, const std::string& keyFile) {
    const std::string key = keyFile.empty() ? "" : Engine::ReadFile(keyFile);
    const std::string certificate = Engine::ReadFile(certificateFile);
    return std::make_shared<Certificate>(std::vector<uint8_t>(certificate.begin(), certificate.end()), key);
}

ssl_st* Certificate::NewSession(TlsSide side) const {
    SSL* session = SSL_new(context_.get());
    if (!session) Fail("cannot start TLS:");
    SSL_set_verify(session, side == TlsSide::Server ? SSL_VERIFY_NONE : SSL_VERIFY_PEER, nullptr);
    return session;
}

}  // namespace Vornholt::Net
