#include "platform/services/DevicePerformanceManager.h"

#include "performance/services/device_performance/game/v1/device_performance.pb.h"
#include "platform/assets/Any.h"
#include "platform/core/Root.h"
#include "zek/assets/proto2any/common/any.pb.h"

namespace performance::assets::device_performance::common {

const std::string& GetProfileID(const DevicePerformanceProfile& profile,
                                bool isBatterySavingEnabled) {
    const std::string& saving = profile.battery_saving_profile_i_d();
    return isBatterySavingEnabled && !saving.empty() ? saving : profile.profile_i_d();
}

const PerformanceDatas& GetPerformanceDatas(const DevicePerformanceProfile& profile,
                                            bool isBatterySavingEnabled) {
    const PerformanceDatas& saving = profile.battery_saving_performance_data();
    return isBatterySavingEnabled && !saving.empty() ? saving : profile.performance_data();
}

bool ReadPerformanceData(const PerformanceDatas& datas, google::protobuf::Message& message) {
    for (const auto& entry : datas) {
        const auto& data = entry.type_data().data();
        if (!Is(data, *message.GetDescriptor())) continue;
        try {
            Read(data, message);
            return true;
        } catch (const base::FormatError&) {
            // Treat a malformed entry like one of another type.
        }
    }
    return false;
}

}  // namespace performance::assets::device_performance::common

namespace platform {

DevicePerformanceManager::DevicePerformanceManager(platform::Root& root)
    : Manager(root, "device_performance"), _client{root.CallInvoker()} {}

base::Task<> DevicePerformanceManager::OnLogin() {
    const auto hold = Hold();
    auto response = co_await _client.GetPerformanceProfile({});
    if (!response.has_profile()) co_return;
    _profile.OnNext(std::make_shared<const DevicePerformanceProfileWithSettings>(
        std::move(*response.mutable_profile()), _settingsProvider));
}

void DevicePerformanceManager::SetSettingsProvider(SettingsProviderPtr provider) {
    if (provider == _settingsProvider) return;
    _settingsProvider = std::move(provider);
    TriggerSettingChange();
}

}  // namespace platform
