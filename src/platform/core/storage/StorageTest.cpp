#include <fcntl.h>
#include <gtest/gtest.h>
#include <sys/stat.h>

#include <filesystem>

#include "base/Clock.h"
#include "base/Crypto.h"
#include "base/Encoding.h"
#include "base/Exception.h"
#include "base/Files.h"
#include "base/TestFolder.h"
#include "localserver/Server.h"
#include "platform/core/Logger.h"
#include "platform/core/storage/CryptoUtils.h"
#include "platform/core/storage/Downloader.h"
#include "platform/core/storage/FileCache.h"

namespace fs = std::filesystem;

namespace platform {
namespace {

class FileCacheTest : public testing::Test {
protected:
    /// Writes an entry that was last read `accessed` seconds after 1970.
    void Write(const std::string& name, int kilobytes, int accessed) {
        base::WriteFile(_folder / "c" / name, std::string(kilobytes * 1024, 'x'));
        const timespec times[] = {{accessed, 0}, {0, UTIME_OMIT}};
        ASSERT_EQ(utimensat(AT_FDCWD, (_folder / "c" / name).c_str(), times, 0), 0);
    }

    std::string Names() const {
        std::string names;
        for (const char* name : {"a", "b", "c", "d"}) {
            if (fs::exists(_folder / "c" / name)) names += name;
        }
        return names;
    }

