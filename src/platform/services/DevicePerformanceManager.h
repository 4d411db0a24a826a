#pragma once

#include <memory>
#include <optional>
#include <string>

#include "base/Observable.h"
#include "performance/assets/device_performance/common/device_performance.pb.h"
#include "performance/services/device_performance/game/v1/device_performance.client.h"
#include "platform/core/Manager.h"

namespace performance::assets::device_performance::common {

using PerformanceDatas =
    google::protobuf::RepeatedPtrField<zek::assets::providers::common::ProviderData>;

const std::string& GetProfileID(const DevicePerformanceProfile& profile,
                                bool isBatterySavingEnabled);
/// Returns the list for the given mode. If there is no list for battery saving, returns the
/// ordinary one.
const PerformanceDatas& GetPerformanceDatas(const DevicePerformanceProfile& profile,
                                            bool isBatterySavingEnabled);

/// Reads the first entry of the message's type. Returns false if there is none.
bool ReadPerformanceData(const PerformanceDatas& datas, google::protobuf::Message& message);

template <class T>
std::optional<T> TryGetPerformanceData(const DevicePerformanceProfile& profile,
                                       bool isBatterySavingEnabled = false) {
    std::optional<T> message(std::in_place);
    if (!ReadPerformanceData(GetPerformanceDatas(profile, isBatterySavingEnabled), *message)) {
        message.reset();
    }
    return message;
}

}  // namespace performance::assets::device_performance::common

namespace platform {

class IDevicePerformanceManagerSettingsProvider {
public:
    virtual ~IDevicePerformanceManagerSettingsProvider() = default;
    virtual bool IsBatterySavingEnabled() const = 0;
};

/// The server's recommendations for this device, as messages from which features read their
/// settings. Always returns those for the mode that the player has currently selected.
class DevicePerformanceProfileWithSettings {
public:
    using DevicePerformanceProfile =
        performance::assets::device_performance::common::DevicePerformanceProfile;
    using SettingsProviderPtr = std::shared_ptr<const IDevicePerformanceManagerSettingsProvider>;

    DevicePerformanceProfileWithSettings(DevicePerformanceProfile profile,
                                         SettingsProviderPtr settingsProvider)
        : Profile(std::move(profile)), SettingsProvider(std::move(settingsProvider)) {}

    const std::string& PeformanceProfileID() const {
        return GetProfileID(Profile, IsBatterySavingEnabled());
    }
    const performance::assets::device_performance::common::PerformanceDatas& PerformanceDatas()
        const {
        return GetPerformanceDatas(Profile, IsBatterySavingEnabled());
    }
    template <class T>
    std::optional<T> TryGetPerformanceData() const {
        return performance::assets::device_performance::common::TryGetPerformanceData<T>(
            Profile, IsBatterySavingEnabled());
    }

    const DevicePerformanceProfile Profile;
    const SettingsProviderPtr SettingsProvider;  ///< may be null

private:
    bool IsBatterySavingEnabled() const {
        return SettingsProvider && SettingsProvider->IsBatterySavingEnabled();
    }
};

/// Fetches the performance profile at each login. Main thread only.
class DevicePerformanceManager : public Manager, public LoginCallbacks {
public:
    using ProfilePtr = std::shared_ptr<const DevicePerformanceProfileWithSettings>;
    using SettingsProviderPtr = DevicePerformanceProfileWithSettings::SettingsProviderPtr;

    explicit DevicePerformanceManager(platform::Root& root);
    base::Task<> OnLogin() override;
    base::Task<> OnLogout() override { co_return; }

    /// Null until the first login. Published again when the player changes the mode.
    ProfilePtr PerformanceProfile() const { return _profile.Value(); }
    base::Observable<ProfilePtr> PerformanceProfileAsObservable() const { return _profile; }

    /// Sets the provider of the player's settings, which is used for profiles fetched from now on.
    /// Call this before the first login.
    void SetSettingsProvider(SettingsProviderPtr provider);
    /// Call this when the provider's settings have changed.
    void TriggerSettingChange() { _profile.OnNext(_profile.Value()); }

private:
    const performance::services::device_performance::game::v1::DevicePerformanceServiceClient
        _client;
    const base::BehaviorSubject<ProfilePtr> _profile;
    SettingsProviderPtr _settingsProvider;
};

}  // namespace platform
