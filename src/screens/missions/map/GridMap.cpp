#include "screens/missions/map/GridMap.h"

#include <algorithm>
#include <numbers>

#include "engine/device/Preferences.h"
#include "toolkit/look/DrawContext.h"
#include "ui/foundation/cache/AsyncCaches.h"
#include "ui/foundation/elements/VisualElementExtensions.h"

using toolkit::Vector2;

namespace ui {

static constexpr const char* CacheName = "GridMap";

GridMapCache::GridMapCache() {
    auto& cache = AsyncImageCacheManager::Get().SetupCache(CacheName, 100);
    for (const char* const path :
         {"node_path_soft", "node_path_dashed", "node_path_solid", "node_path_slash"}) {
        _preloads.Add(cache.PreloadImage(path));
    }
}

GridMapCache::~GridMapCache() {
    _preloads.Clear();
    AsyncImageCacheManager::Get().ReleaseCache(CacheName);
}

void GridMap::Bind() {
    _cache.emplace();
    RegisterPropertyChangeCallback("Edges", [this](GridMapData& data) { ShowEdges(data); });
    RegisterPropertyChangeCallback("Nodes", [this](GridMapData& data) { ShowNodes(data); });
    auto& cells = MustQ(*this, "hex-grid");
    if (engine::Preferences::GetInt("missionmap_show_hexgrid") == 1) {
        Subs.Add(cells.OnDraw([this](toolkit::DrawContext& context) { DrawCells(context); }));
    }
}

void GridMap::ShowEdges(const GridMapData& data) {
    auto& layer = MustQ(*this, "edge-container");
    layer.Clear();
    for (const auto& edge : data.Edges()) AddInstance<GridEdge>(layer).SetDataSource(edge);
}

void GridMap::ShowNodes(const GridMapData& data) {
    auto& layer = MustQ(*this, "node-container");
    layer.Clear();
    for (const auto& node : data.Nodes()) {
        auto& instance = AddInstance(layer, "GridNode");
        instance.SetName("grid-node__" + node->TemplateData()->NodeElement()->ID());
        AbsoluteCenteredAt(instance, node->Position().x, node->Position().y);
        MustQ<GridNode>(instance).SetDataSource(node);
        instance
            .On<toolkit::ClickEvent>([this, &node = *node](auto&) {
                if (OnNodeClicked) OnNodeClicked(node);
            })
            .Keep();
    }
    if (!std::exchange(_wasCentered, _wasCentered || !data.Nodes().empty())) CenterOnPlayer(data);
}

void GridMap::CenterOnPlayer(const GridMapData& data) {
    const auto& nodes = data.Nodes();
    if (nodes.empty()) return;
    const auto here = std::ranges::find_if(
        nodes, [](const auto& node) { return node->TemplateData()->NodeElement()->IsHere(); });
    CenterOnPosition((here == nodes.end() ? nodes.front() : *here)->Position());
}

void GridMap::SetZoom(float zoom) {
    _offset = _offset * (zoom / _zoom);
    _zoom = zoom;
    SetTransformScale({zoom, zoom, 1});
    SetOffset(_offset);
}

void GridMap::SetOffset(Vector2 offset) {
    _offset = offset;
    SetTransformPosition({offset.x, offset.y, 0});
}

void GridMap::CenterOnPosition(Vector2 position) {
    // It is scaled about its middle.
    SetOffset((Vector2{Layout().width, Layout().height} * 0.5f - position) * _zoom);
}

void GridMap::DrawCells(toolkit::DrawContext& context) const {
    const GridMapData* const data = DataSourceOfType();
    if (!data) return;
    const hex::HexGridResolver& cells = data->Cells;
    toolkit::Painter& painter = context.Painter;
    painter.StrokeColor = toolkit::Color::White;
    hex::HexGridResolver::OffsetCoord at;
    for (uint32_t row = 0; row < cells.Rows; ++row) {
        for (uint32_t column = 0; column < cells.Columns; ++column) {
            at.set_row(cells.TopLeft.row() + row);
            at.set_col(cells.TopLeft.col() + column);
            const Vector2 middle = cells.GetPosition(at);
            painter.BeginPath();
            for (int corner = 0; corner < 6; ++corner) {
                const float angle = (corner + 0.5f) * std::numbers::pi_v<float> / 3;
                const Vector2 to = middle + Vector2{std::cos(angle), std::sin(angle)} * cells.Size;
                corner == 0 ? painter.MoveTo(to) : painter.LineTo(to);
            }
            painter.ClosePath();
            painter.Stroke();
        }
    }
}

}  // namespace ui
