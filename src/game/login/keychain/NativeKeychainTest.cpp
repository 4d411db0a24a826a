/*
 * Runs the keychain against a simulated phone and checks that a player keeps the same keys through
 * restarts, upgrades, refusals and a reinstallation. `Phone` stands in for the plugin loader and
 * holds the content of both stores, so it outlasts each keychain that `Play` creates. The first
 * test describes each story as a table row and plays the app five times on it, with a different
 * new key each time, so the result shows which run made a key. The second test checks how an error
 * of the block store reaches the caller.
 */
#include "game/login/keychain/NativeKeychain.h"

#include <gtest/gtest.h>

#include <set>

#include "base/Encoding.h"
#include "base/WorkerPool.h"
#include "engine/device/Preferences.h"
#include "engine/services/Plugins.h"
#include "game/login/keychain/AndroidKeychain.h"

namespace game {
namespace {

using engine::PluginValue;
using platform::KeychainScope;
using Values = std::vector<PluginValue>;

std::string TextOf(const PluginValue& value) { return std::get<std::string>(value); }

/// Simulates the phone's two secure stores, whose content survives reinstallations of the app.
struct Phone : engine::Plugins {
    using Store = std::map<std::string, std::string>;

    struct KeyStore : engine::Plugin {
        explicit KeyStore(Phone& phone) : Owner(phone) {}
        PluginValue Call(const std::string& method, Values arguments) override {
            if (method == "isAvailable") return true;
            // The refusal is a plain false, which the keychain must tell from the null of a
            // missing entry. The availability check comes earlier and can't be refused.
            if (Owner.Refused.contains(method)) return false;
            if (method == "deleteAll") {
                Owner.Keys.clear();
                return true;
            }
            // Argument 0 is the service, so the name of the entry is argument 1.
            return Owner.Do(Owner.Keys, method, arguments, 1);
        }
        Phone& Owner;
    };

    struct BlockStore : engine::Plugin {
        explicit BlockStore(Phone& phone) : Owner(phone) {}
        PluginValue Call(const std::string& method, Values arguments) override {
            if (method == "isSupported") return true;
            // The answer comes from a worker thread after `Call` has returned, hence the copies of
            // the method and the arguments. The callback is the last argument, and the first one
            // is handed back with every answer.
            base::WorkerPool::Post([this, method, arguments] {
                const auto callback =
                    std::get<std::shared_ptr<const engine::PluginCallback>>(arguments.back());
                if (Owner.Refused.contains(method)) {
                    callback->Call("onError", {arguments[0], "no account"});
                } else if (method == "read") {
                    callback->Call("onValue",
                                   {arguments[0], Owner.Do(Owner.Blocks, method, arguments, 1)});
                } else {
                    Owner.Do(Owner.Blocks, method, arguments, 1);
                    callback->Call("onComplete", {arguments[0]});
                }
                // This second answer is deliberate: the request is already settled, and the bridge
                // must ignore it.
                callback->Call("onError", {arguments[0], "answered before"});
            });
            return {};
        }
        Phone& Owner;
    };

    // `key` is the index of the entry's name, and a value to write follows it. A read without an
    // entry gives null; writing and deleting give true.
    PluginValue Do(Store& store, const std::string& method, const Values& arguments, size_t key) {
        // Requests to the block store get here from worker threads.
        const std::lock_guard lock(Lock);
        const std::string name = TextOf(arguments[key]);
        if (method == "write") {
            store[name] = TextOf(arguments[key + 1]);
        } else if (method == "delete") {
            store.erase(name);
        } else {
            const auto found = store.find(name);
            return found == store.end() ? PluginValue() : found->second;
        }
        return true;
    }

    std::shared_ptr<engine::Plugin> Load(const std::string& name) override {
        // Imitates a phone on which the plugin classes don't exist.
        if (!HasStores) throw std::runtime_error("class not found");
        if (name == "com.marbolen.keychain.MarbolenKeychain") {
            return std::make_shared<KeyStore>(*this);
        }
        return std::make_shared<BlockStore>(*this);
    }

