/*
 * Works out the state of each objective from its config, the server's state and, for
 * sub-objectives, the parent. `OnAsset`, `OnState` and `OnDeleted` only store their input;
 * `WorkOut` then computes the progress that observers see. A sub-objective reads its parent's
 * state and head position, so the parent has to be worked out first. Categories and groups mostly
 * pass on values from their config.
 */
#include "economy/objectives/ObjectiveWithState.h"

#include <algorithm>

#include "base/CompositeFormat.h"
#include "platform/assets/StandardPresentables.h"
#include "zek/assets/calltoaction/common/calltoaction.pb.h"
#include "zek/assets/objectives/client/objectives.pb.h"
#include "zek/assets/objectives/common/objectives.pb.h"
#include "zek/services/objectives/game/v1/objectives.pb.h"

namespace economy::objectives {

namespace {

// The state's value is the index, so the names must keep the order of the enum, and a new state
// needs a name here.
const char* NameOf(ObjectiveState state) {
    constexpr const char* names[] = {"Hidden", "Active", "Inactive", "Claimable", "Complete"};
    return names[static_cast<int>(state)];
}

}  // namespace

ObjectiveWithState::ObjectiveWithState(std::string id, std::weak_ptr<const ObjectivesById> all)
    : _id(std::move(id)), _all(std::move(all)) {}

std::string ObjectiveWithState::Category() const { return _asset ? _asset->category() : ""; }

std::string ObjectiveWithState::Group() const { return _asset ? _asset->group() : ""; }

std::string ObjectiveWithState::Title() const { return _asset ? Name(_asset->presentable()) : ""; }

std::string ObjectiveWithState::Icon() const { return _asset ? _asset->presentable().icon() : ""; }

ObjectiveWithState::CallToActionPtr ObjectiveWithState::CallToAction() const {
    if (!_asset || !_asset->has_call_to_action()) return nullptr;
    // Points at the message inside the asset but shares ownership of the whole asset, so the
    // result outlives a config update.
    return {_asset, &_asset->call_to_action()};
}

// A positive count from the server wins over the config: with 5 steps in the config, a server
// count of 3 gives 3 and a count of 0 gives 5.
int32_t ObjectiveWithState::NumSteps() const {
    if (_serverState && _serverState->num_steps() > 0) return _serverState->num_steps();
    return _asset ? _asset->num_steps() : 0;
}

base::Observable<bool> ObjectiveWithState::CanClaimAsObservable() const {
    return StateAsObservable().Select(
        [](ObjectiveState state) { return state == ObjectiveState::Claimable; });
}

std::vector<ObjectivePtr> ObjectiveWithState::SubObjectives() const {
    const auto all = _all.lock();
    // The map is held weakly; once it is gone, there are no sub-objectives to return.
    return all ? GetSubObjectives(*all, _id) : std::vector<ObjectivePtr>();
}

base::Observable<ObjectivePtr> ObjectiveWithState::Changed() const {
    return _progress.AsObservable()
        .Select([weak = weak_from_this()](const auto&) { return weak.lock(); })
        .WhereNotNull();
}

std::string ObjectiveWithState::ToString() const {
    return base::CompositeFormat("{0} - {1} - {2} ({3}/{4}) Rewards Count:{5}", Category(), Title(),
                                 NameOf(State()), CompletedSteps(), NumSteps(),
                                 _rewards ? _rewards->BrokerageEntries().size() : 0);
}

void ObjectiveWithState::OnAsset(AssetPtr asset, ObjectiveActivationMode mode) {
    // Stored before the early return, because the mode can change while the asset stays the same.
    _activationMode = mode;
    if (asset == _asset) return;
    _asset = std::move(asset);
    _rewards = std::make_shared<const BrokerageListAsset>(
        std::shared_ptr<const BrokerageListAsset::Message>(_asset, &_asset->rewards()));
}

void ObjectiveWithState::OnState(ServerStatePtr state) {
    _serverState = std::move(state);
    _isDeleted = false;
}

void ObjectiveWithState::OnDeleted() {
    _serverState = nullptr;
    // Keeps `StateNow` from showing the objective as active by config alone after the server has
    // deleted it. The next `OnState` lifts this.
    _isDeleted = true;
}

void ObjectiveWithState::WorkOut(bool isReady) {
    const int32_t completedSteps = _serverState ? _serverState->num_completed_steps() : 0;
    _progress.Set({completedSteps, NumSteps(), StateNow(isReady)});
    const auto all = _all.lock();
    // The head depends on the server states of the sub-objectives, not on their worked-out states.
    // Those server states must therefore be stored before the parent is worked out, while the
    // sub-objectives themselves can follow later.
    if (all && _asset && _asset->multi_objective().ordered()) _head = OrderedHeadPosition(*all);
}

ObjectiveState ObjectiveWithState::StateNow(bool isReady) const {
    if (!_asset) return ObjectiveState::Hidden;
    if (IsSubObjective()) {
        const auto all = _all.lock();
        return all ? SubObjectiveStateNow(*all) : ObjectiveState::Hidden;
    }
    if (_serverState) {
        // Complete is checked first, so it wins if the server sets both flags.
        if (_serverState->is_complete()) return ObjectiveState::Complete;
        return _serverState->is_claimable() ? ObjectiveState::Claimable : ObjectiveState::Active;
    }
    // Without a server state, an objective is active only if its config says so and its mode is
    // immediate.
    const bool needsNoServer =
        _asset->active() && _activationMode == ObjectiveActivationMode::Immediate;
    return isReady && needsNoServer && !_isDeleted ? ObjectiveState::Active
                                                   : ObjectiveState::Hidden;
}

ObjectiveState ObjectiveWithState::SubObjectiveStateNow(const ObjectivesById& all) const {
    const auto place = ObjectivesUtil::TrySplitSubObjectiveID(_id);
    if (!place) return ObjectiveState::Hidden;
    const auto found = all.find(place->first);
    if (found == all.end()) return ObjectiveState::Hidden;
    const ObjectiveWithState& parent = *found->second;
    if (!parent._asset || !parent._asset->has_multi_objective() ||
        parent.State() == ObjectiveState::Hidden) {
        return ObjectiveState::Hidden;
    }
    // The sub-objective's own server state comes before anything derived from the parent, so a
    // claimable one stays claimable even when the parent is complete.
    if (_serverState && _serverState->is_complete()) return ObjectiveState::Complete;
    if (_serverState && _serverState->is_claimable()) return ObjectiveState::Claimable;
    // A parent with 0 steps isn't taken as fulfilled, so its sub-objectives don't turn complete
    // for that reason.
    if (parent.State() == ObjectiveState::Complete ||
        (parent.NumSteps() > 0 && parent.IsFulfilled())) {
        return ObjectiveState::Complete;
    }
    const int32_t position = place->second;
    if (!parent._asset->multi_objective().ordered() || position == parent._head) {
        return ObjectiveState::Active;
    }
    // With a head of 2, positions 0 and 1 are complete, 2 is active and 3 is inactive, unless the
    // server state has already decided.
    return position < parent._head ? ObjectiveState::Complete : ObjectiveState::Inactive;
}

int32_t ObjectiveWithState::OrderedHeadPosition(const ObjectivesById& all) const {
    const int32_t count = _asset->multi_objective().sub_objective_i_ds_size();
    // Starts at the completed steps and moves past each following sub-objective that is claimable
    // or complete. With 4 sub-objectives, 1 completed step, position 1 claimable and position 2 in
    // progress, the head is 2. If all are done, it is 4, which is no sub-objective's position.
    int32_t head = CompletedSteps();
    while (head < count) {
        const auto link = all.find(ObjectivesUtil::MakeSubObjectiveID(_id, head));
        if (link == all.end() || !link->second->_serverState) break;
        const auto& state = *link->second->_serverState;
        if (!state.is_claimable() && !state.is_complete()) break;
        ++head;
    }
    return head;
}

const platform::WithPresentablesContainer::PresentablesContainer*
ObjectiveWithState::PresentablesContainerFrom() const {
    return _asset ? &_asset->presentables() : nullptr;
}

std::vector<ObjectivePtr> GetSubObjectives(const ObjectivesById& all, const std::string& id) {
    const std::string prefix = id + ObjectivesUtil::SubObjectiveKeySeparator;
    std::vector<std::pair<int32_t, ObjectivePtr>> found;
    // The map is sorted by id, so all ids with the prefix follow each other and the loop can stop
    // at the first other one.
    for (auto one = all.lower_bound(prefix); one != all.end() && one->first.starts_with(prefix);
         ++one) {
        const auto place = ObjectivesUtil::TrySplitSubObjectiveID(one->first);
        if (place) found.emplace_back(place->second, one->second);
    }
    // The map sorts positions as text, which puts 10 before 2, so they are sorted again as
    // numbers.
    std::ranges::stable_sort(found, {}, &std::pair<int32_t, ObjectivePtr>::first);
    std::vector<ObjectivePtr> objectives;
    for (auto& [position, objective] : found) objectives.push_back(std::move(objective));
    return objectives;
}

// Categories read `Asset` without a check, so it must be set before any of these methods is
// called.
const std::string& Category::ID() const { return Asset->name(); }

std::string Category::Name() const {
    return zek::assets::presentables::common::presentables::Name(Asset->presentable());
}

int32_t Category::Order() const { return Asset->order(); }

std::vector<std::string> Category::Tags() const {
    return {Asset->tags().begin(), Asset->tags().end()};
}

ObjectiveActivationMode Category::ActivationMode() const {
    return ObjectivesUtil::GetActivationMode(Asset->activation().mode());
}

const platform::WithPresentablesContainer::PresentablesContainer*
Category::PresentablesContainerFrom() const {
    return &Asset->presentables();
}

const std::string& GroupWithState::ID() const { return Asset->name(); }

const std::string& GroupWithState::Category() const { return Asset->category(); }

std::string GroupWithState::Name() const {
    return zek::assets::presentables::common::presentables::Name(Asset->presentable());
}

base::Observable<GroupPtr> GroupWithState::Changed() const {
    // Captures a weak pointer, so that a subscription doesn't keep the group alive; nothing is
    // emitted once the group is gone.
    return _objectives.Select([weak = weak_from_this()](const auto&) { return weak.lock(); })
        .WhereNotNull();
}

ObjectiveNotificaton::ObjectiveNotificaton(ObjectivePtr objective)
    : ID([] {
          // The counter is shared by all notifications and outlives them, so ids start at 1 and
          // aren't reused when a notification is destroyed.
          static int32_t last = 0;
          return ++last;
      }()),
      Objective(std::move(objective)) {}

}  // namespace economy::objectives
