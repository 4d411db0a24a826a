#pragma once

#include <cstdint>
#include <map>
#include <mutex>
#include <optional>
#include <string>

#include "base/Task.h"

namespace platform {

/// Whose a key is: the installation's or the signed-in account's.
enum class KeychainScope : int32_t { Device, Account };

/// Keeps secrets between runs. Any thread.
class IKeychain {
public:
    virtual ~IKeychain() = default;

    /// None when there is no entry.
    virtual base::Task<std::optional<std::string>> Read(std::string key, KeychainScope scope) = 0;
    virtual base::Task<> Write(std::string key, std::string bytes, KeychainScope scope) = 0;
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
