#pragma once

#include <filesystem>
#include <functional>
#include <nlohmann/json_fwd.hpp>

#include "platform/core/Keychain.h"

namespace platform {

/// Keeps the secrets in a file that only the device's user can read: the desktop's key store.
/// Several programs may share it. A damaged file fails every operation and is left as it is, until
/// somebody sets it aside.
class FileKeychain : public IKeychain {
public:
    explicit FileKeychain(std::filesystem::path file) : _file(std::move(file)) {}

    base::Task<std::optional<std::string>> Read(std::string key, KeychainScope scope) override;
    base::Task<> Write(std::string key, std::string bytes, KeychainScope scope) override;
    base::Task<std::string> Add(std::string key, std::string bytes, KeychainScope scope) override;
    base::Task<> Delete(std::string key, KeychainScope scope) override;

private:
    using Entries = nlohmann::ordered_json;

    enum class For { Reading, Change };
    /// On a worker, runs `f` on the entries; what it changes is stored if it returns true.
    base::Task<> Access(For purpose, std::function<bool(Entries&)> f);
    static Entries Load(const std::string& text);
    /// The file, if it still has that text.
    static base::Task<> SetAside(std::filesystem::path file, std::string text);

    const std::filesystem::path _file;
};

}  // namespace platform
