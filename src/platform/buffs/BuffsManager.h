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

/// The player's active buffs and the config data about buffs; turns buff templates into instances,
/// by way of the providers that other features register in their `Init`.
class BuffsManager : public Manager, public LoginCallbacks, public IBuffTemplateResolver {
public:
    using ActiveBuffsPtr = std::shared_ptr<platform::ActiveBuffs>;
    using BuffInstance = zek::assets::buffs::common::BuffInstance;
    using BuffTemplate = zek::assets::buffs::common::BuffTemplate;
    using StackGroup = zek::assets::buffs::common::StackGroup;
    using Origin = zek::assets::buffs::common::Origin;
    using ActivatableBuffTemplatesContainer =
        zek::assets::buffs::common::ActivatableBuffTemplatesContainer;
    /// By id. An entry stays when the config data no longer has it.
    template <class T>
    using ConfigMap = std::shared_ptr<const std::map<std::string, std::shared_ptr<const T>>>;

    explicit BuffsManager(platform::Root& root);
    void Init() override;
    base::Task<> Shut() override;
    /// The last player's buffs stay until the next one's are there.
    base::Task<> OnLogin() override;
    base::Task<> OnLogout() override;
    platform::Logger& Logger() const override { return Manager::Logger(); }

    /// Asks the server. A newer set that was pushed meanwhile is kept.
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
    /// The templates that activatable containers name, by the id of their asset.
    const base::BehaviorSubject<ConfigMap<BuffTemplate>>& BuffTemplatesForActivatableTemplatesMap()
        const {
        return _templates;
    }
    /// The templates that are there, in the container's order.
    std::vector<std::shared_ptr<const BuffTemplate>>
    GetBuffTemplatesForActivatableBuffTemplatesContainer(
        const ActivatableBuffTemplatesContainer& container) const;

    // What registering and unregistering return is null or the error: of a code that is taken, or
    // of one that nobody registered.
    std::exception_ptr TryRegisterBuffProvider(const std::string& providerType,
                                               std::shared_ptr<const IBuffProvider> provider);
    std::exception_ptr TryRegisterTemplateSourceProvider(
        const std::string& providerType, std::shared_ptr<const ITemplateSourceProvider> provider);
    std::exception_ptr TryUnregisterBuffProvider(const std::string& providerType);
    std::exception_ptr TryUnregisterTemplateSourceProvider(const std::string& providerType);

    // Any thread.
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
    /// None if the group is dropped.
    std::optional<std::vector<BuffInstance>> Resolve(const BuffTemplateResolutionContext& context,
                                                     const Group& group, Errors& errors) const;

    const zek::services::buffs::game::v1::BuffsServiceClient _client;
    const base::BehaviorSubject<ActiveBuffsPtr> _activeBuffs;
    /// Requests and pushes in one order; what is older than the published set is dropped.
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

    mutable std::shared_mutex _lock;  // for the registries; free while a provider runs
    Registry<IBuffProvider> _buffProviders;
    Registry<ITemplateSourceProvider> _sourceProviders;
    mutable BuffTemplateSourcesCache _sources;

    base::DisposableCollection _subscriptions;
};

}  // namespace platform
