#include "missions/state/NodeWithState.h"

#include "base/ObservableExtensions.h"
#include "hex/assets/maps/common/maps.pb.h"
#include "missions/assets/missions/common/mission_map.pb.h"
#include "missions/services/missions/common/v1/missions.pb.h"

namespace missions {

using EncounterAwards = assets::missions::common::EncounterAwards;
using UnwrappedAwardsMessage = services::missions::common::v1::UnwrappedAwards;

NodeAwardsPtr UnwrappedNodeAwards::Wrap(const Authored& authored, const Unwrapped& unwrapped) {
    if (!authored && !unwrapped) return nullptr;
    using Message = economy::BrokerageListAsset::Message;
    const auto list = [&](bool (EncounterAwards::*hasAuthored)() const,
                          const Message& (EncounterAwards::*getAuthored)() const,
                          bool (UnwrappedAwardsMessage::*hasUnwrapped)() const,
                          const Message& (UnwrappedAwardsMessage::*getUnwrapped)()
                              const) -> economy::BrokerageListPtr {
        std::shared_ptr<const Message> message;
        if (unwrapped && (*unwrapped.*hasUnwrapped)()) {
            message = {unwrapped, &(*unwrapped.*getUnwrapped)()};
        } else if (authored && (*authored.*hasAuthored)()) {
            message = {authored, &(*authored.*getAuthored)()};
        } else {
            return nullptr;
        }
        return std::make_shared<const economy::BrokerageListAsset>(std::move(message));
    };
    using A = EncounterAwards;
    using U = UnwrappedAwardsMessage;
    auto awards = std::make_shared<UnwrappedNodeAwards>();
    awards->_immediate = list(&A::has_immediate, &A::immediate, &U::has_immediate, &U::immediate);
    awards->_deferred = list(&A::has_deferred, &A::deferred, &U::has_deferred, &U::deferred);
    awards->_firstTimeImmediate = list(&A::has_first_time_immediate, &A::first_time_immediate,
                                       &U::has_first_time_immediate, &U::first_time_immediate);
    awards->_firstTimeDeferred = list(&A::has_first_time_deferred, &A::first_time_deferred,
                                      &U::has_first_time_deferred, &U::first_time_deferred);
    return awards;
}

NodeWithState::NodeWithState(std::string missionID, std::shared_ptr<const Asset> asset,
                             const char* type, bool isConnectedToExit, EncounterPtr encounter)
    : NodeAsset(std::move(asset)),
      _missionID(std::move(missionID)),
      _type(type),
      _isConnectedToExit(isConnectedToExit),
      _encounter(std::move(encounter)) {
    // The authored awards can be seen before the mission has a state.
    OnState(StateLists(nullptr), false);
    _state.Publish();
}

const std::string& NodeWithState::ID() const { return NodeAsset->i_d(); }

const hex::assets::math::common::OffsetCoord& NodeWithState::At() const { return NodeAsset->at(); }

base::Observable<std::shared_ptr<const NodeWithState>> NodeWithState::Changed() const {
    return base::ObserveChanges(shared_from_this(), _state.AsObservable());
}

void NodeWithState::OnState(const StateLists& lists, bool isHere) {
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
        state.FirstTimeImmediateClaimed |= lists.FirstTimeImmediateClaimed.contains(id);
        state.FirstTimeDeferredClaimed |= lists.FirstTimeDeferredClaimed.contains(id);
        state.MissionStartData = lists.Payload(lists.MissionStartDatas, id);
        state.StartData = lists.Payload(lists.StartDatas, id);
        state.ResolveData = lists.Payload(lists.ResolveDatas, id);

        const auto found = lists.UnwrappedAwards.find(id);
        const auto* const unwrapped =
            found == lists.UnwrappedAwards.end() ? nullptr : found->second;
        state.UnwrappedAwards = lists.Share(unwrapped);
        const auto authored = [this](bool isThere, const EncounterAwards& awards) {
            return isThere ? UnwrappedNodeAwards::Authored(_encounter, &awards) : nullptr;
        };
        const auto filled = [&](bool isThere, const UnwrappedAwardsMessage& awards) {
            return lists.Share(isThere ? &awards : nullptr);
        };
        const auto& none = UnwrappedEncounterAwards::default_instance();
        const UnwrappedEncounterAwards& awards = unwrapped ? *unwrapped : none;
        state.SuccessAwards = UnwrappedNodeAwards::Wrap(
            authored(_encounter->has_success_awards(), _encounter->success_awards()),
            filled(awards.has_success(), awards.success()));
        state.FailureAwards = UnwrappedNodeAwards::Wrap(
            authored(_encounter->has_failure_awards(), _encounter->failure_awards()),
            filled(awards.has_failure(), awards.failure()));
    }
    _state.Set(std::move(state));
}

}  // namespace missions
