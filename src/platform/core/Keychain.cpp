/*
 * Provides the default `Add`, built from the virtual `Read` and `Write`, and a keychain that holds
 * its entries in a map guarded by a mutex.
 */
#include "platform/core/Keychain.h"

namespace platform {

base::Task<std::string> IKeychain::Add(std::string key, std::string bytes, KeychainScope scope) {
    // An empty stored value counts as absent, so it is overwritten.
    if (auto known = co_await Read(key, scope); known && !known->empty())
        co_return *std::move(known);
    co_await Write(key, bytes, scope);
    co_return bytes;
}

base::Task<std::optional<std::string>> MemoryKeychain::Read(std::string key, KeychainScope) {
    // There is no `co_await` while the mutex is held, so the thread that locked it also unlocks
    // it.
    const std::lock_guard lock(_lock);
    const auto found = _data.find(key);
    if (found == _data.end()) co_return std::nullopt;
    co_return found->second;
}

base::Task<> MemoryKeychain::Write(std::string key, std::string bytes, KeychainScope) {
    const std::lock_guard lock(_lock);
    _data[key] = std::move(bytes);
    co_return;
}

base::Task<> MemoryKeychain::Delete(std::string key, KeychainScope) {
    const std::lock_guard lock(_lock);
    _data.erase(key);
    co_return;
}

}  // namespace platform
