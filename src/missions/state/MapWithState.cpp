/*
 * Creates a mission's nodes, edges, anchors, gates and attachments from its definition, then
 * derives the current map from each state. OnState applies the adjustments to the initial lists,
 * not to the previous result, so an adjustment missing from the next state is undone. It then
 * indexes nodes and anchors by id, passes the state to the elements, and stages the new lists,
 * which Publish emits after the elements have published their own changes. The constructor runs
 * both once, so the getters have values from the start. Gates and attachments are created only
 * there.
 */
#include "missions/state/MapWithState.h"

#include <map>

#include "base/ObservableExtensions.h"
#include "missions/assets/missions/common/encounters/overrides.pb.h"
#include "missions/assets/missions/common/mission_map.pb.h"
#include "missions/services/missions/game/v1/mission.pb.h"
#include "missions/state/MissionMessages.h"

namespace missions {

namespace {

/// The elements of the definition with a state's adjustments. An element that the previous state
/// has added identically keeps its object.
template <class Element, class Asset>
class Adjusted {
public:
    using List = std::vector<std::shared_ptr<Element>>;
    using AssetPtr = std::shared_ptr<const Asset>;
    using Make = std::function<std::shared_ptr<Element>(const AssetPtr&)>;

    // Copies the initial list but only refers to the earlier one, which must therefore stay
    // unchanged until the last Add.
    Adjusted(const List& initial, const List& earlier, const AssetPtr(Element::*asset), Make make)
        : _list(initial), _earlier(earlier), _asset(asset), _make(std::move(make)) {}

    void Add(const AssetPtr& asset) {
        Index();
        // An id that is already on the map is skipped, so the first element with an id wins, and
        // replacing an element takes a Remove before the Add.
        if (!asset || _places.contains(asset->i_d())) return;
        _places.emplace(asset->i_d(), _list.size());
        const auto earlier = _earlierById.find(asset->i_d());
        // The same id isn't enough to keep the object, because its asset is fixed at construction.
        // An element with different content is made anew.
        const bool stays =
            earlier != _earlierById.end() && base::Equal(*((*earlier->second).*_asset), *asset);
        _list.push_back(stays ? earlier->second : _make(asset));
    }

    void Remove(const std::string& id) {
        Index();
        const auto [begin, end] = _places.equal_range(id);
        // Leaves a gap instead of erasing, since the positions in _places would otherwise shift.
        // With [a, b, c], removing b and adding it again gives [a, null, c, b] with b at position
        // 3, and Take returns [a, c, b].
        for (auto place = begin; place != end; ++place) _list[place->second] = nullptr;
        _places.erase(begin, end);
    }

    // Closes the gaps and moves the list out, so it must be the last call.
    List Take() {
        std::erase(_list, nullptr);
        return std::move(_list);
    }

private:
    /// Builds the indexes when they are first needed, since most maps have no adjustments.
    void Index() {
        // Has to run before the first change, while the list has no gaps, because the loop
        // dereferences each entry. Add indexes later entries itself.
        if (_isIndexed) return;
        _isIndexed = true;
        for (size_t i = 0; i < _list.size(); ++i) _places.emplace(_list[i]->ID(), i);
        for (const auto& element : _earlier) _earlierById.emplace(element->ID(), element);
    }

