#pragma once

#include <memory>
#include <optional>
#include <string>

#include "economy/brokerage/BrokerageEntry.h"
#include "hex/assets/maps/common/maps.fwd.h"
#include "hex/assets/math/common/coordinate_systems.fwd.h"
#include "missions/assets/missions/common/mission_map.fwd.h"
#include "missions/services/missions/common/v1/missions.fwd.h"
#include "missions/state/StateLists.h"
#include "platform/statestore/Staged.h"
#include "platform/statestore/WithChanges.h"

namespace missions {

using Encounter = assets::missions::common::Encounter;
using EncounterPtr = std::shared_ptr<const Encounter>;

/// The rewards for one outcome of an encounter. Lists are null if there are none.
class INodeAwards {
public:
    virtual ~INodeAwards() = default;
    virtual economy::BrokerageListPtr ImmediateAwards() const = 0;
    virtual economy::BrokerageListPtr DeferredAwards() const = 0;
    virtual economy::BrokerageListPtr FirstTimeImmediateAwards() const = 0;
    virtual economy::BrokerageListPtr FirstTimeDeferredAwards() const = 0;
};

using NodeAwardsPtr = std::shared_ptr<const INodeAwards>;

/// The rewards from the definition, except for lists that the server has replaced for this player.
/// `Wrap` returns null if both sources are missing.
class UnwrappedNodeAwards : public INodeAwards {
public:
    using Authored = std::shared_ptr<const assets::missions::common::EncounterAwards>;
    using Unwrapped = std::shared_ptr<const services::missions::common::v1::UnwrappedAwards>;

    static NodeAwardsPtr Wrap(const Authored& authored, const Unwrapped& unwrapped);

    economy::BrokerageListPtr ImmediateAwards() const override { return _immediate; }
    economy::BrokerageListPtr DeferredAwards() const override { return _deferred; }
    economy::BrokerageListPtr FirstTimeImmediateAwards() const override {
        return _firstTimeImmediate;
    }
    economy::BrokerageListPtr FirstTimeDeferredAwards() const override {
        return _firstTimeDeferred;
    }

private:
    economy::BrokerageListPtr _immediate, _deferred, _firstTimeImmediate, _firstTimeDeferred;
};

/// A cell of a mission's map to which the player can move, with its encounter and the player's
/// progress there. The map creates it and passes it each new state. Main thread.
class NodeWithState : public platform::IWithChanges<NodeWithState>,
                      public std::enable_shared_from_this<NodeWithState> {
public:
    using Asset = hex::assets::maps::common::OffsetHexMapNode;
    using UnwrappedEncounterAwards = services::missions::common::v1::UnwrappedEncounterAwards;

    static constexpr const char* Start = "start";
    static constexpr const char* End = "end";
    static constexpr const char* WithEncounter = "encounter";
    static constexpr const char* Empty = "empty";

    NodeWithState(std::string missionID, std::shared_ptr<const Asset> asset, const char* type,
                  bool isConnectedToExit, EncounterPtr encounter = nullptr);

    const std::string& ID() const;
    const std::string& MissionID() const { return _missionID; }
    const std::string& Type() const { return _type; }
    /// Null if the node has no encounter.
    const EncounterPtr& Encounter() const { return _encounter; }
    const hex::assets::math::common::OffsetCoord& At() const;
    bool IsExit() const { return _type == End; }
    bool IsConnectedToExit() const { return _isConnectedToExit; }

    // Data that the server has generated for the mission and the encounter; null if there is none.
    const MissionPayloadPtr& MissionData() const { return _state->MissionData; }
    const MissionPayloadPtr& EncounterMissionStartData() const { return _state->MissionStartData; }
    const MissionPayloadPtr& EncounterStartData() const { return _state->StartData; }
    const MissionPayloadPtr& EncounterResolveData() const { return _state->ResolveData; }
    base::Observable<MissionPayloadPtr> MissionDataAsObservable() const {
        return _state.Observe(&State::MissionData);
    }
    base::Observable<MissionPayloadPtr> EncounterMissionStartDataAsObservable() const {
        return _state.Observe(&State::MissionStartData);
    }
    base::Observable<MissionPayloadPtr> EncounterStartDataAsObservable() const {
        return _state.Observe(&State::StartData);
    }
    base::Observable<MissionPayloadPtr> EncounterResolveDataAsObservable() const {
        return _state.Observe(&State::ResolveData);
    }

    bool IsLocked() const { return _state->IsLocked; }
    base::Observable<bool> IsLockedAsObservable() const { return _state.Observe(&State::IsLocked); }
    MapElementReachability Reachability() const { return _state->Reachability; }
    base::Observable<MapElementReachability> ReachabilityAsObservable() const {
        return _state.Observe(&State::Reachability);
    }
    MapElementComplete Complete() const { return _state->Complete; }
    base::Observable<MapElementComplete> CompleteAsObservable() const {
        return _state.Observe(&State::Complete);
    }
    /// True if the player is on this node.
    bool IsHere() const { return _state->IsHere; }
    base::Observable<bool> IsHereAsObservable() const { return _state.Observe(&State::IsHere); }

    bool FirstTimeImmediateClaimed() const { return _state->FirstTimeImmediateClaimed; }
    bool FirstTimeDeferredClaimed() const { return _state->FirstTimeDeferredClaimed; }
    /// Null if there are none. Each new state creates new objects, so that marks set on the old
    /// ones don't persist.
    const NodeAwardsPtr& SuccessAwards() const;
    const NodeAwardsPtr& FailureAwards() const;
    std::shared_ptr<const UnwrappedEncounterAwards> UnwrappedAwards() const {
        return _state->UnwrappedAwards;
    }

    base::Observable<std::shared_ptr<const NodeWithState>> Changed() const override;

    void OnState(const StateLists& state, bool isHere);
    void Publish() const { _state.Publish(); }

    const std::shared_ptr<const Asset> NodeAsset;

private:
    struct State {
        MissionPayloadPtr MissionData, MissionStartData, StartData, ResolveData;
        std::shared_ptr<const UnwrappedEncounterAwards> UnwrappedAwards;
        /// Created on first use.
        mutable std::optional<NodeAwardsPtr> SuccessAwards, FailureAwards;
        MapElementReachability Reachability = MapElementReachability::Reachable;
        MapElementComplete Complete = MapElementComplete::Incomplete;
        bool IsLocked = false;
        bool IsHere = false;
        bool FirstTimeImmediateClaimed = false;
        bool FirstTimeDeferredClaimed = false;
    };

    const std::string _missionID;
    const std::string _type;
    const bool _isConnectedToExit;
    const EncounterPtr _encounter;
    platform::Staged<State> _state;
};

using NodePtr = std::shared_ptr<const NodeWithState>;

}  // namespace missions
