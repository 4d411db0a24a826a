/*
 * Draws the path between two nodes of the map. The data follows its edge and condenses
 * reachability, completion, gate and preview into one state. That state alone decides the image,
 * the class and whether the path moves, while the two end points decide where it lies. The element
 * listens to both separately, so a new state doesn't place the path again.
 */
#include "screens/missions/map/GridEdge.h"

#include <cmath>

#include "ui/foundation/cache/AsyncImage.h"
#include "ui/foundation/elements/VisualElementExtensions.h"

namespace ui {

namespace {

struct EdgeLook {
    const char *Image, *ClassName;
};

// Several states share an image and differ only by class. `Unknown` gets the solid path without a
// class.
EdgeLook LookOf(GridEdgeState state) {
    switch (state) {
        using enum GridEdgeState;
        case AvailableChoice:
            return {"node_path_soft", "grid-edge--choice"};
        case AvailableNext:
            return {"node_path_dashed", "grid-edge--reachable"};
        case UnreachableFromGate:
        case UnreachableFromPath:
            return {"node_path_dashed", "grid-edge--unreachable"};
        case UnreachablePreviouslyTravelled:
            return {"node_path_solid", "grid-edge--unreachable-previously-travelled"};
        case UnreachableLocked:
            return {"node_path_slash", "grid-edge--unreachable-locked"};
        case Locked:
            return {"node_path_slash", "grid-edge--locked"};
        case Unlocked:
            return {"node_path_slash", "grid-edge--unlocked"};
        case TravelledThrough:
            return {"node_path_soft", "grid-edge--travelled"};
        case PreviouslyTravelled:
            return {"node_path_solid", "grid-edge--previously-travelled"};
        case Unknown:
            break;
    }
    return {"node_path_solid", ""};
}

}  // namespace

GridEdgeData::GridEdgeData(EdgePtr edge) : Edge(std::move(edge)) {
    // Without an edge nothing is followed, and the properties keep their initial values.
    if (!Edge) return;
    SetID(Edge->ID());
    SetIsGate(Edge->IsGate());
    _changes.Add(Edge->ReachabilityAsObservable().Subscribe(
        [this](MapElementReachability reachability) { SetReachability(reachability); }));
    _changes.Add(Edge->CompleteAsObservable().Subscribe(
        [this](MapElementComplete complete) { SetCompleteState(complete); }));
    // Only an edge with a gate can report being opened.
    if (!Edge->Gate) return;
    _changes.Add(
        Edge->Gate->IsOpenedAsObservable().Subscribe([this](bool isOpen) { SetIsOpen(isOpen); }));
}

GridEdgeState GridEdgeData::StateFromData(const GridEdgeData& data) {
    using enum GridEdgeState;
    const bool isReachable = data.Reachability() != MapElementReachability::Unreachable;
    const bool isCompleted = data.CompleteState() == MapElementComplete::Completed;
    const bool wasCompleted = data.CompleteState() == MapElementComplete::PreviouslyCompleted;
    // Gates are decided first and know just three results. A closed gate that was completed in an
    // earlier run still counts as locked: `Locked` if reachable, otherwise `UnreachableLocked`.
    if (data.IsGate()) {
        if (data.IsOpen() || isCompleted) return Unlocked;
        return isReachable ? Locked : UnreachableLocked;
    }
    // Must precede the next check, since a preview shows this run's completed edges like those of
    // earlier runs.
    if (data.IsPreview() && (isCompleted || wasCompleted)) return PreviouslyTravelled;
    if (isCompleted) return TravelledThrough;
    // Comes before the look at earlier runs, so a choosable edge is offered as a choice even if it
    // was travelled before.
    if (data.Reachability() == MapElementReachability::Choosable) return AvailableChoice;
    if (isReachable) return wasCompleted ? PreviouslyTravelled : AvailableNext;
    return wasCompleted ? UnreachablePreviouslyTravelled : UnreachableFromPath;
}

std::string GridEdgeData::EdgeAssetAddressable() const { return LookOf(State()).Image; }

void GridEdgeData::UpdateComputedProperties() {
    // Derived again at each update, because several properties feed into the state.
    SetState(StateFromData(*this));
    GridElementData::UpdateComputedProperties();
}

void GridEdge::Bind() {
    auto& strip = MustQ(*this, "grid-edge__transform");
    auto& path = MustQ<AsyncImage>(*this, "grid-edge__edge-asset");
    RegisterPropertyChangeCallback("State", [this, &strip, &path](GridEdgeData& data) {
        path.SetImageKey(data.EdgeAssetAddressable());
        // `_stateClass` keeps track of the current class, so that the former one can be replaced.
        ReplaceClass(&strip, _stateClass, LookOf(data.State()).ClassName);
        Run(path, data.State() == GridEdgeState::AvailableChoice);
    });
    const auto place = [this, &strip](GridEdgeData& data) {
        // Shortens the path by `Inset` at both ends to keep it clear of the nodes. If the inset
        // were 5, a way from (0, 0) to (30, 40) would start at (3, 4) with a rest of (24, 32), so
        // a width of 40 and an angle of about 53 degrees.
        const toolkit::Vector2 way = data.End() - data.Start();
        const toolkit::Vector2 inset = way.Normalized() * Inset, rest = way - inset * 2;
        const toolkit::Vector2 from = data.Start() + inset;
        AbsoluteAt(*Parent(), from.x, from.y);
        strip.InlineStyle().SetWidth(toolkit::Length(rest.Length()));
        strip.SetTransformRotation({0, 0, std::atan2(rest.y, rest.x) * engine::RadToDeg});
    };
    // Each end point affects position, width and angle, so both run the whole placement.
    RegisterPropertyChangeCallback("Start", place);
    RegisterPropertyChangeCallback("End", place);
}

void GridEdge::Run(toolkit::Element& path, bool isRunning) {
    // Keeps a running animation from starting over when it should simply go on.
    if (isRunning == _run.IsPlaying()) return;
    _run.End();
    // Stopping midway would otherwise leave the path shifted.
    path.InlineStyle().SetTranslate({});
    if (!isRunning) return;
    // Moves by the distance between two chevrons, which is 12 of the image's 210 units.
    const auto run = _run.Begin();
    // Repeats without end. Since each round moves by exactly one chevron at constant speed, the
    // jump back to the start can't be seen.
    run->Loops = -1;
    run->Insert(0, MarbolenTween::TranslateXFromTo(path, {}, toolkit::Length::Percent(1200 / 210.f),
                                                   0.6f, engine::Ease::Linear));
}

}  // namespace ui
