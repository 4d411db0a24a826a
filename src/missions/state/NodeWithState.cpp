/*
 * Combines a map node's authored asset and encounter with the player's state for it. OnState looks
 * up the node's part of the shared StateLists and sets it as a new State. Awards are worked out
 * when first asked for and cached in that State, so a new one also discards them.
 */
#include "missions/state/NodeWithState.h"

#include "base/ObservableExtensions.h"
#include "hex/assets/maps/common/maps.pb.h"
#include "missions/assets/missions/common/mission_map.pb.h"
#include "missions/services/missions/common/v1/missions.pb.h"

namespace missions {

using EncounterAwards = assets::missions::common::EncounterAwards;
using List = economy::BrokerageListAsset::Message;

namespace {

/// Returns a pointer to a field of a message that keeps the message alive; null if the field isn't
/// set.
template <class T, class Owner>
std::shared_ptr<const T> Part(const std::shared_ptr<const Owner>& owner, bool (Owner::*has)() const,
                              const T& (Owner::*get)() const) {
    // A null owner is accepted, so callers can pass an encounter or awards message that may be
    // missing.
    if (!owner || !(*owner.*has)()) return nullptr;
    return {owner, &(*owner.*get)()};
}

// `a` wins if both are set; the two lists are not merged.
economy::BrokerageListPtr FirstOf(const std::shared_ptr<const List>& a,
                                  const std::shared_ptr<const List>& b) {
    if (!a && !b) return nullptr;
    return std::make_shared<const economy::BrokerageListAsset>(a ? a : b);
}

}  // namespace

// Chooses for each of the four lists separately, with the unwrapped one before the authored one.
// If `unwrapped` has just an immediate list and `authored` has immediate and deferred ones, the
// result takes immediate from the first and deferred from the second. The result is null only if
// both messages are missing; otherwise single lists may be null.
NodeAwardsPtr UnwrappedNodeAwards::Wrap(const Authored& authored, const Unwrapped& unwrapped) {
    if (!authored && !unwrapped) return nullptr;
    using A = EncounterAwards;
    using U = services::missions::common::v1::UnwrappedAwards;
    auto awards = std::make_shared<UnwrappedNodeAwards>();
    awards->_immediate = FirstOf(Part(unwrapped, &U::has_immediate, &U::immediate),
                                 Part(authored, &A::has_immediate, &A::immediate));
    awards->_deferred = FirstOf(Part(unwrapped, &U::has_deferred, &U::deferred),
                                Part(authored, &A::has_deferred, &A::deferred));
    awards->_firstTimeImmediate =
        FirstOf(Part(unwrapped, &U::has_first_time_immediate, &U::first_time_immediate),
                Part(authored, &A::has_first_time_immediate, &A::first_time_immediate));
    awards->_firstTimeDeferred =
        FirstOf(Part(unwrapped, &U::has_first_time_deferred, &U::first_time_deferred),
                Part(authored, &A::has_first_time_deferred, &A::first_time_deferred));
    return awards;
}

NodeWithState::NodeWithState(std::string missionID, std::shared_ptr<const Asset> asset,
                             const char* type, bool isConnectedToExit, EncounterPtr encounter)
    : NodeAsset(std::move(asset)),
      _missionID(std::move(missionID)),
      _type(type),
      _isConnectedToExit(isConnectedToExit),
      _encounter(std::move(encounter)) {}

const NodeAwardsPtr& NodeWithState::SuccessAwards() const {
    auto& awards = _state->SuccessAwards;
    // The cache has two levels: empty means not worked out yet, while a stored null means that
    // there are no awards. Without the difference, a node without awards would repeat the work on
    // every call. The returned reference points into the current State, so copy the pointer to
    // keep it past the next OnState.
    if (!awards) {
        using E = missions::Encounter;
        using U = UnwrappedEncounterAwards;
        awards =
            UnwrappedNodeAwards::Wrap(Part(_encounter, &E::has_success_awards, &E::success_awards),
                                      Part(_state->UnwrappedAwards, &U::has_success, &U::success));
    }
    return *awards;
}

const NodeAwardsPtr& NodeWithState::FailureAwards() const {
    auto& awards = _state->FailureAwards;
    if (!awards) {
        using E = missions::Encounter;
        using U = UnwrappedEncounterAwards;
        awards =
            UnwrappedNodeAwards::Wrap(Part(_encounter, &E::has_failure_awards, &E::failure_awards),
                                      Part(_state->UnwrappedAwards, &U::has_failure, &U::failure));
    }
    return *awards;
}

const std::string& NodeWithState::ID() const { return NodeAsset->i_d(); }

const hex::assets::math::common::OffsetCoord& NodeWithState::At() const { return NodeAsset->at(); }

base::Observable<std::shared_ptr<const NodeWithState>> NodeWithState::Changed() const {
    return base::ObserveChanges(shared_from_this(), _state.AsObservable());
}

void NodeWithState::OnState(const StateLists& lists, bool isHere) {
    // Starts from an empty State, so nothing from the previous one remains if the new lists lack
    // this node.
    State state;
    state.MissionData = lists.MissionData;
    state.Reachability = lists.Nodes.Reachability(ID());
    state.Complete = lists.Nodes.Complete(ID());
    state.IsLocked = lists.LockedNodes.contains(ID());
    state.IsHere = isHere;
    state.FirstTimeImmediateClaimed = lists.FirstTimeImmediateClaimed.contains(ID());
    state.FirstTimeDeferredClaimed = lists.FirstTimeDeferredClaimed.contains(ID());
    if (_encounter) {
        const std::string& id = _encounter->i_d();
        // Claimed ids may name the node or its encounter, so either match counts: for node "n1"
        // with encounter "e7", a list holding just "e7" sets the flag.
        state.FirstTimeImmediateClaimed |= lists.FirstTimeImmediateClaimed.contains(id);
        state.FirstTimeDeferredClaimed |= lists.FirstTimeDeferredClaimed.contains(id);
        // Payloads and unwrapped awards are looked up by encounter id, not node id, so a node
        // without an encounter has none.
        state.MissionStartData = lists.Payload(lists.MissionStartDatas, id);
        state.StartData = lists.Payload(lists.StartDatas, id);
        state.ResolveData = lists.Payload(lists.ResolveDatas, id);

        const auto found = lists.UnwrappedAwards.find(id);
        if (found != lists.UnwrappedAwards.end())
            state.UnwrappedAwards = lists.Share(found->second);
    }
    _state.Set(std::move(state));
}

}  // namespace missions
