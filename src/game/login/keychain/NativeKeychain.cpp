/*
 * Keeps secrets in the phone's stores and falls back to the preferences when a store is missing or
 * refuses a value. Writing tries the store first and leaves the value in just one place known to
 * be current: the preferences if the store refused, otherwise the store. Reading therefore asks
 * the preferences first and moves what it finds there. The constructor decides whether the key
 * store can be used at all, and must do so before the first read, since it may clear entries of an
 * earlier installation. Values are raw bytes outside and Base64 text in every store.
 */
#include "game/login/keychain/NativeKeychain.h"

#include "base/CompositeFormat.h"
#include "base/Crypto.h"
#include "base/Encoding.h"
#include "base/Unhandled.h"
#include "engine/device/Log.h"
#include "engine/device/Preferences.h"
#include "game/login/keychain/AndroidKeychain.h"

namespace game {
namespace {

using base::CompositeFormat;
using engine::Log::Error;
using engine::Log::Information;
using engine::Log::Warning;
using platform::KeychainException;
using platform::KeychainScope;
namespace Preferences = engine::Preferences;

constexpr const char* InstallMarkerKey = "native_keychain_installed";
constexpr const char* SelfTestKey = "native_keychain_selftest";

const char* NameOf(KeychainScope scope) {
    return scope == KeychainScope::Device ? "Device" : "Account";
}

/// Describes a secret for the log without revealing it.
std::string Describe(const std::optional<std::string>& bytes) {
    // The log shows the length and eight hex digits of the hash, enough to see whether two log
    // lines mean the same secret.
    if (!bytes) return "<none>";
    if (bytes->empty()) return "<empty>";
    return CompositeFormat("{0} bytes sha={1}", bytes->size(),
                           base::ToHex(base::Sha256(*bytes).substr(0, 4)));
}

std::optional<std::string> Decode(const std::optional<std::string>& text) {
    // Missing and empty text both mean that there is no entry. The Base64 text of an empty secret
    // is empty too, so such a secret reads back as no value.
    if (!text || text->empty()) return std::nullopt;
    try {
        return base::FromBase64(*text);
    } catch (const base::FormatError& error) {
        // Damaged text must not look like a missing entry, or a caller could replace the player's
        // key with a new one.
        throw KeychainException(std::string("a stored value is damaged: ") + error.what());
    }
}

/// Returns true if the operation of the block store has succeeded. Logs errors.
base::Task<bool> Succeeds(base::Task<> task, const char* operation) {
    // `Ended` only waits. The error is then taken from the task, so a failure becomes false
    // instead of an exception.
    co_await task.Ended();
    if (!task.Error()) co_return true;
    Warning(CompositeFormat("NativeKeychain: Block Store {0} failed: {1}", operation,
                            base::MessageOf(task.Error())));
    co_return false;
}

}  // namespace

base::Task<std::optional<std::string>> NorvuPrefStoreKeychain::Read(std::string key,
                                                                    KeychainScope) {
    co_return Decode(Preferences::GetString(_prefix + key));
}

base::Task<> NorvuPrefStoreKeychain::Write(std::string key, std::string bytes, KeychainScope) {
    Preferences::SetString(_prefix + key, base::ToBase64(bytes));
    // This may be the only copy of the secret, so a failed save must reach the caller.
    if (!Preferences::Save()) throw KeychainException("the settings can't be stored");
    co_return;
}

base::Task<> NorvuPrefStoreKeychain::Delete(std::string key, KeychainScope) {
    // Every successful write to a phone store ends up here, mostly with nothing to delete, and
    // then the preferences needn't be saved.
    if (!Preferences::HasKey(_prefix + key)) co_return;
    Preferences::DeleteKey(_prefix + key);
    Preferences::Save();
}

// `_prefStore` is built from the member `_prefix`, because the parameter has been moved from by
// then. This relies on `_prefix` being declared first.
NativeKeychain::NativeKeychain(std::string prefix, bool clearOnReinstall)
    : _prefix(std::move(prefix)), _prefStore(_prefix), _native(AndroidKeychain::IsAvailable()) {
    if (!_native) Warning("NativeKeychain: AndroidKeyStore unavailable, using PrefStore.");
    Information(CompositeFormat("NativeKeychain: created for prefix '{0}', backend={1}.", _prefix,
                                Backend()));
    static std::atomic_flag tested;
    // The flag is shared by all instances, so only the first keychain of the process runs the
    // test, with its own prefix.
    if (!tested.test_and_set()) SelfTest();

    // The marker lies in the preferences, while the key store may outlive an installation. If the
    // marker is missing, entries in the key store can be leftovers. For the prefix "p-" its name
    // is "p-native_keychain_installed".
    const std::string installMarker = _prefix + InstallMarkerKey;
    if (!_native || Preferences::HasKey(installMarker)) return;
    if (clearOnReinstall) {
        Information(CompositeFormat(
            "NativeKeychain: fresh install, clearing device-scoped storage for '{0}'.", _prefix));
        // Secrets that an earlier build kept in the preferences survive this, because `DeleteAll`
        // touches only the phone's stores.
        _isKeyStoreStale = !DeleteAll(KeychainScope::Device);
        // Without the marker the next start tries to clear again. Device secrets written until
        // then go to the preferences and move to the key store once it has been cleared.
        if (_isKeyStoreStale) return;
    }
    // From now on the key store holds entries of this installation, which must never be cleared.
    Preferences::SetInt(installMarker, 1);
    Preferences::Save();
}

bool NativeKeychain::SelfTest() {
    if (!_native) {
        Warning(
            CompositeFormat("NativeKeychain self-test: SKIPPED for prefix '{0}' -- backend is "
                            "PrefStore, not secure storage.",
                            _prefix));
        return false;
    }
    const std::string probe = "MXKC";
    const auto fails = [&](const std::string& how) {
        Error(CompositeFormat("NativeKeychain self-test: FAILED -- {0} {1}.", Backend(), how));
        return false;
    };
    if (!AndroidKeychain::TryWrite(_prefix, SelfTestKey, base::ToBase64(probe))) {
        return fails("rejected the write");
    }
    std::optional<std::string> value;
    try {
        value = NativeRead(SelfTestKey);
    } catch (const KeychainException&) {
        return fails("rejected the read");
    }
    // The probe is deleted before it is compared, so a mismatch doesn't leave it in the store.
    AndroidKeychain::TryDelete(_prefix, SelfTestKey);
    // The length is checked first, so that the log tells a lost or shortened value from one of the
    // right length with other content.
    if (!value || value->size() != probe.size()) {
        return fails(
            CompositeFormat("wrote {0} bytes but read back {1}", probe.size(), Describe(value)));
    }
    if (value != probe) return fails("returned altered data");
    Information(CompositeFormat("NativeKeychain self-test: PASSED -- {0} round-tripped {1} bytes.",
                                Backend(), probe.size()));
    return true;
}

bool NativeKeychain::HasStore(KeychainScope scope) const {
    if (!_native) return false;
    // A stale key store counts as missing, which sends reads and writes of device secrets to the
    // preferences. The block store isn't affected by that flag.
    return scope == KeychainScope::Device ? !_isKeyStoreStale : AndroidBlockStore::IsSupported();
}

base::Task<std::optional<std::string>> NativeKeychain::Read(std::string key, KeychainScope scope) {
    // A value in the preferences is always the latest one, because it is removed from there as soon
    // as the phone's store accepts it.
    auto value = co_await _prefStore.Read(key, scope);
    const bool hasStore = HasStore(scope);
    // A failed migration is only logged. The value is already known and is returned either way.
    if (value && hasStore) co_await MigrateFromPrefStore(key, *value, scope);
    // The phone's store is asked only if the preferences had nothing. After a migration the log
    // below still names the preferences, where the value was found.
    const bool isNative = !value && hasStore;
    if (isNative) value = co_await NativeReadAsync(key, scope);
    Information(CompositeFormat("NativeKeychain: read '{0}{1}' ({2}) from {3} -> {4}", _prefix, key,
                                NameOf(scope), isNative ? Backend() : "PrefStore",
                                Describe(value)));
    co_return value;
}

base::Task<> NativeKeychain::MigrateFromPrefStore(std::string key, std::string bytes,
                                                  KeychainScope scope) {
    // The store must accept the value before the preferences lose it. If the app quits between the
    // two steps, both hold the same value and the next read repeats the move.
    if (co_await NativeWriteAsync(key, bytes, scope)) {
        co_await _prefStore.Delete(key, scope);
        Information(
            CompositeFormat("NativeKeychain: migrated '{0}{1}' from PrefStore into {2} -> "
                            "{3}. The player keeps their account.",
                            _prefix, key, Backend(), Describe(bytes)));
    } else {
        Error(CompositeFormat("NativeKeychain: could not migrate '{0}{1}' into {2}.", _prefix, key,
                              Backend()));
    }
}

base::Task<> NativeKeychain::Write(std::string key, std::string bytes, KeychainScope scope) {
    const bool isNative = HasStore(scope) && co_await NativeWriteAsync(key, bytes, scope);
    if (isNative) {
        // An older copy in the preferences has to go, because `Read` would prefer it to the value
        // just stored.
        co_await _prefStore.Delete(key, scope);
    } else {
        // The store may still hold an older value. That does no harm, as the preferences are read
        // first.
        co_await _prefStore.Write(key, bytes, scope);
    }
    Information(CompositeFormat("NativeKeychain: wrote '{0}{1}' ({2}) to {3} -> {4}", _prefix, key,
                                NameOf(scope), isNative ? Backend() : "PrefStore",
                                Describe(bytes)));
}

base::Task<> NativeKeychain::Delete(std::string key, KeychainScope scope) {
    co_await _prefStore.Delete(key, scope);
    // If the store keeps its entry, a later read would bring the secret back, so the caller has to
    // learn of it.
    if (HasStore(scope) && !co_await NativeDeleteAsync(key, scope)) {
        throw KeychainException("the phone's key store didn't delete " + key);
    }
    Information(CompositeFormat("NativeKeychain: deleted '{0}{1}' from {2} and PrefStore.", _prefix,
                                key, Backend()));
}

bool NativeKeychain::DeleteAll(std::optional<KeychainScope> scope) {
    if (!_native) return true;
    const bool ok = AndroidKeychain::TryDeleteAll(_prefix);
    // The condition also holds if no scope is given. The block store is cleared in the background,
    // so the result covers the key store alone, and `Succeeds` turns a failure into a warning.
    if (scope != KeychainScope::Device) {
        base::FireAndForget(Succeeds(AndroidBlockStore::DeleteAllAsync(), "delete-all"));
    }
    if (!ok) {
        Error(
            CompositeFormat("NativeKeychain: {0} didn't delete the entries that start with '{1}'.",
                            Backend(), _prefix));
        return false;
    }
    Information(CompositeFormat("NativeKeychain: cleared {0} '{1}' entries from {2}.",
                                scope ? NameOf(*scope) : "all", _prefix, Backend()));
    return true;
}

base::Task<std::optional<std::string>> NativeKeychain::NativeReadAsync(std::string key,
                                                                       KeychainScope scope) {
    if (scope == KeychainScope::Device) co_return NativeRead(key);
    // The key store takes the prefix as its service, but the block store has no services, so the
    // prefix becomes part of the name: "p-" and "account_key" give "p-account_key".
    const auto text = AndroidBlockStore::ReadAsync(_prefix + key);
    co_await text.Ended();
    if (!text.Error()) co_return Decode(co_await text);
    // Callers see the same exception type for both stores.
    throw KeychainException("Block Store read failed: " + base::MessageOf(text.Error()));
}

base::Task<bool> NativeKeychain::NativeWriteAsync(std::string key, std::string bytes,
                                                  KeychainScope scope) {
    const std::string text = base::ToBase64(bytes);
    if (scope == KeychainScope::Device) co_return AndroidKeychain::TryWrite(_prefix, key, text);
    // A refusal comes back as false for either scope, which lets `Write` fall back to the
    // preferences.
    co_return co_await Succeeds(AndroidBlockStore::WriteAsync(_prefix + key, text), "write");
}

base::Task<bool> NativeKeychain::NativeDeleteAsync(std::string key, KeychainScope scope) {
    if (scope == KeychainScope::Device) co_return AndroidKeychain::TryDelete(_prefix, key);
    co_return co_await Succeeds(AndroidBlockStore::DeleteAsync(_prefix + key), "delete");
}

std::optional<std::string> NativeKeychain::NativeRead(const std::string& key) {
    std::optional<std::string> text;
    // A failed read throws, while a missing entry passes through `Decode` as no value. This is
    // synchronous, so the self-test can use it from the constructor.
    if (!AndroidKeychain::TryRead(_prefix, key, text)) {
        throw KeychainException("the phone's key store can't be read");
    }
    return Decode(text);
}

}  // namespace game
