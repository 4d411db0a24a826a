/*
 * Runs the file keychain against real files in temporary folders. The tests cover what survives a
 * new keychain object, how damaged contents and a full disk are reported, and what several
 * keychains on one file see. Tasks are awaited with `Get`, so steps run in order except where
 * overlap is the point.
 */
#include "platform/core/FileKeychain.h"

#include <gtest/gtest.h>

#include <deque>

#include "base/Exception.h"
#include "base/Files.h"
#include "base/TestFolder.h"

namespace platform {
namespace {

namespace fs = std::filesystem;

TEST(FileKeychain, KeepsSecretsForTheUserAlone) {
    const base::TestFolder folder;
    // The folder "new" doesn't exist yet, so the first write has to create it.
    const fs::path file = folder / "new/keys.json";
    // These bytes aren't valid text, so they survive only if they are encoded. The explicit length
    // is needed because the string starts with a zero byte.
    const std::string secret("\0\xff\n", 3);
    {
        FileKeychain keychain(file);
        EXPECT_EQ(keychain.Read("k", KeychainScope::Device).Get(), std::nullopt);
        keychain.Write("k", secret, KeychainScope::Device).Get();
        keychain.Write("k", "", KeychainScope::Account).Get();
        keychain.Write("gone", secret, KeychainScope::Account).Get();
        keychain.Delete("gone", KeychainScope::Account).Get();
    }
    EXPECT_EQ(fs::status(file).permissions(), fs::perms::owner_read | fs::perms::owner_write);
    // A second object on the same file shows that the entries come from disk.
    FileKeychain keychain(file);
    EXPECT_EQ(keychain.Read("k", KeychainScope::Device).Get(), secret);
    // A stored empty value differs from a missing entry, and the same key in the other scope keeps
    // its own value.
    EXPECT_EQ(keychain.Read("k", KeychainScope::Account).Get(), "");
    EXPECT_EQ(keychain.Read("gone", KeychainScope::Account).Get(), std::nullopt);

    // These are cut-off JSON, an array, a value that isn't text, and text that isn't Base64.
    for (const std::string damaged : {"{", "[]", R"({"Device/k": 1})", R"({"Device/k": "?"})"}) {
        base::WriteFile(file, damaged);
        EXPECT_THROW(keychain.Read("k", KeychainScope::Device).Get(), KeychainException);
    }
    base::WriteFile(file, "{");
    // A failed write must leave the damaged file as it was, since someone may still recover its
    // secrets.
    EXPECT_THROW(keychain.Write("k", secret, KeychainScope::Device).Get(), KeychainException);
    EXPECT_EQ(base::ReadFile(file), "{");
}

TEST(FileKeychain, SetAsideRenamesOnlyADamagedFile) {
    const base::TestFolder folder;
    FileKeychain keychain(folder / "keys.json");
    base::WriteFile(folder / "keys.json", "{");
    // The copy outlives the handler, so that `SetAside` can be called twice, before and after a
    // new file exists.
    std::optional<DamagedKeychainException> damage;
    try {
        keychain.Read("k", KeychainScope::Account).Get();
    } catch (const DamagedKeychainException& error) {
        damage = error;
    }
    ASSERT_TRUE(damage);
    damage->SetAside().Get();
    EXPECT_EQ(keychain.Add("k", "new", KeychainScope::Account).Get(), "new");
    damage->SetAside().Get();  // another process may have found the same damage and call this later
    // The second call found text other than "{" and left the new file alone.
    EXPECT_EQ(keychain.Read("k", KeychainScope::Account).Get(), "new");
}

TEST(FileKeychain, ReportsAFullDisk) {
    const base::TestFolder folder;
    FileKeychain keychain(folder / "keys.json");
    const base::FullDisk disk(10);
    EXPECT_THROW(keychain.Add("k", "a long secret", KeychainScope::Account).Get(),
                 FullKeychainException);
}

TEST(FileKeychain, ConcurrentProcessesGetTheSameKey) {
    const base::TestFolder folder;
    // A deque doesn't move its elements as it grows, so tasks can keep using their keychain.
    std::deque<FileKeychain> programs;
    std::vector<base::Task<std::string>> added;
    for (const char* key : {"a", "b", "c", "d", "e", "f", "g", "h"}) {
        auto& program = programs.emplace_back(folder / "keys.json");
        // All tasks are collected before the first is awaited, so that they can overlap.
        added.push_back(program.Add("k", key, KeychainScope::Account));
    }
    // Which key wins is open; what matters is that everyone gets the same one.
    for (const auto& each : added) EXPECT_EQ(each.Get(), added.front().Get());
}

}  // namespace
}  // namespace platform
