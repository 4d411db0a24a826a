#pragma once

#include "missions/state/MapWithState.h"
#include "screens/missions/map/GridElementData.h"
#include "ui/foundation/elements/VisualElementWithSubscriptionsOf.h"
#include "ui/foundation/tween/Animation.h"

namespace ui {

/// How a path between two nodes is drawn.
enum class GridEdgeState : int32_t {
    Unknown,
    AvailableChoice,
    AvailableNext,
    UnreachableFromGate,
    UnreachableFromPath,
    UnreachablePreviouslyTravelled,
    UnreachableLocked,
    Locked,
    Unlocked,
    TravelledThrough,
    PreviouslyTravelled
};

class GridEdgeData : public GridElementData {
public:
    using EdgePtr = missions::MapWithState::EdgePtr;

    /// Keeps the data up to date with the edge and its gate.
    explicit GridEdgeData(EdgePtr edge = nullptr);

    static GridEdgeState StateFromData(const GridEdgeData& data);
    /// Returns the image key of the path.
    std::string EdgeAssetAddressable() const;
    void UpdateComputedProperties() override;

    const EdgePtr Edge;

    UI_PROP(bool, IsGate, false)
    UI_PROP(bool, IsOpen, false)   ///< whether the gate is open
    UI_PROP(GridEdgeState, State)  ///< computed from the other properties
    // The centers of both nodes, in map units.
    UI_PROP(toolkit::Vector2, Start)
    UI_PROP(toolkit::Vector2, End)

private:
    base::DisposableCollection _changes;
};

/// Shows the path's image in "grid-edge__edge-asset". The surrounding "grid-edge__transform" is
/// rotated from one node to the other. The element positions its document's instance on the map.
class GridEdge : public VisualElementWithSubscriptionsOf<GridEdgeData> {
public:
    /// Length of the gap between the path and each node.
    static constexpr float Inset = 8;

protected:
    void Bind() override;

private:
    /// Starts or stops the moving chevrons, which mark a path that can be chosen.
    void Run(toolkit::Element& path, bool isRunning);

    std::string _stateClass;  // the state's class on "grid-edge__transform"
    Animation _run{*this};
};

}  // namespace ui
