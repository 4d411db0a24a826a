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
using platform::KeychainScope;
namespace Preferences = engine::Preferences;

constexpr const char* InstallMarkerKey = "native_keychain_installed";
constexpr const char* SelfTestKey = "native_keychain_selftest";

const char* NameOf(KeychainScope scope) {
    return scope == KeychainScope::Device ? "Device" : "Account";
}

/// What the log may say of a secret.
std::string Describe(const std::optional<std::string>& bytes) {
    if (!bytes) return "<none>";
    if (bytes->empty()) return "<empty>";
    return CompositeFormat("{0} bytes sha={1}", bytes->size(),
                           base::ToHex(base::Sha256(*bytes).substr(0, 4)));
}

/// What is damaged counts as absent.
std::optional<std::string> Decode(const std::optional<std::string>& text) {
    if (!text || text->empty()) return std::nullopt;
    try {
        return base::FromBase64(*text);
    } catch (const base::FormatError& error) {
        Error(std::string("NativeKeychain: stored value was not valid base64: ") + error.what());
        return std::nullopt;
    }
}

/// Whether the block store has done it.
base::Task<bool> Succeeds(base::Task<> task, const char* operation) {
    co_await task.Ended();
    if (!task.Error()) co_return true;
    Warning(CompositeFormat("NativeKeychain: Block Store {0} failed: {1}", operation,
                            base::MessageOf(task.Error())));
    co_return false;
}

}  // namespace

base::Task<std::optional<std::string>> NorvuPrefStoreKeychain::Read(std::string key,
                                                                    KeychainScope) {
    const std::string text = Preferences::GetString(_prefix + key);
    if (text.empty()) co_return std::nullopt;
    co_return base::FromBase64(text);
}

base::Task<> NorvuPrefStoreKeychain::Write(std::string key, std::string bytes, KeychainScope) {
    Preferences::SetString(_prefix + key, base::ToBase64(bytes));
    Preferences::Save();
    co_return;
}

base::Task<> NorvuPrefStoreKeychain::Delete(std::string key, KeychainScope) {
    if (!Preferences::HasKey(_prefix + key)) co_return;
    Preferences::DeleteKey(_prefix + key);
    Preferences::Save();
}

NativeKeychain::NativeKeychain(std::string prefix, bool clearOnReinstall)
    : _prefix(std::move(prefix)), _prefStore(_prefix), _native(AndroidKeychain::IsAvailable()) {
    if (!_native) Warning("NativeKeychain: AndroidKeyStore unavailable, using PrefStore.");
    Information(CompositeFormat("NativeKeychain: created for prefix '{0}', backend={1}.", _prefix,
                                Backend()));
    static std::atomic_flag tested;
    if (!tested.test_and_set()) SelfTest();

    const std::string installMarker = _prefix + InstallMarkerKey;
    if (!_native || Preferences::HasKey(installMarker)) return;
    if (clearOnReinstall) {
        Information(CompositeFormat(
            "NativeKeychain: fresh install, clearing device-scoped storage for '{0}'.", _prefix));
        if (!DeleteAll(KeychainScope::Device)) return;
    }
    // From now on the key store's entries are this installation's, so they must never be cleared
    // again.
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
    const auto [ok, value] = NativeRead(SelfTestKey);
    if (!ok) return fails("rejected the read");
    AndroidKeychain::TryDelete(_prefix, SelfTestKey);
    if (!value || value->size() != probe.size()) {
        return fails(
            CompositeFormat("wrote {0} bytes but read back {1}", probe.size(), Describe(value)));
    }
    if (value != probe) return fails("returned altered data");
    Information(CompositeFormat("NativeKeychain self-test: PASSED -- {0} round-tripped {1} bytes.",
                                Backend(), probe.size()));
    return true;
}

base::Task<std::optional<std::string>> NativeKeychain::Read(std::string key, KeychainScope scope) {
    if (_native) {
        const auto [ok, value] = co_await NativeReadAsync(key, scope);
        if (ok && !value) co_return co_await MigrateFromPrefStore(key, scope);
        if (ok) {
            Information(CompositeFormat("NativeKeychain: read '{0}{1}' ({2}) from {3} -> {4}",
                                        _prefix, key, NameOf(scope), Backend(), Describe(value)));
            co_return value;
        }
        DisableNativeStore("read", key);
    }
    const auto value = co_await _prefStore.Read(key, scope);
    Information(CompositeFormat("NativeKeychain: read '{0}{1}' from PrefStore -> {2}", _prefix, key,
                                Describe(value)));
    co_return value;
}

