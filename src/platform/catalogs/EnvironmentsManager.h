#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "platform/core/Manager.h"
#include "platform/data/TypedAssetBehaviorSubject.h"
#include "platform/statestore/WithChanges.h"
#include "trov/assets/environments/common/environments.pb.h"

namespace platform {

/// An arena. Only its availability can change, which may happen on any thread.
class Environment : public IWithChanges<Environment>,
                    public std::enable_shared_from_this<Environment> {
public:
    using Message = trov::assets::environments::common::Environment;

    Environment(std::shared_ptr<const Message> asset, bool isAvailable)
        : Asset(std::move(asset)), _isAvailable(isAvailable) {}

    const std::string& ID() const { return Asset->i_d(); }
    bool IsAvailable() const { return _isAvailable.Value(); }
    void SetAvailable(bool isAvailable) const { _isAvailable.SetValue(isAvailable); }
    base::Observable<std::shared_ptr<const Environment>> Changed() const override;

    const std::shared_ptr<const Message> Asset;

private:
    const base::BehaviorSubject<bool> _isAvailable;
};

/// Provides the arenas, and determines which of them must be on the device for fights between
/// players.
class EnvironmentsManager : public Manager {
public:
    using Environments = EntityState<std::string, Environment>;
    using EnvironmentList = std::vector<EntityPtr<Environment>>;
    using Labels = std::vector<std::string>;
    using IsEnvironmentAvailable = std::function<base::Task<bool>(const Environment&)>;

    explicit EnvironmentsManager(platform::Root& root) : Manager(root, "environments") {}
    void Init() override;
    base::Task<> Shut() override;

    /// Like all observables and tasks here, this publishes nothing before the first data has
    /// loaded.
    base::Observable<Environments> EnvironmentMapAsObservable() const;
    base::Observable<EnvironmentList> EnvironmentsAsObservable() const;
    base::Task<Environments> GetEnvironments() const;
    /// Returns null for an unknown id. Throws before the first data has loaded.
    EntityPtr<Environment> TryGetEnvironment(const std::string& id) const;

    /// Publishes a new list only if other arenas are required, not if an arena has changed.
    base::Observable<EnvironmentList> RequiredForPvPEnvironmentsAsObservable() const;
    /// Publishes the content labels of the required arenas, followed by the extra ones, without
    /// duplicates.
    base::Observable<Labels> RequiredPvPLabelsAsObservable(Labels extra = {}) const;
    base::Task<Labels> RequiredPvPLabels(Labels extra = {}) const;

    // An arena counts as available until a refresh has asked the provider. Without a provider, all
    // arenas are available.
    EnvironmentList AvailableEnvironments() const { return WithAvailability(true); }
    EnvironmentList UnavailableEnvironments() const { return WithAvailability(false); }
    void SetAvailabilityProvider(IsEnvironmentAvailable provider);
    /// True if there are new arenas or a new provider since the last refresh.
    bool RefreshRequired() const { return _refreshRequired; }
    /// Does nothing if no refresh is required, unless `force` is true.
    base::Task<> RefreshAvailability(bool force = false);

private:
    EnvironmentList WithAvailability(bool isAvailable) const;

    const base::BehaviorSubject<std::optional<Environments>> _environments;
    const base::BehaviorSubject<IsEnvironmentAvailable> _availabilityProvider;
    bool _refreshRequired = true;
    std::optional<TypedAssetBehaviorSubject<Environment::Message>> _environmentAssets;
    base::Subscription _subscription;
};

}  // namespace platform
