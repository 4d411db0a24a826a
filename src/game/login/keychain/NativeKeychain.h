#pragma once

#include <optional>
#include <string>

#include "platform/core/Keychain.h"

namespace game {

/// Stores secrets in the preferences, regardless of their scope. Used on phones without a secure
/// store, and to read secrets that earlier builds have stored there.
class NorvuPrefStoreKeychain : public platform::IKeychain {
public:
    explicit NorvuPrefStoreKeychain(std::string prefix) : _prefix(std::move(prefix)) {}

    base::Task<std::optional<std::string>> Read(std::string key,
                                                platform::KeychainScope scope) override;
    base::Task<> Write(std::string key, std::string bytes, platform::KeychainScope scope) override;
    base::Task<> Delete(std::string key, platform::KeychainScope scope) override;

private:
    const std::string _prefix;
};

/// Stores secrets of the device in the phone's key store, and those of the account in its block
/// store. If a store rejects a value, it is kept in the preferences and moved to the store the next
/// time it is read. If a store can't be read, the operation fails rather than returning nothing,
/// because the store may hold the only key to the player's account.
class NativeKeychain : public platform::IKeychain {
public:
    /// `prefix` is part of every entry's name. With `clearOnReinstall`, device secrets left over
    /// from an earlier installation are deleted.
    NativeKeychain(std::string prefix, bool clearOnReinstall);

    base::Task<std::optional<std::string>> Read(std::string key,
                                                platform::KeychainScope scope) override;
    base::Task<> Write(std::string key, std::string bytes, platform::KeychainScope scope) override;
    base::Task<> Delete(std::string key, platform::KeychainScope scope) override;

    /// Clears the key store and, unless `scope` is `Device`, the block store. The preferences
    /// aren't changed.
    bool DeleteAll(std::optional<platform::KeychainScope> scope = {});

    bool IsUsingNativeStore() const { return _native; }
    /// Checks that the key store returns what was written to it. Only the log shows the result.
    bool SelfTest();

private:
    const char* Backend() const { return _native ? "AndroidKeyStore" : "PrefStore"; }
    /// Returns true if the phone has a secure store for this scope.
    bool HasStore(platform::KeychainScope scope) const;
    /// Moves a value from the preferences to the phone's store, if that accepts it.
    base::Task<> MigrateFromPrefStore(std::string key, std::string bytes,
                                      platform::KeychainScope scope);

    base::Task<std::optional<std::string>> NativeReadAsync(std::string key,
                                                           platform::KeychainScope scope);
    base::Task<bool> NativeWriteAsync(std::string key, std::string bytes,
                                      platform::KeychainScope scope);
    base::Task<bool> NativeDeleteAsync(std::string key, platform::KeychainScope scope);
    std::optional<std::string> NativeRead(const std::string& key);

    const std::string _prefix;
    NorvuPrefStoreKeychain _prefStore;
    const bool _native;
    /// True if secrets of an earlier installation couldn't be deleted. The preferences then replace
    /// the key store until the program ends.
    bool _isKeyStoreStale = false;
};

}  // namespace game
