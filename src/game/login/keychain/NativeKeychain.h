#pragma once

#include <atomic>
#include <optional>
#include <string>

#include "platform/core/Keychain.h"

namespace game {

/// Keeps secrets among the general settings, whatever their scope: for phones that have no better
/// place, and for what earlier builds have left there.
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

/// A phone's keychain: the device's secrets lie in its key store, the account's in its block store.
/// Once one of them refuses something, the settings take their place until the program ends. What
/// lies there moves over as soon as it is read and the stores take it.
class NativeKeychain : public platform::IKeychain {
public:
    /// `prefix` begins every name. With `clearOnReinstall`, secrets of the device that a former
    /// installation has left are deleted.
    NativeKeychain(std::string prefix, bool clearOnReinstall);

    base::Task<std::optional<std::string>> Read(std::string key,
                                                platform::KeychainScope scope) override;
    base::Task<> Write(std::string key, std::string bytes, platform::KeychainScope scope) override;
    base::Task<> Delete(std::string key, platform::KeychainScope scope) override;

    /// Empties the key store and, unless the scope is the device, the block store. Doesn't touch
    /// the settings.
    bool DeleteAll(std::optional<platform::KeychainScope> scope = {});

    bool IsUsingNativeStore() const { return _native; }
    /// Whether the key store gives back what it is given. Only for the log.
    bool SelfTest();

private:
    struct ReadResult {
        bool Ok = false;
        std::optional<std::string> Value;
    };

    const char* Backend() const { return _native ? "AndroidKeyStore" : "PrefStore"; }
    base::Task<std::optional<std::string>> MigrateFromPrefStore(std::string key,
                                                                platform::KeychainScope scope);
    void DisableNativeStore(const std::string& operation, const std::string& key);

    base::Task<ReadResult> NativeReadAsync(std::string key, platform::KeychainScope scope);
    base::Task<bool> NativeWriteAsync(std::string key, std::string bytes,
                                      platform::KeychainScope scope);
    base::Task<bool> NativeDeleteAsync(std::string key, platform::KeychainScope scope);
    ReadResult NativeRead(const std::string& key);

    const std::string _prefix;
    NorvuPrefStoreKeychain _prefStore;
    std::atomic<bool> _native;
};

}  // namespace game
