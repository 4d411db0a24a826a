/*
 * Joins a mission's definition with the player's state and serves both through getters and
 * observables. OnAsset builds _config and publishes it at once, while OnState, OnOverrides and
 * ForgetState set _state through Apply and leave the notification to Publish. Either half may
 * arrive first: OnAsset feeds an earlier state to the new map, and Apply skips a map that isn't
 * there yet. Getters fall back to default messages while a half is missing.
 */
#include "missions/state/MissionWithState.h"

#include "base/ObservableExtensions.h"
#include "missions/assets/missions/common/encounters/overrides.pb.h"
#include "missions/assets/missions/common/mission_map.pb.h"
#include "missions/services/missions/game/v1/mission.pb.h"
#include "missions/state/MissionMessages.h"
#include "platform/data/AssetManager.h"

namespace missions {

using namespace services::missions::game::v1::ProgressStateUtils;
using services::missions::game::v1::PROGRESS_STATE_COMPLETE;

namespace {

// The inner pointer points at a field but shares ownership of the whole message, so the list keeps
// `owner` alive. `list` must therefore be a part of `owner`.
economy::BrokerageListPtr ListOf(const std::shared_ptr<const google::protobuf::Message>& owner,
                                 bool isThere, const economy::BrokerageListAsset::Message& list) {
    if (!isThere) return nullptr;
    return std::make_shared<const economy::BrokerageListAsset>(
        std::shared_ptr<const economy::BrokerageListAsset::Message>(owner, &list));
}

/// Returns true if the states differ at most in the time at which they were generated.
bool IsSameStateIgnoringGeneration(const MissionState& state, const MissionState& last) {
    // The last state's time is put into a copy, so the comparison covers the other fields alone.
    // With times 10:00 and 10:05, both sides read 10:00 when they are compared.
    MissionState copy = state;
    if (last.has_generated_at()) {
        *copy.mutable_generated_at() = last.generated_at();
    } else {
        // A time that is set on one side and missing on the other would count as a difference.
        copy.clear_generated_at();
    }
    return base::Equal(copy, last);
}

template <class List>
MissionWithState::Ids Copy(const List& list) {
    return {list.begin(), list.end()};
}

}  // namespace

MissionWithState::MissionWithState(std::string id, const MissionKinds& kinds,
                                   std::weak_ptr<platform::AssetManager> assetManager)
    : _id(std::move(id)), _kinds(kinds), _assetManager(std::move(assetManager)) {}

MissionWithState::~MissionWithState() = default;

// Switches to the new asset whenever the id changes, and runs OnAsset before passing the asset on.
// If no asset is found, null is emitted but _config keeps the last definition, so Asset() can
// still be non-null.
base::Observable<MissionAssetPtr> MissionWithState::AssetObservable() const {
    using Assets = std::vector<platform::TypedAsset<Mission>>;
    return _assetId
        .SelectSwitch([weak = _assetManager](const std::optional<platform::AssetId>& id) {
            const auto assetManager = weak.lock();
            if (!id || !assetManager) return base::Return(Assets());
            return assetManager->ObserveTypedAssets<Mission>("missions", {*id});
        })
        .Select([weak = weak_from_this()](const Assets& assets) {
            const MissionAssetPtr asset = assets.empty() ? nullptr : assets.front().Value;
            if (const auto self = weak.lock(); self && asset) self->OnAsset(asset);
            return asset;
        });
}

void MissionWithState::OnAsset(const MissionAssetPtr& asset) const {
    // An equal definition can come in again, and rebuilding would replace the map that callers
    // already hold.
    if (base::Equal(Asset(), asset)) return;
    Config config;
    config.Asset = asset;
    config.Map = std::make_shared<MapWithState>(_id, asset, _kinds);
    // Apply had no map for a state that came before the definition. It is caught up here, before
    // _config is set, so that the new map is handed out with its state.
    if (LastState()) {
        config.Map->OnState(StateLists(LastState()), _overrides);
        config.Map->Publish();
    }
    config.CostToStart = ListOf(asset, asset->has_start_costs(), asset->start_costs());
    config.CostForRewards = ListOf(asset, asset->has_reward_costs(), asset->reward_costs());
    for (const auto& lifecycle : asset->lifecycles()) {
        config.Lifecycles.push_back(_kinds.CreateSpecificMissionLifecycle({asset, &lifecycle}));
    }
    config.BackgroundRandom =
        std::make_shared<platform::RandomFromConfig>(asset->presentable().background_random());
    // Set as one value, so the asset, map and costs belong to the same definition. Publish()
    // doesn't notify for _config, so that has to happen here.
    _config.Set(std::move(config));
    _config.Publish();
}

bool MissionWithState::OnState(MissionStatePtr state, const EncountersOverridePtr& overrides) {
    if (state->has_generated_at()) {
        const base::UtcTime generatedAt = base::ToUtcTime(state->generated_at());
        // Only a strictly older state is refused: after one from 10:05, one from 10:03 returns
        // false, while another from 10:05 goes on. A state without a time skips this check and
        // leaves the remembered time alone.
        if (_lastStateGeneratedAt && generatedAt < *_lastStateGeneratedAt) return false;
        _lastStateGeneratedAt = generatedAt;
    }
    // A state that differs in its time alone isn't stored, which spares the map an update. The
    // remembered time has already moved on, so it can be later than the one inside LastState().
    if (LastState() && base::Equal(_overrides, overrides) &&
        IsSameStateIgnoringGeneration(*state, *LastState())) {
        return true;
    }
    // Apply hands _overrides to the map, so they have to be replaced first.
    _overrides = overrides;
    Apply(state);
    return true;
}

// Runs the last state through Apply again with the new overrides. Without a state they are
// ignored, since OnState brings its own.
void MissionWithState::OnOverrides(const EncountersOverridePtr& overrides) {
    if (!LastState() || base::Equal(_overrides, overrides)) return;
    _overrides = overrides;
    Apply(LastState());
}

void MissionWithState::ForgetState() {
    // Without this reset, the next player's state would be refused if it was generated before the
    // previous player's last one.
    _lastStateGeneratedAt.reset();
    _overrides = nullptr;
    if (LastState()) Apply(nullptr);
}

void MissionWithState::Apply(const MissionStatePtr& state) {
    const StateLists lists(state);
    if (_config->Map) _config->Map->OnState(lists, _overrides);
    // lists.State is read even if `state` is null, so StateLists has to supply a message in that
    // case too.
    _state.Set({state, lists.MissionData,
                ListOf(lists.State, lists.State->has_accumulated_deferred_rewards(),
                       lists.State->accumulated_deferred_rewards())});
}

// The map goes first, so that a subscriber woken by _state finds the map's changes already
// published.
void MissionWithState::Publish() const {
    if (const auto map = _config->Map) map->Publish();
    _state.Publish();
}

base::Observable<std::shared_ptr<const MissionWithState>> MissionWithState::Changed() const {
    return base::ObserveChanges(shared_from_this(), _state.AsObservable(), _config.AsObservable());
}

// The default message stands in for a missing definition, so the getters below need no null checks
// and return its empty or zero values.
const Mission& MissionWithState::Definition() const {
    return Asset() ? *Asset() : Mission::default_instance();
}

const assets::missions::common::MissionPresentable& MissionWithState::Presentable() const {
    return Definition().presentable();
}

std::string MissionWithState::Title() const { return Presentable().title().translated(); }
std::string MissionWithState::Subtitle() const { return Presentable().subtitle().translated(); }
std::string MissionWithState::Description() const {
    return Presentable().description().translated();
}
std::string MissionWithState::Icon() const { return Presentable().icon(); }
std::string MissionWithState::MissionType() const { return Presentable().mission_type(); }
std::string MissionWithState::MissionDifficultyID() const {
    return Presentable().mission_difficulty();
}
int32_t MissionWithState::RecommendedPI() const { return Presentable().recommended_p_i(); }
std::string MissionWithState::ObjectivesCallToAction() const {
    return Presentable().objectives_call_to_action().url();
}
std::string MissionWithState::InterludeStartMissionID() const {
    return Presentable().start_interlude_mission_id();
}
std::string MissionWithState::InterludeEndMissionID() const {
    return Presentable().end_interlude_mission_id();
}

const MissionWithState::Repeated<assets::missions::common::MissionDifficultyVariant>&
MissionWithState::DifficultyVariants() const {
    return Definition().difficulty_variants();
}

const MissionWithState::Repeated<assets::missions::common::MissionBuff>&
MissionWithState::MissionBuffs() const {
    return Definition().mission_buffs();
}

MissionWithState::ImagePtr MissionWithState::Image() const {
    // The default message has no image, so Asset() is non-null when the pointer is made. The
    // result shares ownership of the asset and stays valid after a new definition replaces it.
    return Presentable().has_image() ? ImagePtr(Asset(), &Presentable().image()) : nullptr;
}

MissionWithState::ImagePtr MissionWithState::Background() const {
    return Presentable().has_background() ? ImagePtr(Asset(), &Presentable().background())
                                          : nullptr;
}

base::Observable<std::string> MissionWithState::BackgroundIdAsObservable() const {
    return _config.Observe([](const Config& config) {
        return config.Asset ? config.Asset->presentable().background_i_d() : "";
    });
}

base::Observable<MissionWithState::LifecycleList> MissionWithState::LifecyclesAsObservable() const {
    return _config.Observe(&Config::Lifecycles);
}

const MissionState& MissionWithState::StateOrNone() const {
    return LastState() ? *LastState() : MissionState::default_instance();
}

// Before the first state, `read` gets the default message, so it needs no null check. The return
// type is deduced, so this definition has to stay above the functions that call it.
template <class F>
auto MissionWithState::Observe(F read) const {
    return _state.Observe([read](const State& state) {
        return read(state.Last ? *state.Last : MissionState::default_instance());
    });
}

ProgressState MissionWithState::ProgressState() const { return StateOrNone().progress_state(); }

base::Observable<ProgressState> MissionWithState::ProgressStateAsObservable() const {
    return Observe([](const MissionState& state) { return state.progress_state(); });
}

bool MissionWithState::IsStarted() const { return IsActiveForState(ProgressState()); }

base::Observable<bool> MissionWithState::IsStartedAsObservable() const {
    // Different progress states can give the same answer, so a step from one active state to
    // another must not emit true again.
    return ProgressStateAsObservable().Select(IsActiveForState).DistinctUntilChanged();
}

bool MissionWithState::IsReadyToComplete() const {
    return IsReadyToCompleteForState(ProgressState());
}

base::Observable<bool> MissionWithState::IsReadyToCompleteAsObservable() const {
    return ProgressStateAsObservable().Select(IsReadyToCompleteForState).DistinctUntilChanged();
}

bool MissionWithState::IsComplete() const { return ProgressState() == PROGRESS_STATE_COMPLETE; }

base::Observable<bool> MissionWithState::IsCompleteAsObservable() const {
    return ProgressStateAsObservable()
        .Select([](auto state) { return state == PROGRESS_STATE_COMPLETE; })
        .DistinctUntilChanged();
}

int32_t MissionWithState::CurrentTurn() const { return StateOrNone().current_turn(); }

base::Observable<int32_t> MissionWithState::CurrentTurnAsObservable() const {
    return Observe([](const MissionState& state) { return state.current_turn(); });
}

// The reference points into the last state or the default message, so a caller that needs the
// values after a state change has to copy them.
const MissionWithState::Vars& MissionWithState::MissionVars() const {
    return StateOrNone().mission_vars();
}

base::Observable<MissionWithState::Vars> MissionWithState::MissionVarsAsObservable() const {
    return Observe([](const MissionState& state) { return state.mission_vars(); });
}

base::Observable<MissionPayloadPtr> MissionWithState::MissionDataAsObservable() const {
    return _state.Observe(&State::MissionData);
}

MissionWithState::ResolvedPtr MissionWithState::MissionResolved() const {
    if (!StateOrNone().has_resolved()) return nullptr;
    // LastState() is non-null here, because the default message has no outcome. The result keeps
    // that whole state alive.
    return {LastState(), &LastState()->resolved()};
}

base::Observable<MissionWithState::ResolvedPtr> MissionWithState::MissionResolvedAsObservable()
    const {
    return _state.Observe([](const State& state) {
        return state.Last && state.Last->has_resolved()
                   ? ResolvedPtr(state.Last, &state.Last->resolved())
                   : nullptr;
    });
}

base::Observable<economy::BrokerageListPtr>
MissionWithState::AccumulatedDeferredAwardsAsObservable() const {
    return _state.Observe(&State::AccumulatedDeferredAwards);
}

MissionWithState::Ids MissionWithState::FirstTimeImmediateClaimedEncounterIDs() const {
    return Copy(StateOrNone().first_time_immediate_claimed_encounter_i_ds());
}

base::Observable<MissionWithState::Ids>
MissionWithState::FirstTimeImmediateClaimedEncounterIDsAsObservable() const {
    return Observe([](const MissionState& state) {
        return Copy(state.first_time_immediate_claimed_encounter_i_ds());
    });
}

MissionWithState::Ids MissionWithState::FirstTimeDeferredClaimedEncounterIDs() const {
    return Copy(StateOrNone().first_time_deferred_claimed_encounter_i_ds());
}

base::Observable<MissionWithState::Ids>
MissionWithState::FirstTimeDeferredClaimedEncounterIDsAsObservable() const {
    return Observe([](const MissionState& state) {
        return Copy(state.first_time_deferred_claimed_encounter_i_ds());
    });
}

std::optional<base::UtcTime> MissionWithState::ExpiresAt() const {
    if (!StateOrNone().has_expires_at()) return std::nullopt;
    return base::ToUtcTime(StateOrNone().expires_at());
}

// Reads both the lists and the claimed flags from the map's node. A missing map, an unknown node
// and a node without success awards give the same empty result.
std::optional<NodeFirstTimeRewards> MissionWithState::GetFirstTimeRewardsByNode(
    const std::string& nodeID) const {
    const NodePtr node = Map() ? Map()->GetNode(nodeID) : nullptr;
    if (!node || !node->SuccessAwards()) return std::nullopt;
    NodeFirstTimeRewards rewards{nodeID, node->SuccessAwards()->FirstTimeImmediateAwards(),
                                 node->FirstTimeImmediateClaimed(),
                                 node->SuccessAwards()->FirstTimeDeferredAwards(),
                                 node->FirstTimeDeferredClaimed()};
    // A node may have success awards but no first-time ones. One non-null list is enough for a
    // result; the other then stays null.
    if (!rewards.ImmediateRewards && !rewards.DeferredRewards) return std::nullopt;
    return rewards;
}

std::vector<NodeFirstTimeRewards> MissionWithState::GetFirstTimeRewards() const {
    std::vector<NodeFirstTimeRewards> all;
    if (!Map()) return all;
    for (const NodePtr& node : Map()->Nodes()) {
        if (auto rewards = GetFirstTimeRewardsByNode(node->ID())) all.push_back(*rewards);
    }
    return all;
}

// Builds a new list on each call. Nothing is merged: a node with 2 immediate entries and one with
// 3 deferred entries give a list of 5.
economy::BrokerageListPtr MissionWithState::GetConsolidateFirstTimeRewards() const {
    const auto all = GetFirstTimeRewards();
    if (all.empty()) return nullptr;
    const auto list = std::make_shared<economy::SimpleBrokerageList>();
    for (const auto& rewards : all) rewards.AddToConsolidated(*list);
    return list;
}

}  // namespace missions
