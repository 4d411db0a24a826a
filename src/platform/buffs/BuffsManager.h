#pragma once

#include <map>
#include <memory>
#include <optional>
#include <shared_mutex>
#include <string>

#include "base/DisposableCollection.h"
#include "platform/buffs/ActiveBuffs.h"
#include "platform/buffs/BuffTemplateSources.h"
#include "platform/buffs/IBuffProvider.h"
#include "platform/core/Manager.h"
#include "platform/data/TypedAssetBehaviorSubject.h"
#include "zek/services/buffs/game/v1/buffs.client.h"

namespace platform {

/// Provides the player's active buffs and the config data about buffs. Converts buff templates to
/// instances with the help of providers, which other features register in their `Init`.
class BuffsManager : public Manager, public LoginCallbacks, public IBuffTemplateResolver {
public:
    using ActiveBuffsPtr = std::shared_ptr<platform::ActiveBuffs>;
    using BuffInstance = zek::assets::buffs::common::BuffInstance;
    using BuffTemplate = zek::assets::buffs::common::BuffTemplate;
    using StackGroup = zek::assets::buffs::common::StackGroup;
    using Origin = zek::assets::buffs::common::Origin;
    using ActivatableBuffTemplatesContainer =
        zek::assets::buffs::common::ActivatableBuffTemplatesContainer;
    /// By id. Entries are kept when they disappear from the config data.
    template <class T>
    using ConfigMap = std::shared_ptr<const std::map<std::string, std::shared_ptr<const T>>>;

    explicit BuffsManager(platform::Root& root);
    void Init() override;
    base::Task<> Shut() override;
    /// The previous player's buffs stay until the next player's have arrived.
    base::Task<> OnLogin() override;
    base::Task<> OnLogout() override;
    platform::Logger& Logger() const override { return Manager::Logger(); }

    /// Requests the active buffs from the server. If a newer set is pushed meanwhile, that one is
    /// kept.
    base::Task<ActiveBuffsPtr> GetActiveBuffs();
    ActiveBuffsPtr ActiveBuffs() const { return _activeBuffs.Value(); }
    base::Observable<ActiveBuffsPtr> ActiveBuffsAsObservable() const { return _activeBuffs; }

    const base::BehaviorSubject<ConfigMap<StackGroup>>& StackGroupMap() const {
        return _stackGroups;
    }
    const base::BehaviorSubject<ConfigMap<Origin>>& OriginMap() const { return _origins; }
    const base::BehaviorSubject<ConfigMap<ActivatableBuffTemplatesContainer>>&
    ActivatableBuffTemplatesContainerMap() const {
        return _containers;
    }
    /// The templates to which activatable containers refer, by the id of their asset.
    const base::BehaviorSubject<ConfigMap<BuffTemplate>>& BuffTemplatesForActivatableTemplatesMap()
        const {
        return _templates;
    }
    /// Returns the container's templates that are available, in the container's order.
    std::vector<std::shared_ptr<const BuffTemplate>>
    GetBuffTemplatesForActivatableBuffTemplatesContainer(
        const ActivatableBuffTemplatesContainer& container) const;

    // The functions that register and unregister return null, or an error if the type is already
    // registered or isn't registered, respectively.
    std::exception_ptr TryRegisterBuffProvider(const std::string& providerType,
                                               std::shared_ptr<const IBuffProvider> provider);
    std::exception_ptr TryRegisterTemplateSourceProvider(
        const std::string& providerType, std::shared_ptr<const ITemplateSourceProvider> provider);
    std::exception_ptr TryUnregisterBuffProvider(const std::string& providerType);
    std::exception_ptr TryUnregisterTemplateSourceProvider(const std::string& providerType);

    // The following functions are thread-safe.
    using Templates = std::vector<const BuffTemplate*>;
    ResolvedBuffs ResolveBuffTemplatesToBuffInstances(BuffTemplateResolutionContext& context,
                                                      const Templates& buffTemplates) const;
    ResolvedBuffs ResolvePreviewBuffTemplatesToBuffInstances(
        BuffTemplateResolutionContext& context, BuffTemplateResolutionContext& proposed,
        const Templates& buffTemplates) const;
    Containers ResolveBuffTemplateContainerToBuffInstanceContainer(
        BuffTemplateResolutionContext& context,
        const BuffTemplatesContainer& buffTemplates) override;
    Containers ResolvePreviewBuffTemplateContainerToBuffInstanceContainer(
        BuffTemplateResolutionContext& context, BuffTemplateResolutionContext& proposed,
        const BuffTemplatesContainer& buffTemplates) override;

private:
    template <class Provider>
    using Registry = std::map<std::string, std::shared_ptr<const Provider>>;
    struct Group {
        std::string Type;
        Templates Members;
        std::shared_ptr<const IBuffProvider> Provider;
    };
    using Errors = std::vector<std::exception_ptr>;

    void Publish(std::shared_ptr<const platform::ActiveBuffs::Message> message);

    template <class Provider>
    std::shared_ptr<const Provider> FindProvider(const Registry<Provider>& registry,
                                                 const std::string& type) const;
    std::vector<Group> GroupTemplatesByBuffType(const Templates& buffTemplates) const;
    void GatherSourceRequirements(BuffTemplateResolutionContext& context,
                                  const std::vector<Group>& groups, Errors& errors) const;
    void FillSources(BuffTemplateResolutionContext& context, Errors& errors) const;
    /// Returns nullopt if the group can't be resolved and is dropped.
    std::optional<std::vector<BuffInstance>> Resolve(const BuffTemplateResolutionContext& context,
                                                     const Group& group, Errors& errors) const;

    const zek::services::buffs::game::v1::BuffsServiceClient _client;
    const base::BehaviorSubject<ActiveBuffsPtr> _activeBuffs;
    /// Requests and pushes are numbered in a common order. Results older than the published set are
    /// dropped.
    int _lastEvent = 0;
    int _published = 0;

    base::BehaviorSubject<ConfigMap<StackGroup>> _stackGroups;
    base::BehaviorSubject<ConfigMap<Origin>> _origins;
    base::BehaviorSubject<ConfigMap<ActivatableBuffTemplatesContainer>> _containers;
    base::BehaviorSubject<ConfigMap<BuffTemplate>> _templates;
    std::optional<TypedAssetBehaviorSubject<StackGroup>> _stackGroupAssets;
    std::optional<TypedAssetBehaviorSubject<Origin>> _originAssets;
    std::optional<TypedAssetBehaviorSubject<ActivatableBuffTemplatesContainer>> _containerAssets;
    std::optional<TypedAssetBehaviorSubject<BuffTemplate>> _templateAssets;

    mutable std::shared_mutex _lock;  // guards the registries; not held while a provider runs
    Registry<IBuffProvider> _buffProviders;
    Registry<ITemplateSourceProvider> _sourceProviders;
    mutable BuffTemplateSourcesCache _sources;

    base::DisposableCollection _subscriptions;
};

}  // namespace platform
