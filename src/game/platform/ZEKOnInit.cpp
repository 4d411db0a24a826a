/*
 * Holds the hooks that connect the performance settings and the telemetry configuration to the
 * platform's client. One hands the client an object that it can ask about battery saving; the
 * other listens for configurations and copies two flags into UIPerformanceManager. ZEKOnInits
 * lists them in the order in which callers get them.
 */
#include "game/platform/ZEKOnInit.h"

#include <algorithm>

#include "engine/device/Preferences.h"
#include "game/diagnostics/UIPerformanceManager.h"
#include "platform/core/Root.h"
#include "platform/data/ClientConfigsManager.h"
#include "platform/services/DevicePerformanceManager.h"
#include "trov/assets/client_telemetry/client/telemetry_config.pb.h"

namespace game {
namespace {

/// The player's choice in the settings.
class NorvuPrefStorePerformanceSettings
    : public platform::IDevicePerformanceManagerSettingsProvider {
public:
    bool IsBatterySavingEnabled() const override {
        // The preference is read at each call, so a changed setting counts without a new provider.
        // Any value but 0 means on.
        return engine::Preferences::GetInt("settings_battery_saver_on") != 0;
    }
};

void ZEKOnInit_DevicePerformance(platform::Root& root, base::DisposableCollection&) {
    root.MustGetManagerOfType<platform::DevicePerformanceManager>().SetSettingsProvider(
        std::make_shared<NorvuPrefStorePerformanceSettings>());
}

void ZEKOnInit_TelemetryConfig(platform::Root& root, base::DisposableCollection& subs) {
    using trov::assets::client_telemetry::client::TelemetryConfig;
    using Configs = std::vector<std::shared_ptr<const platform::ClientConfig>>;
    // The flags are static, and observing on the main thread keeps these writes to them on that
    // thread.
    subs.Add(root.MustGetManagerOfType<platform::ClientConfigsManager>()
                 .ClientConfigsAsObservable()
                 .ObserveOnMainThread()
                 .Subscribe([](const Configs& configs) {
                     const auto found = std::ranges::find(
                         configs, "telemetry", [](const auto& config) { return config->ID(); });
                     // A list without this entry, or an entry without the UI performance part,
                     // leaves both flags at their last values instead of switching them off.
                     if (found == configs.end()) return;
                     const auto config = (*found)->TryGetPresentable<TelemetryConfig>();
                     if (!config || !config->has_ui_performance()) return;
                     UIPerformanceManager::Enabled = config->ui_performance().enabled();
                     UIPerformanceManager::PerfStatsEnabled =
                         config->ui_performance().perf_stats_enabled();
                 }));
}

}  // namespace

std::span<const ZEKOnInit> ZEKOnInits() {
    // Needs static storage because the returned span only points to the array.
    static constexpr ZEKOnInit hooks[] = {
        ZEKOnInit_DevicePerformance,
        ZEKOnInit_TelemetryConfig,
    };
    return hooks;
}

}  // namespace game
