#include "game/platform/ZEKOnInit.h"

#include "engine/device/Preferences.h"
#include "platform/core/Root.h"
#include "platform/services/DevicePerformanceManager.h"

namespace game {
namespace {

/// The player's choice in the settings.
class NorvuPrefStorePerformanceSettings
    : public platform::IDevicePerformanceManagerSettingsProvider {
public:
    bool IsBatterySavingEnabled() const override {
        return engine::Preferences::GetInt("settings_battery_saver_on") != 0;
    }
};

void ZEKOnInit_DevicePerformance(platform::Root& root, base::DisposableCollection&) {
    root.MustGetManagerOfType<platform::DevicePerformanceManager>().SetSettingsProvider(
        std::make_shared<NorvuPrefStorePerformanceSettings>());
}

}  // namespace

std::span<const ZEKOnInit> ZEKOnInits() {
    static constexpr ZEKOnInit hooks[] = {
        ZEKOnInit_DevicePerformance,
    };
    return hooks;
}

}  // namespace game