    List _list;
    const List& _earlier;
    const AssetPtr(Element::*const _asset);
    const Make _make;
    bool _isIndexed = false;
    // A multimap, so that Remove finds every element if the definition repeats an id.
    std::unordered_multimap<std::string, size_t> _places;
    std::unordered_map<std::string_view, std::shared_ptr<Element>> _earlierById;
};

template <class List>
StateLists::Ids NodeIds(const List& records) {
    StateLists::Ids ids;
    for (const auto& record : records) ids.insert(record.node_i_d());
    return ids;
}

}  // namespace

// The id sets read the member _mission, as the parameter has already been moved from, so _mission
// must stay declared before them. The kinds are kept by reference and used again by OnState, so
// they must outlive the map.
MapWithState::MapWithState(std::string missionID, MissionAssetPtr mission,
                           const MissionKinds& kinds)
    : _missionID(std::move(missionID)),
      _mission(std::move(mission)),
      _kinds(kinds),
      _starts(NodeIds(_mission->start_nodes())),
      _exits(NodeIds(_mission->exit_nodes())),
      _connectedToExits(_mission->nodes_connected_to_exits().begin(),
                        _mission->nodes_connected_to_exits().end()) {
    // Must be complete before MakeNodes, which looks up each node's encounter here.
    for (const Encounter& encounter : _mission->encounters()) {
        _encounters.emplace(encounter.node_i_d(), &encounter);
    }
    // Points to one part of the mission but shares ownership of the whole, so an element keeps the
    // definition alive without copying it.
    const auto share = [this]<class T>(const T& part) {
        return std::shared_ptr<const T>(_mission, &part);
    };
    const auto& map = _mission->mission_map();
    _initialNodes = MakeNodes();

    std::unordered_map<std::string_view, GatePtr> gates;
    for (const auto& gate : _mission->gates()) {
        GateWithState::ConditionList conditions;
        for (const auto& condition : gate.conditions()) {
            conditions.push_back(_kinds.CreateSpecificGateCondition(share(condition)));
        }
        _gates.push_back(
            std::make_shared<GateWithState>(_missionID, share(gate), std::move(conditions)));
        // If several gates name the same edge, only the first becomes the edge's Gate. All of them
        // stay in _gates, where GetNextNodes checks each one.
        gates.emplace(gate.edge_i_d(), _gates.back());
    }
    for (const auto& edge : map.edges()) {
        const auto gate = gates.find(edge.i_d());
        _initialEdges.push_back(std::make_shared<EdgeWithState>(
            share(edge), gate == gates.end() ? nullptr : gate->second));
    }

    AnchorsById anchors;
    for (const auto& anchor : map.anchors()) {
        _initialAnchors.push_back(
            std::make_shared<const AnchorWithState>(_missionID, share(anchor)));
        anchors.emplace(anchor.i_d(), _initialAnchors.back());
    }
    for (const auto& attachment : _mission->attachments()) {
        const auto anchor = anchors.find(attachment.anchor_i_d());
        // An attachment whose anchor isn't in the definition is dropped for good, even if a later
        // state adds that anchor.
        if (anchor == anchors.end()) continue;
        _attachments.push_back(_kinds.CreateSpecificAttachment(anchor->second, share(attachment)));
    }
    // Neither call may use shared_from_this, since no shared_ptr owns the map during construction.
    OnState(StateLists(nullptr), nullptr);
    Publish();
}

std::vector<std::shared_ptr<NodeWithState>> MapWithState::MakeNodes() const {
    std::vector<std::shared_ptr<NodeWithState>> nodes;
    for (const auto& node : _mission->mission_map().nodes()) {
        nodes.push_back(MakeNode({_mission, &node}));
    }
    return nodes;
}

// The first matching role wins: start, exit, encounter, empty. A start node that also has an
// encounter is thus made without it, and an exit never counts as connected to an exit. Nodes added
// by a state go through the same lookup by id.
std::shared_ptr<NodeWithState> MapWithState::MakeNode(
    std::shared_ptr<const NodeWithState::Asset> asset) const {
    const std::string& id = asset->i_d();
    const bool isConnected = _connectedToExits.contains(id);
    const auto make = [&](const char* type, bool isConnectedToExit, EncounterPtr encounter) {
        return std::make_shared<NodeWithState>(_missionID, asset, type, isConnectedToExit,
                                               std::move(encounter));
    };
    if (_starts.contains(id)) return make(NodeWithState::Start, isConnected, nullptr);
    if (_exits.contains(id)) return make(NodeWithState::End, false, nullptr);
    const auto encounter = _encounters.find(id);
    if (encounter == _encounters.end()) return make(NodeWithState::Empty, isConnected, nullptr);
    return make(NodeWithState::WithEncounter, isConnected,
                Overridden({_mission, encounter->second}));
}

// Falls back to the unchanged encounter if there are no overrides, no provider of the chosen type,
// or no result from the provider.
EncounterPtr MapWithState::Overridden(const EncounterPtr& encounter) const {
    if (!_overrides) return encounter;
    const auto& byType = _overrides->encounter_type_override_providers();
    const auto own = std::ranges::find(byType, encounter->encounter_type(),
                                       [](const auto& entry) { return entry.encounter_type(); });
    // An entry for the encounter's type with an empty provider type counts as no entry, so the
    // default provider applies.
    const std::string& type = own != byType.end() && !own->provider_type().empty()
                                  ? own->provider_type()
                                  : _overrides->default_override_provider();
    const auto provider = _kinds.TryGetEncounterOverrideProvider(type);
    if (!provider) return encounter;
    try {
        const EncounterPtr other = provider->OverrideEncounter(encounter);
        return other ? other : encounter;
    } catch (const std::exception&) {
        return encounter;  // a provider that fails changes nothing
    }
}

void MapWithState::OnState(const StateLists& lists, const EncountersOverridePtr& overrides) {
    // A node receives its encounter at construction, so other overrides need new nodes. Clearing
    // _nodes keeps Adjusted from reusing nodes that a state added under the old overrides.
    if (!base::Equal(_overrides, overrides)) {
        _overrides = overrides;
        _initialNodes = MakeNodes();
        _nodes.clear();
    }

    Adjusted<NodeWithState, NodeWithState::Asset> nodes(
        _initialNodes, _nodes, &NodeWithState::NodeAsset,
        [this](const auto& asset) { return MakeNode(asset); });
    Adjusted<EdgeWithState, EdgeWithState::Asset> edges(
        _initialEdges, _edges, &EdgeWithState::HexEdge,
        [](const auto& asset) { return std::make_shared<EdgeWithState>(asset, nullptr); });
    Adjusted<const AnchorWithState, AnchorWithState::Asset> anchors(
        _initialAnchors, _anchors, &AnchorWithState::AnchorAsset, [this](const auto& asset) {
            return std::make_shared<const AnchorWithState>(_missionID, asset);
        });
    // The order of the changes matters. For an existing x, remove then add puts the new x at the
    // end, while add then remove ignores the new x and leaves none.
    for (const auto& change : lists.State->map_adjustments()) {
        using Change = hex::assets::maps::common::Adjustment;
        switch (change.op_case()) {
            // For an unset field, protobuf's getter returns an empty default message, which would
            // be added as a node without an id. Hence the check, here and for edges and anchors.
            case Change::kAddNode:
                nodes.Add(lists.Share(change.add_node().has_node() ? &change.add_node().node()
                                                                   : nullptr));
                break;
            case Change::kRemoveNode:
                nodes.Remove(change.remove_node().i_d());
                break;
            case Change::kAddEdge:
                edges.Add(lists.Share(change.add_edge().has_edge() ? &change.add_edge().edge()
                                                                   : nullptr));
                break;
            case Change::kRemoveEdge:
                edges.Remove(change.remove_edge().i_d());
                break;
            case Change::kAddAnchor:
                anchors.Add(lists.Share(
                    change.add_anchor().has_anchor() ? &change.add_anchor().anchor() : nullptr));
                break;
            case Change::kRemoveAnchor:
                anchors.Remove(change.remove_anchor().i_d());
                break;
            // Also reached for a kind of change that this build's schema doesn't know, which
            // protobuf reports as not set.
            case Change::OP_NOT_SET:
                break;
        }
    }
    // Overwrites the list that the adjuster refers to as the earlier one, so this has to follow
    // the last change.
    _nodes = nodes.Take();
    _edges = edges.Take();
    _anchors = anchors.Take();

    _nodesById.clear();
    for (const auto& node : _nodes) _nodesById.emplace(node->ID(), node);
    AnchorsById anchorsById;
    for (const auto& anchor : _anchors) anchorsById.emplace(anchor->ID(), anchor);

    // Needs the index built above. If the current node isn't on the map, this is null and no node
    // is marked as the player's.
    const NodePtr here = GetNode(lists.State->current_node());
    for (const auto& node : _nodes) node->OnState(lists, node == here);
    for (const auto& edge : _edges) edge->OnState(lists);
    for (const auto& gate : _gates) gate->OnState(lists);
    for (const auto& attachment : _attachments) attachment->OnState(lists, anchorsById);
    _state.Set({{_nodes.begin(), _nodes.end()}, {_edges.begin(), _edges.end()}, _anchors, here});
}

void MapWithState::Publish() const {
    // Copy the lists, since a subscriber can apply the next state.
    const auto nodes = _nodes;
    const auto edges = _edges;
    for (const auto& node : nodes) node->Publish();
    for (const auto& edge : edges) edge->Publish();
    // Gates and attachments need no copy, since their lists don't change after construction.
    for (const auto& gate : _gates) gate->Publish();
    for (const auto& attachment : _attachments) attachment->Publish();
    _state.Publish();
}

base::Observable<MapWithState::AttachmentList> MapWithState::AttachmentsAsObservable() const {
    // Captures the list once, as it never changes. Bypasses the private Observe, whose
    // DistinctUntilChanged would suppress the repeated, equal lists.
    return _state.Observe([all = Attachments()](const State&) { return all; });
}

base::Observable<MapWithState::GateList> MapWithState::GatesAsObservable() const {
    return _state.Observe([all = Gates()](const State&) { return all; });
}

base::Observable<std::shared_ptr<const MapWithState>> MapWithState::Changed() const {
    // Requires that a shared_ptr owns the map; otherwise shared_from_this throws.
    return base::ObserveChanges(shared_from_this(), _state.AsObservable());
}

NodePtr MapWithState::GetNode(const std::string& id) const {
    const auto found = _nodesById.find(id);
    return found == _nodesById.end() ? nullptr : found->second;
}

// Gates are matched by edge id rather than through the edge's Gate, which is null for edges added
// by a state. One closed gate is enough to block an edge that has several.
MapWithState::NodeList MapWithState::GetNextNodes(const std::string& nodeID) const {
    Ids closed;
    for (const auto& gate : _gates) {
        if (!gate->IsOpened()) closed.insert(gate->EdgeID());
    }
    // Sorts by id and merges parallel edges: a to c, a to b and again a to b give [b, c]. Edges
    // whose destination isn't on the map are skipped.
    std::map<std::string, NodePtr> next;
    for (const auto& edge : _edges) {
        if (nodeID.empty() || edge->Source() != nodeID || closed.contains(edge->ID())) continue;
        if (const NodePtr node = GetNode(edge->Destination())) next.emplace(node->ID(), node);
    }
    NodeList nodes;
    for (const auto& [id, node] : next) nodes.push_back(node);
    return nodes;
}

const hex::assets::math::common::OffsetCoord& MapWithState::TopLeft() const {
    return _mission->mission_map().top_left();
}

uint32_t MapWithState::Columns() const { return _mission->mission_map().width(); }
uint32_t MapWithState::Rows() const { return _mission->mission_map().height(); }
float MapWithState::Size() const { return _mission->mission_map().size(); }

float MapWithState::MinZoom() const {
    return _mission->has_presentable() ? _mission->presentable().min_zoom() : 1;
}

float MapWithState::MaxZoom() const {
    return _mission->has_presentable() ? _mission->presentable().max_zoom() : 1;
}

float MapWithState::InitialZoom() const {
    return _mission->has_presentable() ? _mission->presentable().initial_zoom() : 1;
}

bool MapWithState::AllowZoom() const {
    // Without a presentable, the function receives protobuf's empty default message. The qualified
    // name is needed because the plain one would find this method.
    return assets::missions::common::AllowZoom(_mission->presentable());
}

}  // namespace missions
