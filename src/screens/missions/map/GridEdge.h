#pragma once

#include "missions/state/MapWithState.h"
#include "screens/missions/map/GridElementData.h"
#include "ui/foundation/elements/VisualElementWithSubscriptionsOf.h"
#include "ui/foundation/tween/Animation.h"

namespace ui {

/// How a path between two nodes looks.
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

    /// Follows the edge and its gate from now on.
    explicit GridEdgeData(EdgePtr edge = nullptr);

    static GridEdgeState StateFromData(const GridEdgeData& data);
    /// The path's image key.
    std::string EdgeAssetAddressable() const;
    void UpdateComputedProperties() override;

    const EdgePtr Edge;

    UI_PROP(bool, IsGate, false)
    UI_PROP(bool, IsOpen, false)   ///< the gate is
    UI_PROP(GridEdgeState, State)  ///< follows from the others
    // The middles of its nodes, in units of the map.
    UI_PROP(toolkit::Vector2, Start)
    UI_PROP(toolkit::Vector2, End)

private:
    base::DisposableCollection _changes;
};

/// The path's picture in "grid-edge__edge-asset", on the strip "grid-edge__transform" that turns
/// from one node to the other. It places its document's instance on the map.
class GridEdge : public VisualElementWithSubscriptionsOf<GridEdgeData> {
public:
    /// How much of the way at each node is left free.
    static constexpr float Inset = 8;

protected:
    void Bind() override;

private:
    /// The chevrons of a path that can be chosen.
    void Run(toolkit::Element& path, bool isRunning);

    std::string _stateClass;  // on the strip
    Animation _run{*this};
};

}  // namespace ui
