/*
 * Forwards the operations of the two stores to two Android plugins, each behind its own
 * `PluginBridge`. Calls to the key store return their result directly and report failure as false.
 * Calls to the block store are coroutines that await an answer, and a failed request leaves them
 * as an exception.
 */
#include "game/login/keychain/AndroidKeychain.h"

#include "game/login/PluginBridge.h"

namespace game {
namespace {

// The bridge is created on first use and never deleted, so no destructor can pull it away from a
// thread that still runs at exit.
const PluginBridge& KeyStore() {
    static const auto& bridge =
        *new PluginBridge("AndroidKeychain", "Key Store", "com.marbolen.keychain.MarbolenKeychain");
    return bridge;
}

PluginBridge& BlockStore() {
    static auto& bridge = *new PluginBridge("AndroidBlockStore", "Block Store",
                                            "com.marbolen.keychain.MarbolenBlockStore");
    return bridge;
}

/// Returns nothing if the response is null or has no value.
std::optional<std::string> TextOf(const PluginBridge::Values& answer) {
    // `get_if` gives null for any other type, so a null or a bool yields nothing, whereas an empty
    // text still counts as a value.
    const auto* const text = answer.empty() ? nullptr : std::get_if<std::string>(&answer.front());
    return text ? std::optional(*text) : std::nullopt;
}

}  // namespace

bool AndroidKeychain::IsAvailable() { return KeyStore().CallBool("IsAvailable", "isAvailable"); }

bool AndroidKeychain::TryRead(const std::string& service, const std::string& key,
                              std::optional<std::string>& base64Value) {
    const engine::PluginValue answer = KeyStore().Call("TryRead", "read", {service, key}, false);
    base64Value = TextOf({answer});
    // Only a bool means that the read failed. A null answer returns true and leaves `base64Value`
    // without a value, which tells a missing entry from a broken store.
    return !std::holds_alternative<bool>(answer);
}

bool AndroidKeychain::TryWrite(const std::string& service, const std::string& key,
                               const std::string& base64Value) {
    return KeyStore().CallBool("TryWrite", "write", {service, key, base64Value});
}

bool AndroidKeychain::TryDelete(const std::string& service, const std::string& key) {
    return KeyStore().CallBool("TryDelete", "delete", {service, key});
}

bool AndroidKeychain::TryDeleteAll(const std::string& service) {
    return KeyStore().CallBool("TryDeleteAll", "deleteAll", {service});
}

bool AndroidBlockStore::IsSupported() {
    return BlockStore().CallBool("IsSupported", "isSupported");
}

// The coroutines take their strings by value, because the caller's strings may be gone when they
// resume.
base::Task<std::optional<std::string>> AndroidBlockStore::ReadAsync(std::string key) {
    co_return TextOf(co_await BlockStore().Request("read", {key}));
}

base::Task<> AndroidBlockStore::WriteAsync(std::string key, std::string base64Value) {
    co_await BlockStore().Request("write", {key, base64Value});
}

base::Task<> AndroidBlockStore::DeleteAsync(std::string key) {
    co_await BlockStore().Request("delete", {key});
}

base::Task<> AndroidBlockStore::DeleteAllAsync() { co_await BlockStore().Request("deleteAll"); }

base::Task<std::string> AndroidBlockStore::IsEndToEndEncryptionAvailableAsync() {
    co_return TextOf(co_await BlockStore().Request("isEndToEndEncryptionAvailable")).value_or("");
}

}  // namespace game
