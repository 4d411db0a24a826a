/*
 * Makes key pairs with OpenSSL, wraps them in X.509 certificates and returns these as PEM texts.
 * The authority's key comes first, read from its file or newly made; it then signs both its own
 * certificate and the server's. Names, keys and extensions have to be in place before a
 * certificate is signed, because the signature covers them.
 */
#include "localserver/Certificates.h"

#include <openssl/evp.h>
#include <openssl/pem.h>
#include <openssl/rand.h>
#include <openssl/x509v3.h>

#include "base/Exception.h"
#include "base/Files.h"

namespace localserver {

namespace {

// Makes a deleter type out of an OpenSSL free function, so that unique_ptr releases the object
// also when Check throws.
template <class T, void (*free)(T*)>
struct Free {
    void operator()(T* p) const { free(p); }
};
using Key = std::unique_ptr<EVP_PKEY, Free<EVP_PKEY, EVP_PKEY_free>>;
using Certificate = std::unique_ptr<X509, Free<X509, X509_free>>;

void Check(bool ok) {
    if (!ok) throw base::Exception("failed to create the local server's certificate");
}

// Builds the extension from OpenSSL's configuration syntax. The context supplies both
// certificates, because "hash" is computed from the subject's key and "keyid" is taken from the
// issuer. X509_add_ext stores a copy, so the extension made here is freed.
void AddExtension(X509* certificate, X509* issuer, int id, const char* value) {
    X509V3_CTX context;
    X509V3_set_ctx(&context, issuer, certificate, nullptr, nullptr, 0);
    X509_EXTENSION* extension = X509V3_EXT_conf_nid(nullptr, &context, id, value);
    Check(extension && X509_add_ext(certificate, extension, -1));
    X509_EXTENSION_free(extension);
}

Certificate NewCertificate(const char* name, EVP_PKEY* key) {
    Certificate certificate(X509_new());
    // Versions count from zero, so 2 means X.509 v3, the version that allows extensions.
    Check(certificate && X509_set_version(certificate.get(), 2));

    uint64_t serial = 0;
    Check(RAND_bytes(reinterpret_cast<unsigned char*>(&serial), sizeof serial) == 1);
    // The shift clears the top bit, so the DER number is positive without an extra zero byte and
    // fits into 8 bytes.
    ASN1_INTEGER_set_uint64(X509_get_serialNumber(certificate.get()), serial >> 1);

    // Always valid, because the clocks of devices can be wrong, or be corrected while the server
    // runs.
    Check(ASN1_TIME_set_string_X509(X509_getm_notBefore(certificate.get()), "19700101000000Z") &&
          ASN1_TIME_set_string_X509(X509_getm_notAfter(certificate.get()), "99991231235959Z"));
    X509_NAME_add_entry_by_txt(X509_get_subject_name(certificate.get()), "CN", MBSTRING_UTF8,
                               reinterpret_cast<const unsigned char*>(name), -1, -1, 0);
    Check(X509_set_pubkey(certificate.get(), key));
    return certificate;
}

template <class Write>
std::string Pem(Write&& write) {
    const std::unique_ptr<BIO, Free<BIO, BIO_free_all>> bio(BIO_new(BIO_s_mem()));
    Check(bio && write(bio.get()) == 1);
    char* data = nullptr;
    // The data still belongs to the BIO, so the text is copied before the BIO is freed on return.
    const long size = BIO_get_mem_data(bio.get(), &data);
    return {data, static_cast<size_t>(size)};
}

std::string PemOfKey(EVP_PKEY* key) {
    return Pem([key](BIO* bio) {
        return PEM_write_bio_PrivateKey(bio, key, nullptr, nullptr, 0, nullptr, nullptr);
    });
}

/// Returns the key in the file or, if there is none, a new one that is stored there.
Key KeyIn(const std::filesystem::path& file) {
    const auto kept = file.empty() ? std::nullopt : base::ReadFileIfThere(file);
    if (kept) {
        const std::unique_ptr<BIO, Free<BIO, BIO_free_all>> bio(
            BIO_new_mem_buf(kept->data(), static_cast<int>(kept->size())));
        // A text that isn't a readable key falls through to a new key, which then overwrites the
        // file.
        if (Key key(PEM_read_bio_PrivateKey(bio.get(), nullptr, nullptr, nullptr)); key) return key;
    }
    Key key(EVP_EC_gen("P-256"));
    Check(key != nullptr);
    if (!file.empty()) base::WriteFile(file, PemOfKey(key.get()), 0600);
    return key;
}

}  // namespace

Certificates MakeCertificates(const std::string& address,
                              const std::filesystem::path& authorityKey) {
    const Key signer = KeyIn(authorityKey);
    const Key serverKey(EVP_EC_gen("P-256"));
    Check(serverKey != nullptr);

    const Certificate authority = NewCertificate("Local authority", signer.get());
    X509_set_issuer_name(authority.get(), X509_get_subject_name(authority.get()));
    AddExtension(authority.get(), authority.get(), NID_basic_constraints, "critical,CA:TRUE");
    AddExtension(authority.get(), authority.get(), NID_key_usage, "critical,keyCertSign,cRLSign");
    // Must come before the server's "keyid", which copies this identifier.
    AddExtension(authority.get(), authority.get(), NID_subject_key_identifier, "hash");
    Check(X509_sign(authority.get(), signer.get(), EVP_sha256()) > 0);

    const Certificate server = NewCertificate("Local platform server", serverKey.get());
    // Clients look for the signer by this name, so it has to equal the authority's subject.
    X509_set_issuer_name(server.get(), X509_get_subject_name(authority.get()));
    AddExtension(server.get(), authority.get(), NID_basic_constraints, "critical,CA:FALSE");
    AddExtension(server.get(), authority.get(), NID_ext_key_usage, "serverAuth");
    AddExtension(server.get(), authority.get(), NID_authority_key_identifier, "keyid");
    // The address must be an IP literal; OpenSSL rejects a host name after "IP:", and Check then
    // throws.
    AddExtension(server.get(), authority.get(), NID_subject_alt_name,
                 ("IP:127.0.0.1,DNS:localhost,IP:" + address).c_str());
    Check(X509_sign(server.get(), signer.get(), EVP_sha256()) > 0);

    return {Pem([&](BIO* bio) { return PEM_write_bio_X509(bio, authority.get()); }),
            Pem([&](BIO* bio) { return PEM_write_bio_X509(bio, server.get()); }),
            PemOfKey(serverKey.get())};
}

}  // namespace localserver
