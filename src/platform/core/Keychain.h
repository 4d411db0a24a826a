#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <mutex>
#include <optional>
#include <string>

#include "base/Exception.h"
#include "base/Task.h"

namespace platform {

/// Whether an entry belongs to the installation or to the signed-in account.
enum class KeychainScope : int32_t { Device, Account };

/// The keychain can't be read or written because of `cause`. It may hold the only key to an
/// account, so callers must not replace its secrets with new ones.
class KeychainException : public base::Exception {
public:
    using Base = base::Exception;
    explicit KeychainException(const std::string& cause) : Exception("keychain: " + cause) {}
};

/// The keychain has no room for a new secret.
class FullKeychainException : public KeychainException {
public:
    using Base = KeychainException;
    using KeychainException::KeychainException;
};

/// The keychain could be read, but its contents are damaged. Trying again won't help.
class DamagedKeychainException : public KeychainException {
public:
    using Base = KeychainException;
    DamagedKeychainException(const std::string& cause, std::function<base::Task<>()> setAside)
        : KeychainException(cause), SetAside(std::move(setAside)) {}

    /// Moves the damaged contents to an entry or file that is never read, which makes room for new
    /// secrets. Call this only to start over without the old secrets.
    std::function<base::Task<>()> SetAside;
};

/// Stores secrets between runs. Operations fail with a `KeychainException`. Thread-safe.
class IKeychain {
public:
    virtual ~IKeychain() = default;

    /// Returns nullopt if there is no entry.
    virtual base::Task<std::optional<std::string>> Read(std::string key, KeychainScope scope) = 0;
    virtual base::Task<> Write(std::string key, std::string bytes, KeychainScope scope) = 0;
    /// Writes the entry unless it exists already, and returns the stored value.
    virtual base::Task<std::string> Add(std::string key, std::string bytes, KeychainScope scope);
    /// Does nothing if there is no entry.
    virtual base::Task<> Delete(std::string key, KeychainScope scope) = 0;
};

/// Keeps secrets in memory until the program exits. The scope is ignored: a key names the same
/// entry in both scopes.
class MemoryKeychain : public IKeychain {
public:
    base::Task<std::optional<std::string>> Read(std::string key, KeychainScope scope) override;
    base::Task<> Write(std::string key, std::string bytes, KeychainScope scope) override;
    base::Task<> Delete(std::string key, KeychainScope scope) override;

private:
    std::mutex _lock;
    std::map<std::string, std::string> _data;
};

}  // namespace platform
