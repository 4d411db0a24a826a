/*
 * Keeps the player's active buffs and the buff config data up to date and publishes both through
 * subjects. Active buffs come from requests and from pushed notifications; both pass through
 * `Publish`, which wraps the message and disposes the set before it. Config assets are merged into
 * maps that are replaced and never changed in place. Which templates are loaded follows from the
 * ids in the known containers.
 */
#include "platform/buffs/BuffsManager.h"

#include <set>

#include "base/Clock.h"
#include "platform/buffs/BuffsErrors.h"
#include "platform/core/ClockManager.h"
#include "platform/notifications/NotificationsManager.h"
#include "zek/services/buffs/game/v1/buffs.pb.h"

namespace platform {

namespace {

/// Adds the assets to the map, replacing those with the same ids, and publishes the new map.
template <class T, class Assets, class IdOf>
void AddOrReplace(const base::BehaviorSubject<BuffsManager::ConfigMap<T>>& subject,
                  const Assets& assets, IdOf idOf) {
    // The map is copied, so a reader who holds the previous one can go on using it.
    auto map = std::make_shared<std::map<std::string, std::shared_ptr<const T>>>(*subject.Value());
    for (const TypedAsset<T>& asset : assets) (*map)[idOf(asset)] = asset.Value;
    subject.OnNext(std::move(map));
}

// The subjects start with an empty map and not with null, since `AddOrReplace` and the lookups
// dereference the value unchecked.
template <class T>
BuffsManager::ConfigMap<T> EmptyMap() {
    return std::make_shared<const std::map<std::string, std::shared_ptr<const T>>>();
}

constexpr auto OwnId = [](const auto& asset) { return asset.Value->i_d(); };

}  // namespace

BuffsManager::BuffsManager(platform::Root& root)
    : Manager(root, "buffs"),
      _client{root.CallInvoker()},
      _stackGroups(EmptyMap<StackGroup>()),
      _origins(EmptyMap<Origin>()),
      _containers(EmptyMap<ActivatableBuffTemplatesContainer>()),
      _templates(EmptyMap<BuffTemplate>()) {
    // From here on there is always a current set, even before the first login.
    Publish(std::make_shared<platform::ActiveBuffs::Message>());
}

void BuffsManager::Init() {
    RegisterBuffsExceptions(Root());
    // Without this manager there are no pushes, and the buffs change only through
    // `GetActiveBuffs`.
    if (auto* const notifications = Root().GetManagerOfType<NotificationsManager>()) {
        _subscriptions.Add(notifications->ObserveNotification<platform::ActiveBuffs::Message>()
                               .ObserveOnMainThread()
                               .Subscribe([this](const platform::ActiveBuffs::Message& message) {
                                   // A push counts as published at once, so the response to any
                                   // request sent before it has a lower number and is dropped.
                                   _published = ++_lastEvent;
                                   Publish(
                                       std::make_shared<platform::ActiveBuffs::Message>(message));
                               }));
    }
    _stackGroupAssets.emplace(*this);
    _subscriptions.Add(_stackGroupAssets->All().Subscribe(
        [this](const auto& assets) { AddOrReplace(_stackGroups, assets, OwnId); }));
    _originAssets.emplace(*this);
    _subscriptions.Add(_originAssets->All().Subscribe(
        [this](const auto& assets) { AddOrReplace(_origins, assets, OwnId); }));
    _containerAssets.emplace(*this);
    // This must exist before the subscription to `_containers` below, which filters it as soon as
    // ids arrive.
    _templateAssets.emplace(*this);
    _subscriptions.Add(_containerAssets->All().Subscribe(
        [this](const auto& assets) { AddOrReplace(_containers, assets, OwnId); }));

    // The set is sorted and free of duplicates: containers with b, a and with b, c give a, b, c.
    // New container data with the same ids therefore doesn't restart the filter.
    const auto idsOf = [](const ConfigMap<ActivatableBuffTemplatesContainer>& containers) {
        std::set<std::string> ids;
        for (const auto& [id, container] : *containers) {
            ids.insert(container->template_i_ds().begin(), container->template_i_ds().end());
        }
        return ids;
    };
    _subscriptions.Add(_containers.Select(idsOf)
                           .DistinctUntilChanged()
                           .SelectSwitch([this](const std::set<std::string>& ids) {
                               return _templateAssets->Filter(
                                   [ids](const AssetId& id) { return ids.contains(id.Id()); });
                           })
                           .Subscribe([this](const auto& assets) {
                               // The key is the id of the asset, because that is what the filter
                               // above compares with the containers' ids.
                               AddOrReplace(_templates, assets,
                                            [](const auto& asset) { return asset.Id.Id(); });
                           }));
}

base::Task<> BuffsManager::Shut() {
    // Subscriptions end first, so that no push publishes another set after the current one is
    // disposed.
    _subscriptions.Clear();
    ActiveBuffs()->Dispose();
    const std::unique_lock guard(_lock);
    _buffProviders.clear();
    _sourceProviders.clear();
    co_return;
}

base::Task<> BuffsManager::OnLogin() { co_await GetActiveBuffs(); }

base::Task<> BuffsManager::OnLogout() {
    _published = ++_lastEvent;  // pending requests aren't for the next player
    co_return;
}

base::Task<BuffsManager::ActiveBuffsPtr> BuffsManager::GetActiveBuffs() {
    const auto hold = Hold();
    // The number is taken before waiting, so it reflects when the request was sent. If request 1
    // is overtaken by push 2, `_published` is 2 when the response arrives, and 1 > 2 fails.
    const int request = ++_lastEvent;
    auto response =
        co_await _client.GetActiveBuffs(zek::services::buffs::game::v1::GetActiveBuffsRequest());
    if (request > _published) {
        _published = request;
        Publish(std::make_shared<platform::ActiveBuffs::Message>(
            std::move(*response.mutable_active_buffs())));
    }
    // This is the current set, which may be a newer one than the response contained.
    co_return ActiveBuffs();
}

void BuffsManager::Publish(std::shared_ptr<const platform::ActiveBuffs::Message> message) {
    platform::ActiveBuffs::Surroundings surroundings;
    surroundings.Now = [clock = Root().GetManagerOfType<ClockManager>()] {
        return clock ? clock->ServerNow() : base::Clock::Now();
    };
    surroundings.Limit = [groups = _stackGroups](const std::string& id) -> uint32_t {
        const auto map = groups.Value();
        const auto group = map->find(id);
        // An unknown group gives 0, a known one at least 1: a `stack_count` of 0 becomes 1, and 5
        // stays 5.
        return group == map->end() ? 0 : std::max(group->second->stack_count(), 1u);
    };
    if (auto* const player = Root().GetManagerOfType<ILocalEntityProvider>()) {
        surroundings.EntityID = player->LocalEntityID();
    }
    // The old set must be fetched before `OnNext` replaces it. It's disposed only afterwards, when
    // the new set is already in place.
    const ActiveBuffsPtr previous = ActiveBuffs();
    _activeBuffs.OnNext(
        std::make_shared<platform::ActiveBuffs>(std::move(surroundings), std::move(message)));
    if (previous) previous->Dispose();
}

std::vector<std::shared_ptr<const BuffsManager::BuffTemplate>>
BuffsManager::GetBuffTemplatesForActivatableBuffTemplatesContainer(
    const ActivatableBuffTemplatesContainer& container) const {
    // Holding the map keeps it alive and consistent during the loop, even if a new one is
    // published. The templates found are shared, so they outlive it.
    const auto templates = _templates.Value();
    std::vector<std::shared_ptr<const BuffTemplate>> found;
    for (const std::string& id : container.template_i_ds()) {
        const auto buff = templates->find(id);
        if (buff != templates->end()) found.push_back(buff->second);
    }
    return found;
}

}  // namespace platform
