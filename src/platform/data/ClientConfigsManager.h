#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "platform/assets/Presentables.h"
#include "platform/core/Manager.h"
#include "platform/data/TypedAssetBehaviorSubject.h"
#include "platform/statestore/StandardEntityConnector.h"
#include "platform/statestore/WithChanges.h"
#include "zek/assets/client_configs/client/client_configs.pb.h"

namespace platform {

/// A named set of settings for the client's screens and telemetry, stored as presentables.
/// Immutable: new data brings new objects.
class ClientConfig : public WithPresentablesContainer,
                     public IWithChanges<ClientConfig>,
                     public std::enable_shared_from_this<ClientConfig> {
public:
    using Asset = zek::assets::client_configs::client::ClientConfig;

    explicit ClientConfig(std::shared_ptr<const Asset> asset) : _asset(std::move(asset)) {}

    const std::string& ID() const { return _asset->i_d(); }
    /// Publishes this object once, since it never changes.
    base::Observable<std::shared_ptr<const ClientConfig>> Changed() const override;

protected:
    const PresentablesContainer* PresentablesContainerFrom() const override;

private:
    const std::shared_ptr<const Asset> _asset;
};

class ClientConfigsManager : public Manager {
public:
    using Configs = EntityState<std::string, ClientConfig>;

    explicit ClientConfigsManager(platform::Root& root) : Manager(root, "client_configs") {}

    void Init() override;
    base::Task<> Shut() override;

    Configs ClientConfigs() const { return _configs.Value(); }
    base::Observable<std::vector<std::shared_ptr<const ClientConfig>>> ClientConfigsAsObservable()
        const;

private:
    const base::BehaviorSubject<Configs> _configs;
    std::optional<TypedAssetBehaviorSubject<ClientConfig::Asset>> _clientConfigAssets;
    base::Subscription _subscription;
};

/// Connects the client configs to a member of a store's state:
///
///     const ClientConfigs connector(&State::ClientConfigs);
///     connector.RegisterForAddAll(store, manager.ClientConfigsAsObservable());
template <class TRootState>
class ClientConfigs : public StandardEntityConnector<TRootState, ClientConfig> {
public:
    explicit ClientConfigs(EntityState<std::string, ClientConfig> TRootState::*slice)
        : StandardEntityConnector<TRootState, ClientConfig>(
              slice, [](const ClientConfig& config) { return config.ID(); }) {}
};

}  // namespace platform
