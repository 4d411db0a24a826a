/*
 * Combines the fixed definitions of a map's gates, edges and attachments with the state that the
 * player has reached. New state arrives through `OnState` as lookup lists for the whole mission,
 * from which each element picks its own entry by id. If there is no state, gates and attachments
 * return to their initial values. A gate passes state on to its conditions, and publishing is a
 * separate step that also runs through them.
 */
#include "missions/state/MapElements.h"

#include "base/ObservableExtensions.h"
#include "hex/assets/maps/common/maps.pb.h"
#include "missions/assets/missions/common/mission_map.pb.h"
#include "missions/services/missions/common/v1/missions.pb.h"
#include "missions/services/missions/game/v1/mission.pb.h"

namespace missions {

const std::string& AnchorWithState::ID() const { return AnchorAsset->i_d(); }

const hex::assets::math::common::OffsetCoord& AnchorWithState::At() const {
    return AnchorAsset->at();
}

std::string GateConditionWithState::Description() const {
    return Asset->presentable().description().translated();
}

base::Observable<std::shared_ptr<const GateConditionWithState>> GateConditionWithState::Changed()
    const {
    // `shared_from_this` requires that a shared pointer already owns the object.
    return base::ObserveChanges(shared_from_this(), _isSatisfied.AsObservable());
}

GateWithState::GateWithState(std::string missionID, AssetPtr gate, ConditionList conditions)
    : _missionID(std::move(missionID)), _gate(std::move(gate)), _conditions(std::move(conditions)) {
    // The gate's own text takes the place of the conditions' texts. Without it, conditions that
    // have no description are left out, so positions in `_requirements` needn't match those in
    // `_conditions`.
    const std::string& text = _gate->presentable().description_localized().translated();
    if (!text.empty()) {
        _requirements.push_back(text);
        return;
    }
    for (const auto& condition : _conditions) {
        if (std::string each = condition->Description(); !each.empty()) {
            _requirements.push_back(std::move(each));
        }
    }
}

const std::string& GateWithState::ID() const { return _gate->i_d(); }
const std::string& GateWithState::EdgeID() const { return _gate->edge_i_d(); }

base::Observable<std::shared_ptr<const GateWithState>> GateWithState::Changed() const {
    std::vector<base::Observable<bool>> changes = {IsOpenedAsObservable()};
    for (const auto& condition : _conditions) {
        // Skips each condition's first value, so that a new subscriber gets a first value from
        // `_isOpened` alone and not another one for each condition.
        changes.push_back(condition->IsSatisfiedAsObservable().Skip(1));
    }
    return base::ObserveChanges(shared_from_this(), base::Merge(changes));
}

void GateWithState::OnState(const StateLists& state) {
    if (state.IsNone) {
        _isOpened.Set(false);
        for (const auto& condition : _conditions) condition->OnState(false);
        return;
    }
    const auto found = state.Gates.find(ID());
    // A gate that the state doesn't mention keeps its values, and so do its conditions.
    if (found == state.Gates.end()) return;
    _isOpened.Set(found->second->opened());
    const auto& conditions = found->second->conditions();
    // Conditions have no id here and are matched by position, so the definition and the state must
    // list them in the same order. If the lengths differ, the surplus is ignored: with three
    // conditions and two entries, the third condition keeps its value.
    for (size_t i = 0; i < _conditions.size() && i < static_cast<size_t>(conditions.size()); ++i) {
        _conditions[i]->OnState(conditions[static_cast<int>(i)].satisfied());
    }
}

void GateWithState::Publish() const {
    // Conditions go first, so their values are published before the gate's.
    for (const auto& condition : _conditions) condition->Publish();
    _isOpened.Publish();
}

const std::string& EdgeWithState::ID() const { return HexEdge->i_d(); }
const std::string& EdgeWithState::Source() const { return HexEdge->src(); }
const std::string& EdgeWithState::Destination() const { return HexEdge->dst(); }

void EdgeWithState::OnState(const StateLists& state) {
    // There is no separate case for missing state: both values come from the lookup either way.
    _state.Set({state.Edges.Reachability(ID()), state.Edges.Complete(ID())});
}

// `anchor` must not be null, since `On` reads its id and place. It is also kept as the place to
// return to when there is no state.
AttachmentWithState::AttachmentWithState(AnchorPtr anchor, AssetPtr asset)
    : Asset(std::move(asset)), _initialAnchor(std::move(anchor)) {
    _state.Set(On(_initialAnchor));
}

// Builds a state from scratch, with the default visibility. An anchor at column 4, row 2 with an
// offset of (0.5, -1) gives the position (4.5, 1).
AttachmentWithState::State AttachmentWithState::On(AnchorPtr anchor) const {
    State state;
    state.AnchorID = anchor->ID();
    state.Pos = {static_cast<float>(anchor->At().col()) + Asset->offset().x(),
                 static_cast<float>(anchor->At().row()) + Asset->offset().y()};
    // Moved last, because the lines above still read from the anchor.
    state.Anchor = std::move(anchor);
    return state;
}

// Without an id of its own, an attachment goes by that of its current anchor, or by an empty one
// if it has no anchor.
std::string AttachmentWithState::ID() const {
    if (!Asset->i_d().empty()) return Asset->i_d();
    return Anchor() ? Anchor()->ID() : "";
}

std::string AttachmentWithState::AttachmentType() const { return Asset->attachment_type(); }

std::shared_ptr<const presentation::assets::images::client::ParallaxImage>
AttachmentWithState::Image() const {
    if (!Asset->has_image()) return nullptr;
    // The pointer refers to the image inside the definition and shares ownership of the
    // definition, so the image stays valid for as long as the pointer is held.
    return {Asset, &Asset->image()};
}

base::Observable<std::shared_ptr<const AttachmentWithState>> AttachmentWithState::Changed() const {
    return base::ObserveChanges(shared_from_this(), _state.AsObservable());
}

void AttachmentWithState::OnState(const StateLists& lists, const AnchorsById& anchors) {
    if (lists.IsNone) return _state.Set(On(_initialAnchor));

    // Starts from the current state, so an attachment without a record keeps its visibility and
    // anchor id.
    State state = *_state;
    const auto& records = lists.State->attachment_state_map();
    if (const auto record = records.find(ID()); record != records.end()) {
        state.IsVisible = record->second.visible();
        state.AnchorID = record->second.anchor_i_d();
    }
    const auto anchor = anchors.find(state.AnchorID);
    if (anchor == anchors.end()) {
        // The anchor id and the last position stay, so the anchor can be found by a later call
        // whose `anchors` contain it.
        state.Anchor = nullptr;
    } else {
        // `On` resets the visibility, so it is saved and put back.
        const bool isVisible = state.IsVisible;
        state = On(anchor->second);
        state.IsVisible = isVisible;
    }
    _state.Set(std::move(state));
}

}  // namespace missions