base::Task<std::optional<std::string>> NativeKeychain::MigrateFromPrefStore(std::string key,
                                                                            KeychainScope scope) {
    const auto legacy = co_await _prefStore.Read(key, scope);
    if (!legacy) {
        Information(CompositeFormat("NativeKeychain: read '{0}{1}' -- nothing in {2} or PrefStore.",
                                    _prefix, key, Backend()));
    } else if (co_await NativeWriteAsync(key, *legacy, scope)) {
        co_await _prefStore.Delete(key, scope);
        Information(
            CompositeFormat("NativeKeychain: migrated '{0}{1}' from PrefStore into {2} -> "
                            "{3}. The player keeps their account.",
                            _prefix, key, Backend(), Describe(legacy)));
    } else {
        Error(CompositeFormat("NativeKeychain: could not migrate '{0}{1}' into {2}.", _prefix, key,
                              Backend()));
    }
    co_return legacy;
}

base::Task<> NativeKeychain::Write(std::string key, std::string bytes, KeychainScope scope) {
    if (_native) {
        if (co_await NativeWriteAsync(key, bytes, scope)) {
            co_await _prefStore.Delete(key, scope);
            Information(CompositeFormat("NativeKeychain: wrote '{0}{1}' ({2}) to {3} -> {4}",
                                        _prefix, key, NameOf(scope), Backend(), Describe(bytes)));
            co_return;
        }
        DisableNativeStore("write", key);
        // The next start looks there first.
        co_await NativeDeleteAsync(key, scope);
    }
    co_await _prefStore.Write(key, bytes, scope);
    Information(CompositeFormat("NativeKeychain: wrote '{0}{1}' to PrefStore -> {2}", _prefix, key,
                                Describe(bytes)));
}

base::Task<> NativeKeychain::Delete(std::string key, KeychainScope scope) {
    if (_native && !co_await NativeDeleteAsync(key, scope)) DisableNativeStore("delete", key);
    co_await _prefStore.Delete(key, scope);
    Information(CompositeFormat("NativeKeychain: deleted '{0}{1}' from {2} and PrefStore.", _prefix,
                                key, Backend()));
}

bool NativeKeychain::DeleteAll(std::optional<KeychainScope> scope) {
    if (!_native) return true;
    const bool ok = AndroidKeychain::TryDeleteAll(_prefix);
    if (scope != KeychainScope::Device) {
        base::FireAndForget(Succeeds(AndroidBlockStore::DeleteAllAsync(), "delete-all"));
    }
    if (!ok) {
        DisableNativeStore("delete-all", "");
        return false;
    }
    Information(CompositeFormat("NativeKeychain: cleared {0} '{1}' entries from {2}.",
                                scope ? NameOf(*scope) : "all", _prefix, Backend()));
    return true;
}

void NativeKeychain::DisableNativeStore(const std::string& operation, const std::string& key) {
    if (!_native.exchange(false)) return;
    Error(
        CompositeFormat("NativeKeychain: native {0} of '{1}{2}' failed; falling back to "
                        "PrefStore for this session.",
                        operation, _prefix, key));
}

base::Task<NativeKeychain::ReadResult> NativeKeychain::NativeReadAsync(std::string key,
                                                                       KeychainScope scope) {
    if (scope == KeychainScope::Device) co_return NativeRead(key);
    const auto text = AndroidBlockStore::ReadAsync(_prefix + key);
    co_await text.Ended();
    if (!text.Error()) co_return ReadResult{true, Decode(co_await text)};
    Warning("NativeKeychain: Block Store read failed: " + base::MessageOf(text.Error()));
    co_return ReadResult{};
}

base::Task<bool> NativeKeychain::NativeWriteAsync(std::string key, std::string bytes,
                                                  KeychainScope scope) {
    const std::string text = base::ToBase64(bytes);
    if (scope == KeychainScope::Device) co_return AndroidKeychain::TryWrite(_prefix, key, text);
    co_return co_await Succeeds(AndroidBlockStore::WriteAsync(_prefix + key, text), "write");
}

base::Task<bool> NativeKeychain::NativeDeleteAsync(std::string key, KeychainScope scope) {
    if (scope == KeychainScope::Device) co_return AndroidKeychain::TryDelete(_prefix, key);
    co_return co_await Succeeds(AndroidBlockStore::DeleteAsync(_prefix + key), "delete");
}

NativeKeychain::ReadResult NativeKeychain::NativeRead(const std::string& key) {
    std::optional<std::string> text;
    const bool ok = AndroidKeychain::TryRead(_prefix, key, text);
    return {ok, Decode(text)};
}

}  // namespace game
