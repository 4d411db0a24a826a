/*
 * Quits the game and opens pages of the system settings through the current device.
 */
#include "game/util/NorvuUtils.h"

#include "engine/core/World.h"
#include "engine/device/Device.h"
#include "engine/device/Log.h"

namespace game::NorvuUtils {

void ExitApplication() { engine::World::Current().Quit(); }

bool TryStartAndroidSettings(const std::string& action) {
    engine::Log::Information("[NorvuUtils] TryStartAndroidSettings: '" + action + "'");
    const auto& open = engine::Device::Current().OpenSettings;
    // `OpenSettings` may be unset, which counts as a failure to open the page.
    return open && open(action);
}

void GoToDeviceStorageSettings() {
    // The general page is tried only if the storage page fails, and the error is logged only if
    // both do.
    if (!TryStartAndroidSettings("android.settings.INTERNAL_STORAGE_SETTINGS") &&
        !TryStartAndroidSettings("android.settings.SETTINGS")) {
        engine::Log::Error("[NorvuUtils] Failed to open Android storage settings");
    }
}

}  // namespace game::NorvuUtils
