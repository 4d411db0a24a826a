#include "platform/core/FileKeychain.h"

#include "base/Encoding.h"
#include "base/Files.h"
#include "base/Json.h"
#include "base/WorkerPool.h"

namespace platform {

namespace {

std::string NameOf(const std::string& key, KeychainScope scope) {
    return (scope == KeychainScope::Device ? "Device/" : "Account/") + key;
}

}  // namespace

base::Json FileKeychain::Load() const {
    const auto text = base::ReadFileIfThere(_file);
    if (!text) return base::Json::object();
    base::Json entries = base::ParseJson(*text);
    if (!entries.is_object()) throw base::FormatError("The keychain's file is damaged");
    return entries;
}

void FileKeychain::Store(const base::Json& entries) const {
    base::WriteFile(_file, base::WriteJson(entries, 2), 0600);
}

base::Task<std::optional<std::string>> FileKeychain::Read(std::string key, KeychainScope scope) {
    co_await base::SwitchToWorker();
    const std::lock_guard lock(_lock);
    const base::Json entries = Load();
    const auto found = entries.find(NameOf(key, scope));
    if (found == entries.end()) co_return std::nullopt;
    if (!found->is_string()) throw base::FormatError("The keychain's file is damaged");
    co_return base::FromBase64(found->get_ref<const std::string&>());
}

base::Task<> FileKeychain::Write(std::string key, std::string bytes, KeychainScope scope) {
    co_await base::SwitchToWorker();
    const std::lock_guard lock(_lock);
    base::Json entries = Load();
    entries[NameOf(key, scope)] = base::ToBase64(bytes);
    Store(entries);
}

base::Task<> FileKeychain::Delete(std::string key, KeychainScope scope) {
    co_await base::SwitchToWorker();
    const std::lock_guard lock(_lock);
    base::Json entries = Load();
    if (entries.erase(NameOf(key, scope))) Store(entries);
}

}  // namespace platform
