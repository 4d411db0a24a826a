/*
 * Compares the digests and AES decryption with known results, and checks that damaged encrypted or
 * compressed data is reported as `FormatError`.
 */
#include "base/Crypto.h"

#include <gtest/gtest.h>

#include "base/Encoding.h"
#include "base/Exception.h"
#include "base/Gzip.h"

TEST(Crypto, MatchesPublishedTestVectors) {
    EXPECT_EQ(base::ToHex(base::Sha256("abc")),
              "ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad");
    EXPECT_EQ(base::ToHex(base::HmacSha256("what do ya want for nothing?", "Jefe")),
              "5bdcc146bf60754e6a042426089575c75a003f089d2739839dec58b964ec3843");
    // The first block of the CBC-AES128 example in NIST SP 800-38A, padded.
    const std::string key = base::FromHex("2b7e151628aed2a6abf7158809cf4f3c");
    const std::string start = base::FromHex("000102030405060708090a0b0c0d0e0f");
    const std::string block = base::FromHex("7649abac8119b246cee98e9b12e9197d");
    // The padding block is missing.
    EXPECT_THROW(base::DecryptAes(start + block, key), base::FormatError);
    const std::string padding = base::FromHex("8964e0b149c10b7b682e6e39aaeb731c");
    // The text fills exactly one block, so its padding takes up a whole second block, which
    // decryption removes again.
    EXPECT_EQ(base::ToHex(base::DecryptAes(start + block + padding, key)),
              "6bc1bee22e409f96e93d7e117393172a");
    EXPECT_NE(base::RandomBytes(16), base::RandomBytes(16));
}

TEST(Gzip, RejectsTruncatedAndOversizedData) {
    const std::string text(100'000, 'x');
    const std::string packed = base::Gzip(text);
    EXPECT_LT(packed.size(), 1000u);
    EXPECT_EQ(base::Gunzip(packed), text);
    EXPECT_EQ(base::Gunzip(base::Gzip("")), "");
    // The limit is one byte less than the unpacked text.
    EXPECT_THROW(base::Gunzip(packed, 99'999), base::FormatError);
    // Gzip data ends with a checksum and the length. Without the last byte the text itself is
    // still complete, but the end can't be verified.
    EXPECT_THROW(base::Gunzip(packed.substr(0, packed.size() - 1)), base::FormatError);
    EXPECT_THROW(base::Gunzip("plain"), base::FormatError);
    // Even packed empty text has a header and a trailer, so no bytes at all are invalid.
    EXPECT_THROW(base::Gunzip(""), base::FormatError);
}
