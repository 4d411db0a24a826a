#pragma once

#include "missions/hex/HexGridResolver.h"
#include "screens/missions/map/GridEdge.h"
#include "screens/missions/map/GridGate.h"
#include "screens/missions/map/GridNode.h"
#include "ui/foundation/tween/Animation.h"
#include "ui/foundation/tween/PanAndZoom.h"

namespace ui {

/// The contents of a map. The lists are always replaced as a whole.
class GridMapData : public VisualElementData {
public:
    using NodeList = std::vector<std::shared_ptr<GridNodeData>>;
    using EdgeList = std::vector<std::shared_ptr<GridEdgeData>>;
    using GateList = std::vector<std::shared_ptr<GridGateData>>;

    hex::HexGridResolver Cells;

    UI_PROP(NodeList, Nodes)
    UI_PROP(EdgeList, Edges)
    UI_PROP(GateList, Gates)
};

/// Keeps the images of paths in memory for as long as it lives.
class GridMapCache {
public:
    GridMapCache();
    ~GridMapCache();
    GridMapCache(const GridMapCache&) = delete;

private:
    base::DisposableCollection _preloads;
};

/// Draws a map in the layers "edge-container", "gate-container" and "node-container", and reports
/// taps. At first the player's node is centered. Developers can show the cells in "hex-grid" by
/// setting the preference "missionmap_show_hexgrid" to 1.
class GridMap : public VisualElementWithSubscriptionsOf<GridMapData>, public IPanAndZoomable {
public:
    std::function<void(const GridNodeData&)> OnNodeClicked;
    std::function<void(const GridGateData&)> OnGateClicked;

    float Zoom() const override { return _zoom; }
    /// Keeps the center of the view in place.
    void SetZoom(float zoom) override;
    toolkit::Vector2 Offset() const override { return _offset; }
    /// Keeps the center of the view between the outermost nodes.
    void SetOffset(toolkit::Vector2 offset) override;
    /// `position` is in map units.
    void CenterOnPosition(toolkit::Vector2 position) { SetOffset(OffsetOf(position)); }
    /// Moves the map smoothly to the player's node. Panning interrupts the animation.
    void GlideToPlayer();

protected:
    void Bind() override;
    void OnDetach() override { _cache.reset(); }

private:
    void ShowNodes(const GridMapData& data);
    void ShowEdges(const GridMapData& data);
    void ShowGates(const GridMapData& data);
    toolkit::Vector2 OffsetOf(toolkit::Vector2 position) const;
    void Place(toolkit::Vector2 offset);
    void DrawCells(toolkit::DrawContext& context) const;

    std::optional<GridMapCache> _cache;
    bool _wasCentered = false;
    float _zoom = 1;
    toolkit::Vector2 _offset;
    Animation _glide{*this};
};

}  // namespace ui
