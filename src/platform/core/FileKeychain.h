#pragma once

#include <filesystem>
#include <functional>
#include <nlohmann/json_fwd.hpp>

#include "platform/core/Keychain.h"

namespace platform {

/// Stores secrets in a file that only the current user can read; this is the keychain of desktops.
/// Several processes may share the file. If it is damaged, every operation fails and leaves it
/// untouched until `DamagedKeychainException::SetAside` is called.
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
    /// Runs `f` on the entries, on a worker thread, and saves them if it returns true.
    base::Task<> Access(For purpose, std::function<bool(Entries&)> f);
    static Entries Load(const std::string& text);
    /// Moves the damaged file out of the way if it still contains `text`.
    static base::Task<> SetAside(std::filesystem::path file, std::string text);

    const std::filesystem::path _file;
};

}  // namespace platform
