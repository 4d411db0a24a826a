/*
 * Picks the keychain for the platform and erases entries from it in two resets, of which the
 * larger runs the smaller first.
 */
#include "game/login/keychain/PrefStoreReset.h"

#include "engine/device/Device.h"
#include "engine/device/Preferences.h"
#include "game/login/keychain/NativeKeychain.h"
#include "platform/core/FileKeychain.h"

namespace game {

std::shared_ptr<platform::IKeychain> OpenKeychain(const std::string& playerPrefix) {
    // The prefix keeps the entries apart: with `p1-`, desktop uses the file
    // `trov-2-p1-keychain.json`, and other platforms pass `trov-2-p1-` to the native keychain.
    const std::string prefix = "trov-2-" + playerPrefix;
    const engine::Device& device = engine::Device::Current();
    if (device.Type == "Desktop") {
        return std::make_shared<platform::FileKeychain>(device.DataPath /
                                                        (prefix + "keychain.json"));
    }
    return std::make_shared<NativeKeychain>(prefix, true);
}

namespace PrefStoreReset {

base::Task<> ResetPlayer() {
    using enum platform::KeychainScope;
    const auto keychain = OpenKeychain();
    co_await keychain->Delete("account_key", Account);
    co_await keychain->Delete("device_key", Device);
    co_await keychain->Delete("device_instance_id", Device);
    engine::Preferences::Save();
}

base::Task<> ResetEverything() {
    co_await ResetPlayer();
    const auto keychain = OpenKeychain();
    co_await keychain->Delete("mx_refresh_token", platform::KeychainScope::Account);
    // On desktop the cast gives null, so there just the four entries named in these two functions
    // are deleted.
    if (auto* const native = dynamic_cast<NativeKeychain*>(keychain.get())) native->DeleteAll();
    engine::Preferences::DeleteAll();
    engine::Preferences::Save();
}

}  // namespace PrefStoreReset
}  // namespace game