    const base::TestFolder _folder;
};

TEST_F(FileCacheTest, KeepsEntriesPlainOrEncrypted) {
    const std::string secret = "a secret value";
    for (const std::string& key : {std::string(), std::string(16, 'k'), std::string(32, 'k')}) {
        const auto cache = FileCacheFactory(_folder.Path()).CreateCache("c", key);
        EXPECT_EQ(cache->Get("folder/a").Get(), std::nullopt);
        cache->Set("folder/a", secret).Get();
        cache->Set("empty", "").Get();
        EXPECT_EQ(cache->Get("folder/a").Get(), secret);
        EXPECT_EQ(cache->Get("empty").Get(), "");
        EXPECT_EQ(fs::file_size(_folder / "c" / "empty"), key.empty() ? 0u : 32u);
        const std::string stored = base::ReadFile(_folder / "c" / "folder" / "a");
        EXPECT_EQ(stored == secret, key.empty());
        cache->Set("folder/a", secret).Get();
        EXPECT_EQ(stored == base::ReadFile(_folder / "c" / "folder" / "a"), key.empty());
        cache->Delete("folder/a").Get();
        EXPECT_EQ(cache->Get("folder/a").Get(), std::nullopt);
    }
}

TEST_F(FileCacheTest, RejectsDamagedEntriesAndWrongKeys) {
    const auto cache = FileCacheFactory(_folder.Path()).CreateCache("c", std::string(16, 'k'));
    for (const size_t size : {0, 15, 16, 17, 31}) {
        base::WriteFile(_folder / "c" / "a", std::string(size, 'x'));
        EXPECT_THROW(cache->Get("a").Get(), base::FormatError) << size;
    }
    const auto badKey = FileCacheFactory(_folder.Path()).CreateCache("c", "short");
    EXPECT_THROW(badKey->Set("b", "x").Get(), base::ArgumentError);
    EXPECT_EQ(badKey->Get("b").Get(), std::nullopt);
}

TEST_F(FileCacheTest, RejectsKeysOutsideOfTheCache) {
    const auto cache = FileCacheFactory(_folder.Path()).CreateCache("c", "");
    for (const std::string key : {"", "/tmp/x", "../x", "a/../../x"}) {
        EXPECT_THROW(cache->Set(key, "x").Get(), base::ArgumentError) << key;
        EXPECT_THROW(cache->Get(key).Get(), base::ArgumentError) << key;
        EXPECT_THROW(cache->Delete(key).Get(), base::ArgumentError) << key;
    }
    EXPECT_FALSE(fs::exists(_folder / "x"));
}

TEST_F(FileCacheTest, DropsTheLeastRecentlyUsedEntriesWhenFull) {
    struct Case {
        int Sizes[3];
        const char* Left;
    };
    for (const Case& c : {Case{{200, 200, 500}, "cd"}, Case{{100, 100, 500}, "bcd"},
                          Case{{24, 100, 500}, "abcd"}}) {
        fs::remove_all(_folder / "c");
        Write("a", c.Sizes[0], 1);
        Write("b", c.Sizes[1], 2);
        Write("c", c.Sizes[2], 3);
        const auto cache = std::make_shared<FileCache>(_folder / "c", 1);
        EXPECT_EQ(Names(), "abc");
        cache->Set("d", std::string(400 * 1024, 'x')).Get();
        EXPECT_EQ(Names(), c.Left);
    }
    Write("a", 1000, 1);
    std::make_shared<FileCache>(_folder / "c", 1);
    EXPECT_EQ(Names(), "bcd");
}

TEST_F(FileCacheTest, SupportsConcurrentWrites) {
    const auto cache = std::make_shared<FileCache>(_folder / "c", 1);
    std::vector<base::Task<>> stores;
    for (int i = 0; i < 50; ++i)
        stores.push_back(cache->Set(std::to_string(i), std::string(100'000, 'x')));
    base::WhenAll(std::move(stores)).Get();
    int64_t size = 0;
    for (const base::FileEntry& file : base::ListFiles(_folder / "c")) size += file.Size;
    EXPECT_LE(size, 1 << 20);
    EXPECT_GT(size, 0);
}

/// Fails with the error the given number of times, then succeeds.
class FailingDownloader : public IDownloader {
public:
    FailingDownloader(int failures, std::exception_ptr error)
        : _failures(failures), _error(error) {}

    base::Task<std::string> Download(std::string url) override {
        if (Calls++ < _failures) std::rethrow_exception(_error);
        return base::Task<std::string>::FromResult("body");
    }

    int Calls = 0;

private:
    const int _failures;
    const std::exception_ptr _error;
};

TEST(RetryDownloader, RetriesTemporaryErrors) {
    const auto io = std::make_exception_ptr(base::IoError("cut"));
    struct Case {
        int Failures;
        std::exception_ptr Error;
        int MaxRetries;
        int Calls;
        const char* Message;
    };
    const Case cases[] = {
        {2, io, 5, 3, ""},
        {99, io, 5, 6, "Failed to download u after 6 attempts"},
        {99, io, 0, 1, "Failed to download u after 1 attempts"},
        {99, std::make_exception_ptr(base::CancelledError()), 5, 1,
         "Failed to download u after 1 attempts"},
    };
    for (const Case& c : cases) {
        base::TestClock clock;
        const auto inner = std::make_shared<FailingDownloader>(c.Failures, c.Error);
        const auto download = RetryDownloader(inner, c.MaxRetries).Download("u");
        for (int i = 1; i < c.Calls; ++i) {
            clock.WaitForTimers(1);
            EXPECT_EQ(inner->Calls, i);
            clock.Advance(std::chrono::milliseconds(500));
        }
        try {
            EXPECT_EQ(download.Get(), "body");
            EXPECT_STREQ(c.Message, "");
        } catch (const base::Exception& error) {
            EXPECT_STREQ(error.what(), c.Message);
            EXPECT_EQ(error.Inner(), c.Error);
        }
        EXPECT_EQ(inner->Calls, c.Calls);
    }
}

class LineLogger : public Logger {
public:
    bool IsOn(LogLevel) const override { return true; }
    void Log(LogLevel, std::string_view message) override { Lines.emplace_back(message); }

    std::vector<std::string> Lines;
};

TEST(CryptoUtils, LogsServersWhoseCertificateIsNotTrusted) {
    localserver::Server server;
    const std::pair<std::string, size_t> cases[] = {
        {server.Url(), 1}, {"https://127.0.0.1:1", 1}, {"nonsense", 1}, {"http://127.0.0.1:1", 0}};
    for (const auto& [url, lines] : cases) {
        const auto logger = std::make_shared<LineLogger>();
        EXPECT_EQ(CryptoUtils::GetServerCertificateAsync(url, 5000, logger).Get(), "");
        ASSERT_EQ(logger->Lines.size(), lines) << url;
        if (lines)
            EXPECT_TRUE(
                logger->Lines[0].starts_with("failed to fetch cert from " + url + ", ex: "));
    }
}

TEST(CryptoUtils, WritesKeysAndCertificates) {
    std::string modulus(256, '\x11');
    modulus[0] = '\xC5';
    const std::string key = CryptoUtils::ExportRSAPublicKey({modulus, std::string("\0\1\0\1", 4)});
    EXPECT_EQ(key.size(), 270u);
    EXPECT_EQ(base::ToHex(key.substr(0, 10)), "3082010a0282010100c5");
    EXPECT_EQ(base::ToHex(key.substr(265)), "0203010001");

    const std::pair<int, const char*> lengths[] = {
        {127, "7f"}, {128, "8180"}, {256, "820100"}, {1 << 24, "8401000000"}};
    for (const auto& [length, expected] : lengths) {
        std::string out;
        CryptoUtils::EncodeLength(out, length);
        EXPECT_EQ(base::ToHex(out), expected);
    }
    std::string out;
    EXPECT_THROW(CryptoUtils::EncodeLength(out, -1), base::ArgumentError);
    CryptoUtils::EncodeIntegerBigEndian(out, std::string(3, '\0'));
    EXPECT_EQ(base::ToHex(out), "020100");

    EXPECT_EQ(CryptoUtils::ExportToPEM(std::string(58, '\0')),
              "-----BEGIN CERTIFICATE-----\n" + std::string(76, 'A') +
                  "\r\nAA==\n-----END CERTIFICATE-----\n");
}

}  // namespace
}  // namespace platform
