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

/// Whose a key is: the installation's or the signed-in account's.
enum class KeychainScope : int32_t { Device, Account };

/// A keychain can't be read or written, for the cause that it names. What it holds may be the only
/// key to an account: nothing new must take its place.
class KeychainException : public base::Exception {
public:
    using Base = base::Exception;
    explicit KeychainException(const std::string& cause) : Exception("keychain: " + cause) {}
};

/// There is no room for a new secret.
class FullKeychainException : public KeychainException {
public:
    using Base = KeychainException;
    using KeychainException::KeychainException;
};

/// What the keychain holds can be read, but it is damaged, and will be the next time.
class DamagedKeychainException : public KeychainException {
public:
    using Base = KeychainException;
    DamagedKeychainException(const std::string& cause, std::function<base::Task<>()> setAside)
        : KeychainException(cause), SetAside(std::move(setAside)) {}

    /// Keeps it where nobody reads it, which makes room for a new secret. For whoever would rather
    /// begin anew.
    std::function<base::Task<>()> SetAside;
};

/// Keeps secrets between runs. Fails with a `KeychainException`. Any thread.
class IKeychain {
public:
    virtual ~IKeychain() = default;

    /// None when there is no entry.
    virtual base::Task<std::optional<std::string>> Read(std::string key, KeychainScope scope) = 0;
    virtual base::Task<> Write(std::string key, std::string bytes, KeychainScope scope) = 0;
    /// Writes the entry unless there is one, and gives the one that is there then.
    virtual base::Task<std::string> Add(std::string key, std::string bytes, KeychainScope scope);
    /// A missing entry is no error.
    virtual base::Task<> Delete(std::string key, KeychainScope scope) = 0;
};

/// Forgets everything at the program's end. A key names one entry, whatever the scope.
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
