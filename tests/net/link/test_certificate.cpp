/*
 * Makes a P-256 key and a certificate signed with it through OpenSSL, and hands both over as a
 * Certificate: DER bytes and the key as PEM text.
 */
#include "net/link/test_certificate.h"

#include <openssl/evp.h>
#include <openssl/pem.h>
#include <openssl/x509.h>

namespace Vornholt::Net::Test {

std::shared_ptr<const Certificate> NewCertificate() {
    EVP_PKEY* key = EVP_EC_gen("P-256");
    X509* certificate = X509_new();
    X509_gmtime_adj(X509_getm_notBefore(certificate), 0);
    // Valid for one hour from now, ample for a test run.
    X509_gmtime_adj(X509_getm_notAfter(certificate), 3600);
    X509_set_pubkey(certificate, key);
    // Comes last, as the signature covers the dates and the key set above.
    X509_sign(certificate, key, EVP_sha256());

    std::vector<uint8_t> raw(i2d_X509(certificate, nullptr));
    // The first call only measured; this one writes and moves the pointer it is given, hence a
    // copy.
    uint8_t* end = raw.data();
    i2d_X509(certificate, &end);
    BIO* text = BIO_new(BIO_s_mem());
    PEM_write_bio_PrivateKey(text, key, nullptr, nullptr, 0, nullptr, nullptr);
    char* data = nullptr;
    const long size = BIO_get_mem_data(text, &data);
    // The text is copied here, since `data` points into memory that BIO_free releases.
    const auto result = std::make_shared<Certificate>(raw, std::string(data, size));

    BIO_free(text);
    X509_free(certificate);
    EVP_PKEY_free(key);
    return result;
}

std::shared_ptr<const Certificate> ServerCertificate() {
    static const auto certificate = NewCertificate();
    return certificate;
}

}  // namespace Vornholt::Net::Test
