/*
 * Clears a player's stored identity from a file-backed keychain and, for the full reset, the
 * engine preferences as well, with the wider reset built on the narrower one.
 */
#include "game/startup/PrefStoreReset.h"

#include "engine/device/Device.h"
#include "engine/device/Preferences.h"
#include "platform/core/FileKeychain.h"

namespace game {

std::shared_ptr<platform::IKeychain> OpenKeychain(const std::string& playerPrefix) {
    return std::make_shared<platform::FileKeychain>(engine::Device::Current().DataPath /
                                                    ("trov-2-" + playerPrefix + "keychain.json"));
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
    engine::Preferences::DeleteAll();
    // Saving again is needed because the save inside ResetPlayer ran before DeleteAll, so it
    // couldn't include the cleared preferences.
    engine::Preferences::Save();
}

}  // namespace PrefStoreReset
}  // namespace game