    bool HasStores = true;
    std::set<std::string> Refused;
    std::mutex Lock;
    Store Keys, Blocks;
};

/// Uses the keychain like the login during one run of the app. Returns the keys
/// of the device and the account, or "failed".
std::string Play(const std::string& newKey, bool quitsInTheQueue = false) {
    // A new keychain stands for a new start of the app. Its self-test runs at most once per
    // process, so later starts go without it.
    NativeKeychain keychain("p-", true);
    const auto readOrMake = [&](const std::string& name, KeychainScope scope) {
        // `Add` is expected to return the stored key if there is one, and `newKey` otherwise.
        const std::string key = keychain.Add(name, newKey, scope).Get();
        EXPECT_EQ(keychain.Read(name, scope).Get(), key);
        return key;
    };
    try {
        const std::string device = readOrMake("device_instance_id", KeychainScope::Device);
        // Quitting early leaves the account key untouched, so after an upgrade it is still in the
        // preferences for the next run to move.
        return quitsInTheQueue ? device
                               : device + " " + readOrMake("account_key", KeychainScope::Account);
    } catch (const platform::KeychainException&) {
        return "failed";
    }
}

TEST(NativeKeychain, RemembersThePlayerAcrossRestarts) {
    using Refused = std::set<std::string>;
    // `First` is the result of the first run and `Later` that of the following ones. In
    // "reinstalled" the first run makes "1 1"; then the marker is gone, so the key store is
    // cleared and the device gets key 2, while the block store still returns 1 for the account: "2
    // 1".
    const struct {
        const char* Name;
        bool IsUpgrade, QuitsInTheQueue, HasStores;
        // These methods fail only during the first run. With "read" refused that run stops before
        // it stores a key, so the second one makes "2 2".
        Refused FirstRefuses;
        bool Reinstalls;
        std::string First, Later;
    } cases[] = {
        {"fresh", false, false, true, {}, false, "1 1", "1 1"},
        {"upgrade", true, false, true, {}, false, "old old", "old old"},
        {"interrupted upgrade", true, true, true, {}, false, "old", "old old"},
        {"upgrade refused", true, false, true, {"write"}, false, "old old", "old old"},
        {"refused write", false, false, true, {"write"}, false, "1 1", "1 1"},
        {"refused read", false, false, true, {"read"}, false, "failed", "2 2"},
        {"refused clearing", false, false, true, {"deleteAll"}, false, "1 1", "1 1"},
        {"no native store", false, false, false, {}, false, "1 1", "1 1"},
        {"reinstalled", false, false, true, {}, true, "1 1", "2 1"},
    };
    for (const auto& test : cases) {
        SCOPED_TRACE(test.Name);
        engine::Preferences::DeleteAll();
        const auto phone = std::make_shared<Phone>();
        phone->HasStores = test.HasStores;
        phone->Refused = test.FirstRefuses;
        engine::Plugins::SetCurrent(phone);
        if (test.IsUpgrade) {
            // These are the names and the format that the preferences store uses for the prefix
            // "p-".
            engine::Preferences::SetString("p-device_instance_id", base::ToBase64("old"));
            engine::Preferences::SetString("p-account_key", base::ToBase64("old"));
        }
        EXPECT_EQ(Play("1", test.QuitsInTheQueue), test.First);
        phone->Refused.clear();
        // Only the preferences are lost with the app; the stores in `phone` keep their content.
        if (test.Reinstalls) engine::Preferences::DeleteAll();
        EXPECT_EQ(Play("2"), test.Later);
        // The second run may still move values between stores, so a third one checks that they
        // arrived.
        EXPECT_EQ(Play("3"), test.Later);
        phone->Refused = {"read"};
        // An unreadable store has to fail the run rather than lead to key 4. Without stores the
        // keychain reads the preferences and doesn't notice the refusal.
        EXPECT_EQ(Play("4"), test.HasStores ? "failed" : test.Later);
        phone->Refused.clear();
        // Shows that the failed run has changed nothing.
        EXPECT_EQ(Play("5"), test.Later);
        // If there is a secure store, no secrets may remain in the preferences.
        EXPECT_EQ(engine::Preferences::HasKey("p-account_key"), !test.HasStores);
        // The single entry is the account key, since the device key belongs in the key store.
        EXPECT_EQ(phone->Blocks.size(), test.HasStores ? 1u : 0u);
    }
    engine::Plugins::SetCurrent(nullptr);
    engine::Preferences::DeleteAll();
}

TEST(AndroidBlockStore, ReportsThePluginsErrorMessage) {
    const auto phone = std::make_shared<Phone>();
    phone->Refused = {"read"};
    engine::Plugins::SetCurrent(phone);
    const auto read = AndroidBlockStore::ReadAsync("key");
    // Both tasks exist before either is awaited, so the error of the read must not end up in the
    // write.
    const auto write = AndroidBlockStore::WriteAsync("key", "value");
    EXPECT_NO_THROW(write.Get());
    try {
        read.Get();
        ADD_FAILURE();
    } catch (const base::InvalidOperationError& error) {
        EXPECT_STREQ(error.what(), "no account");
    }
    // The workers still use the plugin after the first answer, so they have to finish before the
    // phone goes away.
    base::WorkerPool::WaitIdle();
    engine::Plugins::SetCurrent(nullptr);
}

}  // namespace
}  // namespace game
