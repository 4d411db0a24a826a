/*
 * Merges the config data and the server's states into one set of objectives and tells observers
 * about the result. Assets arrive through the subscriptions made in Init and lead to ApplyConfig,
 * which updates the objectives, recomputes them with WorkOutAll and then calls Publish. Computing
 * and notifying are separate passes, so that no new progress is announced before the whole set has
 * been recomputed. Observers may call back into the manager while they are being notified, so the
 * publishing methods read shared state again or work on copies.
 */
#include "economy/objectives/ObjectivesManager.h"

#include <algorithm>

#include "base/Culture.h"
#include "economy/brokerage/BrokeragePresentationManager.h"
#include "platform/core/Root.h"
#include "platform/localization/ClientStringsManager.h"
#include "zek/assets/objectives/client/objectives.pb.h"
#include "zek/assets/objectives/common/objectives.pb.h"
#include "zek/services/objectives/game/v1/objectives.pb.h"

namespace economy::objectives {

using namespace zek::services::objectives::game::v1;
using Progress = ObjectiveWithState::Progress;

ObjectivesManager::ObjectivesManager(platform::Root& root)
    : Manager(root, "objectives"),
      _client{root.CallInvoker()},
      _ends(root, [this](const std::vector<std::string>& ids) { FetchEnded(ids); }) {}

void ObjectivesManager::Init() {
    // Leaves areAll at false, so that objectives which the push doesn't mention keep their states.
    _feed.Follow<ObjectivesUpdate>(
        [this](const ObjectivesUpdate& push) { OnStates(push.objective_states()); });
    _feed.Follow<DeletedObjectives>(
        [this](const DeletedObjectives& push) { OnDeleted(push.objective_i_ds()); });
    if (auto* const presentation = Root().GetManagerOfType<BrokeragePresentationManager>()) {
        presentation->RegisterBrokeragePresentationProvider(ObjectiveBrokerType, *this);
        presentation->RegisterBrokeragePresentationProvider(ObjectiveCompleteBrokerType, *this);
    }
    _categoryAssets.emplace(*this);
    _groupAssets.emplace(*this);
    _objectiveAssets.emplace(*this);
    // Categories and objectives may arrive in either order: both handlers end in ApplyConfig,
    // which does nothing until both are there.
    _subs.Add(_categoryAssets->AllValues().Subscribe(
        [this](const CategoryAssets::Values& assets) { OnCategories(assets); }));
    _subs.Add(_groupAssets->AllValues().Subscribe(
        [this](const GroupAssets::Values& assets) { OnGroups(assets); }));
    _subs.Add(_objectiveAssets->AllValues().Subscribe([this](const auto& assets) {
        _config = assets;
        ApplyConfig();
    }));
}

base::Task<> ObjectivesManager::Shut() {
    _feed.End();
    _subs.Clear();
    if (auto* const presentation = Root().GetManagerOfType<BrokeragePresentationManager>()) {
        // The provider is the only argument, so this one call stands for both registrations made
        // in Init.
        presentation->UnregisterBrokeragePresentationProvider(*this);
    }
    co_return;
}

void ObjectivesManager::OnCategories(const CategoryAssets::Values& assets) {
    // An empty list leaves the earlier categories in place.
    if (assets.empty()) return;
    _categoryMap.clear();
    for (const auto& asset : assets) _categoryMap[asset->name()] = asset;
    // A category that has left the config takes its refresh time with it.
    std::erase_if(_nextIssueByCategory,
                  [this](const auto& next) { return !_categoryMap.contains(next.first); });
    PublishCategories();
    ApplyConfig();
}

void ObjectivesManager::PublishCategories() {
    CategoryList categories;
    std::vector<std::string> names;
    const auto known = platform::ById(*_categories.Latest(), [](const auto& c) { return c.ID(); });
    for (const auto& [id, asset] : _categoryMap) {
        const auto found = _nextIssueByCategory.find(id);
        const auto next =
            found == _nextIssueByCategory.end() ? std::optional<base::UtcTime>() : found->second;
        auto category = known.Find(id);
        // A category keeps its published object while its asset and refresh time are unchanged.
        // Assets are compared by pointer, so a reloaded asset gives a new object even if its
        // content is equal.
        if (!category || category->Asset != asset || category->NextRefreshAt != next) {
            category = std::make_shared<const Category>(asset, next);
        }
        names.push_back(category->Name());
        categories.push_back(std::move(category));
    }
    // The position in the sorted names serves as the second sort key. With B (order 1), A (order
    // 1) and C (order 0), the names sort to A, B, C, the keys are (1, 1), (1, 0) and (0, 2), and
    // the result is C, A, B. Categories with equal order and name get equal keys and stay sorted
    // by id.
    base::SortTexts(names);
    std::ranges::stable_sort(categories, {}, [&names](const CategoryPtr& category) {
        return std::pair(category->Order(), std::ranges::find(names, category->Name()));
    });
    _categories.SetValue(std::move(categories));
}

void ObjectivesManager::OnGroups(const GroupAssets::Values& assets) {
    for (const auto& asset : assets) {
        auto& group = _groupMap[asset->name()];
        // A replaced group is a new object with no objectives yet. Groups that are absent from the
        // assets are not removed here.
        if (!group || group->Asset != asset) group = std::make_shared<GroupWithState>(asset);
    }
    GroupList groups;
    for (const auto& [id, group] : _groupMap) groups.push_back(group);
    // Fills new groups before the list that contains them is published.
    FillGroups();
    _groups.SetValue(std::move(groups));
}

void ObjectivesManager::ApplyConfig() {
    if (_config.empty() || _categoryMap.empty()) return;
    ObjectivesByCategory byCategory;
    for (const auto& asset : _config) {
        const auto id =
            ObjectivesUtil::MakeObjectiveID(asset->category(), asset->group(), asset->name());
        // Comes before the category check, so that TryGetObjective finds the objective even while
        // its category is unknown.
        ObjectiveWithState& objective = GetOrCreate(id);
        const auto category = _categoryMap.find(asset->category());
        if (category == _categoryMap.end()) continue;
        objective.OnAsset(asset,
                          ObjectivesUtil::GetActivationMode(category->second->activation().mode()));
        if (!objective.IsSubObjective()) {
            byCategory[asset->category()].push_back(objective.shared_from_this());
        }
    }
    _byCategory.OnNext(std::move(byCategory));
    WorkOutAll();
    Publish();
}

ObjectiveWithState& ObjectivesManager::GetOrCreate(const std::string& id) {
    auto& objective = (*_objectives)[id];
    // The map owns the objective, which holds only a weak pointer back to the map, so there is no
    // ownership cycle.
    if (!objective) objective = std::make_shared<ObjectiveWithState>(id, _objectives);
    return *objective;
}

ObjectivePtr ObjectivesManager::TryGetObjective(const std::string& id) const {
    const auto found = _objectives->find(id);
    return found == _objectives->end() ? nullptr : found->second;
}

bool ObjectivesManager::CanBeReady() const {
    return _hasStates && !_config.empty() && !_categoryMap.empty();
}

void ObjectivesManager::WorkOutAll() {
    // The map's order puts a parent before its sub-objectives, as WorkOut requires: "c/0" sorts
    // before "c/0#5".
    for (const auto& [id, objective] : *_objectives) objective->WorkOut(CanBeReady());
}

void ObjectivesManager::WorkOutChainsOf(const std::set<std::string>& ids) {
    const std::string separator(1, ObjectivesUtil::SubObjectiveKeySeparator);
    std::set<std::string> parents;
    // "c/0#5" gives "c/0". An id without a separator gives itself, because substr accepts npos as
    // the length. The set makes sure that a chain with several changed links is recomputed once.
    for (const std::string& id : ids) parents.insert(id.substr(0, id.find(separator)));
    for (const std::string& parent : parents) {
        const auto own = _objectives->find(parent);
        if (own != _objectives->end()) own->second->WorkOut(CanBeReady());
        // The prefix includes the separator, so the links of "c/1" don't take in "c/10". Starting
        // at the lower bound avoids a walk over all objectives.
        for (auto link = _objectives->lower_bound(parent + separator);
             link != _objectives->end() && link->first.starts_with(parent + separator); ++link) {
            link->second->WorkOut(CanBeReady());
        }
    }
}

void ObjectivesManager::Publish() {
    for (const auto& [id, objective] : *_objectives) objective->Publish();
    // While loading, there is nothing to announce. If the manager was ready and no longer can be,
    // it goes on and publishes an empty list.
    if (!CanBeReady() && !IsReady() && _visible.Latest()->empty()) return;
    ObjectiveList visible;
    for (const auto& [id, objective] : *_objectives) {
        if (CanBeReady() && objective->State() != ObjectiveState::Hidden) {
            visible.push_back(objective);
        }
    }
    _visible.OnNext(std::move(visible));
    // Observers may have changed everything in the meantime, for example by logging out. Hence read
    // the latest values again.
    FillGroups();
    _canClaimAll.SetValue(std::ranges::any_of(*_visible.Latest(), &ObjectiveWithState::CanClaim));
    // Comes last, so that observers of readiness find the list, the groups and the claim flag
    // already updated.
    _isReady.SetValue(CanBeReady());
}

void ObjectivesManager::FillGroups() {
    const auto visible = _visible.Latest();
    std::map<std::string, ObjectiveList> lists;
    for (const ObjectivePtr& objective : *visible) {
        lists[objective->Group()].push_back(objective);
    }
    // Iterates over a copy, because an observer of SetObjectives may change the group map. The
    // copy also keeps the groups alive.
    for (const auto& [id, group] : std::map(_groupMap)) {
        // An observer has caused the groups to be filled again.
        if (_visible.Latest() != visible) return;
        // A group without visible objectives gets an empty list here, which clears what it held
        // before.
        group->SetObjectives(std::move(lists[id]));
    }
}

base::Task<std::optional<PresentationEntries>> ObjectivesManager::TryGetPresentationEntry(
    BrokerageEntryPtr entry, double quantity) {
    const auto& strings = platform::ClientStringsManager::Get();
    if (entry->Type() == ObjectiveBrokerType) {
        const auto objective = TryGetObjective(entry->ID());
        if (!objective) co_return std::nullopt;
        const std::string icon = objective->Icon();
        co_return PresentationEntries{std::make_shared<StandardPresentationEntry>(
            entry, icon.empty() ? DefaultObjectiveIcon : icon, quantity,
            strings.GetStringForID(objective->Title()))};
    }
    // Completed objectives have a presentation only if the setting is on; otherwise they end in
    // nullopt like unknown types.
    if (entry->Type() == ObjectiveCompleteBrokerType && ShowObjectiveCompletePresentable) {
        co_return PresentationEntries{std::make_shared<StandardPresentationEntry>(
            entry, DefaultObjectiveCompleteIcon, quantity,
            strings.GetStringForID(DefaultObjectiveCompleteTitle),
            strings.GetStringForID(DefaultObjectiveCompleteDescription))};
    }
    co_return std::nullopt;
}

}  // namespace economy::objectives
