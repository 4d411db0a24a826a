#pragma once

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
/// What they can't write lies among the settings, and moves over as soon as it is read and they take
/// it. A store that can't be read fails the operation: it may hold the only key to an account.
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
    const char* Backend() const { return _native ? "AndroidKeyStore" : "PrefStore"; }
    /// Whether the phone has a store of its own for such secrets.
    bool HasStore(platform::KeychainScope scope) const;
    /// Moves a value that lies among the settings into the phone's store, if that takes it.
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
    /// What a former installation has left couldn't be deleted: the settings take the place of the
    /// key store until the program ends.
    bool _isKeyStoreStale = false;
};

}  // namespace game
