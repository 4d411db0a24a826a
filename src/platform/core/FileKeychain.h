#pragma once

#include <filesystem>
#include <functional>
#include <nlohmann/json_fwd.hpp>

#include "platform/core/Keychain.h"

namespace platform {

/// Keeps the secrets in a file that only the device's user can read: the desktop's key store. A
/// damaged file fails every operation and is left as it is, since it may be the only key to an
/// account.
class FileKeychain : public IKeychain {
public:
    explicit FileKeychain(std::filesystem::path file) : _file(std::move(file)) {}

    base::Task<std::optional<std::string>> Read(std::string key, KeychainScope scope) override;
    base::Task<> Write(std::string key, std::string bytes, KeychainScope scope) override;
    base::Task<> Delete(std::string key, KeychainScope scope) override;

private:
    nlohmann::ordered_json Load() const;
    void Store(const nlohmann::ordered_json& entries) const;

    const std::filesystem::path _file;
    std::mutex _lock;
};

}  // namespace platform
