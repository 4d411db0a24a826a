#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "base/DisposableCollection.h"
#include "multiplayer/assets/ferrox/common/config.fwd.h"
#include "multiplayer/services/ferrox/game/v1/services.client.h"
#include "platform/core/Manager.h"
#include "platform/data/TypedAssetBehaviorSubject.h"

namespace modes {

/// A region of the relay on which duels are fought.
struct Region {
    std::string Name;
    /// The response time in milliseconds; 0 or less if it hasn't been measured.
    int32_t Ping = 0;

    bool operator==(const Region&) const = default;
};

/// The data that players need to meet on the relay. Main thread.
class FerroxManager : public platform::Manager {
public:
    using FerroxConfig = multiplayer::assets::ferrox::common::FerroxConfig;
    using ConfigPtr = std::shared_ptr<const FerroxConfig>;
    using RegionList = std::optional<std::vector<Region>>;

    explicit FerroxManager(platform::Root& root);
    void Init() override;
    base::Task<> Shut() override;

    /// Only clients with the same version can play with each other. Empty until the game has set
    /// it.
    const std::string& AppVersion() const { return _appVersion; }
    void SetAppVersion(std::string appVersion) { _appVersion = std::move(appVersion); }

    /// Empty if there is no config.
    std::string AppId() const;
    /// Null if there is no config.
    ConfigPtr Config() const { return _config.Value(); }
    base::Observable<ConfigPtr> ConfigObservable() const { return _config; }

    /// Has no value until the regions have been measured.
    RegionList Regions() const { return _regions.Value(); }
    base::Observable<RegionList> RegionsObservable() const { return _regions; }
    void SetRegions(std::vector<Region> regions) { _regions.OnNext(std::move(regions)); }

    /// Returns a new token. Each connection to the relay needs its own.
    base::Task<std::string> GetMultiplayerToken();

private:
    const multiplayer::services::ferrox::game::v1::FerroxServiceClient _client;
    std::optional<platform::TypedAssetBehaviorSubject<FerroxConfig>> _configAssets;
    std::string _appVersion;
    const base::BehaviorSubject<ConfigPtr> _config;
    const base::BehaviorSubject<RegionList> _regions;
    base::DisposableCollection _subs;
};

}  // namespace modes
