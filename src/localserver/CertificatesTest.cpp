/*
 * Checks that a clock set to 1971 or to about 2169 falls within the validity period of both
 * certificates, which it reads back from their PEM texts.
 */
#include "localserver/Certificates.h"

#include <gtest/gtest.h>
#include <openssl/pem.h>
#include <openssl/x509.h>

namespace localserver {
namespace {

TEST(Certificates, AreValidOnDevicesWithAWrongClock) {
    const Certificates certificates = MakeCertificates();
    for (const std::string& pem : {certificates.Authority, certificates.Server}) {
        const std::unique_ptr<BIO, decltype(&BIO_free)> bio(
            BIO_new_mem_buf(pem.data(), static_cast<int>(pem.size())), BIO_free);
        const std::unique_ptr<X509, decltype(&X509_free)> certificate(
            PEM_read_bio_X509(bio.get(), nullptr, nullptr, nullptr), X509_free);
        constexpr time_t year = 365 * 24 * 60 * 60;
        for (time_t now : {year, 200 * year}) {  // since 1970
            // X509_cmp_time returns 0 on errors, so the strict comparisons also fail for a time
            // that can't be read.
            EXPECT_LT(X509_cmp_time(X509_get0_notBefore(certificate.get()), &now), 0);
            EXPECT_GT(X509_cmp_time(X509_get0_notAfter(certificate.get()), &now), 0);
        }
    }
}

}  // namespace
}  // namespace localserver
