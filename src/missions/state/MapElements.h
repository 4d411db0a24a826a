#pragma once

#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/math/Math.h"
#include "hex/assets/maps/common/maps.fwd.h"
#include "hex/assets/math/common/coordinate_systems.fwd.h"
#include "missions/assets/missions/common/mission_map.fwd.h"
#include "missions/state/StateLists.h"
#include "platform/statestore/Staged.h"
#include "platform/statestore/WithChanges.h"
#include "presentation/assets/images/client/parallax.fwd.h"

/// The elements of a mission's map, each combined with its part of the player's state. The map
/// creates them, passes each new state to `OnState`, and publishes the changes after all elements
/// have been updated. Main thread.
namespace missions {

using GateAsset = assets::missions::common::Gate;
using GateConditionAsset = assets::missions::common::GateCondition;
using AttachmentAsset = assets::missions::common::Attachment;
using MissionLifecycleAsset = assets::missions::common::MissionLifecycle;

/// A cell on which attachments are placed. The anchor itself is invisible.
struct AnchorWithState {
    using Asset = hex::assets::maps::common::OffsetHexMapAnchor;

    const std::string& ID() const;
    const hex::assets::math::common::OffsetCoord& At() const;

    std::string MissionID;
    std::shared_ptr<const Asset> AnchorAsset;
};

using AnchorPtr = std::shared_ptr<const AnchorWithState>;
using AnchorsById = std::unordered_map<std::string_view, AnchorPtr>;

/// One of the conditions of a gate. The server decides whether it is met. Features derive their own
/// kinds from `WrappedGateCondition`.
class GateConditionWithState : public platform::IWithChanges<GateConditionWithState>,
                               public std::enable_shared_from_this<GateConditionWithState> {
public:
    using AssetPtr = std::shared_ptr<const GateConditionAsset>;

    explicit GateConditionWithState(AssetPtr asset) : Asset(std::move(asset)) {}

    /// The condition as shown to the player; may be empty.
    std::string Description() const;
    bool IsSatisfied() const { return *_isSatisfied; }
    base::Observable<bool> IsSatisfiedAsObservable() const {
        return _isSatisfied.Observe(std::identity());
    }
    base::Observable<std::shared_ptr<const GateConditionWithState>> Changed() const override;

    void OnState(bool isSatisfied) { _isSatisfied.Set(isSatisfied); }
    void Publish() const { _isSatisfied.Publish(); }

    const AssetPtr Asset;

private:
    platform::Staged<bool> _isSatisfied;
};

/// Blocks an edge until the server opens it.
class GateWithState : public platform::IWithChanges<GateWithState>,
                      public std::enable_shared_from_this<GateWithState> {
public:
    using AssetPtr = std::shared_ptr<const GateAsset>;
    using ConditionList = std::vector<std::shared_ptr<GateConditionWithState>>;

    GateWithState(std::string missionID, AssetPtr gate, ConditionList conditions);

    const std::string& ID() const;
    const std::string& EdgeID() const;
    const std::string& MissionID() const { return _missionID; }
    bool IsOpened() const { return *_isOpened; }
    base::Observable<bool> IsOpenedAsObservable() const {
        return _isOpened.Observe(std::identity());
    }
    const ConditionList& Conditions() const { return _conditions; }
    /// The texts shown to the player: one for the whole gate, or one for each condition.
    const std::vector<std::string>& Requirements() const { return _requirements; }
    /// Emits when the gate or one of its conditions has changed.
    base::Observable<std::shared_ptr<const GateWithState>> Changed() const override;

    /// Whatever the state doesn't mention remains unchanged.
    void OnState(const StateLists& state);
    void Publish() const;

private:
    const std::string _missionID;
    const AssetPtr _gate;
    const ConditionList _conditions;
    std::vector<std::string> _requirements;
    platform::Staged<bool> _isOpened;
};

using GatePtr = std::shared_ptr<const GateWithState>;

/// Connects a source node to a destination node.
class EdgeWithState {
public:
    using Asset = hex::assets::maps::common::HexMapEdge;

    EdgeWithState(std::shared_ptr<const Asset> edge, GatePtr gate)
        : HexEdge(std::move(edge)), Gate(std::move(gate)) {}

    const std::string& ID() const;
    const std::string& Source() const;
    const std::string& Destination() const;
    bool IsGate() const { return Gate != nullptr; }

    MapElementReachability Reachability() const { return _state->Reachability; }
    base::Observable<MapElementReachability> ReachabilityAsObservable() const {
        return _state.Observe(&State::Reachability);
    }
    MapElementComplete Complete() const { return _state->Complete; }
    base::Observable<MapElementComplete> CompleteAsObservable() const {
        return _state.Observe(&State::Complete);
    }

    void OnState(const StateLists& state);
    void Publish() const { _state.Publish(); }

    const std::shared_ptr<const Asset> HexEdge;
    const GatePtr Gate;  ///< null if there is none, and for edges added by a state

private:
    struct State {
        MapElementReachability Reachability = MapElementReachability::Reachable;
        MapElementComplete Complete = MapElementComplete::Incomplete;
        bool operator==(const State&) const = default;
    };
    platform::Staged<State> _state;
};

/// An object on an anchor, such as an image or a text box. Hidden until the server shows it.
/// Features derive their own kinds from `WrappedAttachment`.
class AttachmentWithState : public platform::IWithChanges<AttachmentWithState>,
                            public std::enable_shared_from_this<AttachmentWithState> {
public:
    using AssetPtr = std::shared_ptr<const AttachmentAsset>;

    AttachmentWithState(AnchorPtr anchor, AssetPtr asset);

    /// Returns the anchor's id if the attachment has none of its own.
    std::string ID() const;
    virtual std::string AttachmentType() const;
    /// Null while the map lacks the anchor that the attachment should be on. The attachment then
    /// stays where it is.
    const AnchorPtr& Anchor() const { return _state->Anchor; }
    std::shared_ptr<const presentation::assets::images::client::ParallaxImage> Image() const;
    /// Position on the map, in cells.
    engine::Vector2 Pos() const { return _state->Pos; }
    base::Observable<engine::Vector2> PosAsObservable() const {
        return _state.Observe(&State::Pos);
    }
    bool IsVisible() const { return _state->IsVisible; }
    base::Observable<bool> IsVisibleAsObservable() const {
        return _state.Observe(&State::IsVisible);
    }
    base::Observable<std::shared_ptr<const AttachmentWithState>> Changed() const override;

    /// Whatever the state doesn't mention remains unchanged.
    void OnState(const StateLists& state, const AnchorsById& anchors);
    void Publish() const { _state.Publish(); }

    const AssetPtr Asset;

private:
    struct State {
        std::string AnchorID;
        AnchorPtr Anchor;
        engine::Vector2 Pos;
        bool IsVisible = false;
    };
    State On(AnchorPtr anchor) const;

    const AnchorPtr _initialAnchor;
    platform::Staged<State> _state;
};

/// Data of a mission in addition to its map, such as the rules of its fights. Features derive their
/// own kinds from `WrappedMissionLifecycle`.
class MissionLifecycleWithState {
public:
    using AssetPtr = std::shared_ptr<const MissionLifecycleAsset>;

    explicit MissionLifecycleWithState(AssetPtr asset) : Asset(std::move(asset)) {}
    virtual ~MissionLifecycleWithState() = default;

    const AssetPtr Asset;
};

}  // namespace missions
