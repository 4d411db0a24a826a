#pragma once

#include <memory>
#include <string>
#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "missions/assets/missions/common/encounters/overrides.fwd.h"
#include "missions/state/MapElements.h"
#include "missions/state/MissionKinds.h"
#include "missions/state/NodeWithState.h"

namespace missions {

using Mission = assets::missions::common::Mission;
using MissionAssetPtr = std::shared_ptr<const Mission>;
using EncountersOverridePtr =
    std::shared_ptr<const assets::missions::common::encounters::EncountersOverride>;

/// The hex map of a mission: the elements of its definition, with the changes from the player's
/// state. Elements that remain on the map keep their objects. A new definition creates a new map.
/// Main thread.
class MapWithState : public platform::IWithChanges<MapWithState>,
                     public std::enable_shared_from_this<MapWithState> {
public:
    using EdgePtr = std::shared_ptr<const EdgeWithState>;
    using NodeList = std::vector<NodePtr>;
    using EdgeList = std::vector<EdgePtr>;
    using AnchorList = std::vector<AnchorPtr>;
    using AttachmentList = std::vector<std::shared_ptr<const AttachmentWithState>>;
    using GateList = std::vector<GatePtr>;

    MapWithState(std::string missionID, MissionAssetPtr mission, const MissionKinds& kinds);

    // In the order of the definition, followed by the elements that the state has added.
    const NodeList& Nodes() const { return _state->Nodes; }
    base::Observable<NodeList> NodesAsObservable() const { return Observe(&State::Nodes); }
    const EdgeList& Edges() const { return _state->Edges; }
    base::Observable<EdgeList> EdgesAsObservable() const { return Observe(&State::Edges); }
    const AnchorList& Anchors() const { return _state->Anchors; }
    base::Observable<AnchorList> AnchorsAsObservable() const { return Observe(&State::Anchors); }

    // These elements are never added or removed. The observables emit with each new state.
    AttachmentList Attachments() const { return {_attachments.begin(), _attachments.end()}; }
    base::Observable<AttachmentList> AttachmentsAsObservable() const;
    GateList Gates() const { return {_gates.begin(), _gates.end()}; }
    base::Observable<GateList> GatesAsObservable() const;

    /// The node on which the player is; null if there is none.
    const NodePtr& HereNode() const { return _state->Here; }
    base::Observable<NodePtr> HereNodeAsObservable() const { return Observe(&State::Here); }

    /// Null if there is none.
    NodePtr GetNode(const std::string& id) const;
    /// Returns the nodes that can be reached from this one by a single edge, sorted by id. Ignores
    /// edges with closed gates.
    NodeList GetNextNodes(const std::string& nodeID) const;

    // The dimensions of the grid.
    const hex::assets::math::common::OffsetCoord& TopLeft() const;
    uint32_t Columns() const;
    uint32_t Rows() const;
    float Size() const;

    // The limits and the initial value of the zoom; 1 if the mission has no presentable.
    float MinZoom() const;
    float MaxZoom() const;
    float InitialZoom() const;
    bool AllowZoom() const;

    base::Observable<std::shared_ptr<const MapWithState>> Changed() const override;

    // Used by the mission.
    void OnState(const StateLists& state, const EncountersOverridePtr& overrides);
    void Publish() const;

private:
    using Ids = StateLists::Ids;
    struct State {
        NodeList Nodes;
        EdgeList Edges;
        AnchorList Anchors;
        NodePtr Here;
    };

    template <class T>
    base::Observable<T> Observe(T State::*part) const {
        return _state.Observe(part).DistinctUntilChanged();
    }
    std::vector<std::shared_ptr<NodeWithState>> MakeNodes() const;
    std::shared_ptr<NodeWithState> MakeNode(
        std::shared_ptr<const NodeWithState::Asset> asset) const;
    EncounterPtr Overridden(const EncounterPtr& encounter) const;

    const std::string _missionID;
    const MissionAssetPtr _mission;
    const MissionKinds& _kinds;
    Ids _starts, _exits, _connectedToExits;
    StateLists::ById<Encounter> _encounters;  ///< by node id

    // The elements of the definition, and the same with the state's changes.
    std::vector<std::shared_ptr<NodeWithState>> _initialNodes, _nodes;
    std::vector<std::shared_ptr<EdgeWithState>> _initialEdges, _edges;
    AnchorList _initialAnchors, _anchors;
    std::vector<std::shared_ptr<AttachmentWithState>> _attachments;
    std::vector<std::shared_ptr<GateWithState>> _gates;

    std::unordered_map<std::string_view, NodePtr> _nodesById;
    EncountersOverridePtr _overrides;
    platform::Staged<State> _state;
};

using MapPtr = std::shared_ptr<const MapWithState>;

}  // namespace missions
