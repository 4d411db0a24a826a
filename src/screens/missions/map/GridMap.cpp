/*
 * Fills the map's layers with instances for paths, gates and nodes, and pans and zooms by moving
 * and scaling the whole element. Each layer is rebuilt when its list in the data changes. Nodes
 * have positions in map units, which OffsetOf turns into the element's offset at the current zoom.
 * Panning, zooming and centering go through SetOffset, which ends a running glide and applies the
 * limits, whereas the glide itself writes through Place.
 */
#include "screens/missions/map/GridMap.h"

#include <algorithm>
#include <numbers>

#include "engine/device/Preferences.h"
#include "toolkit/core/DrawContext.h"
#include "ui/foundation/cache/AsyncCaches.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/services/AudioEvents.h"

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
    // The preloads were made by the cache, so they are dropped before it is released.
    _preloads.Clear();
    AsyncImageCacheManager::Get().ReleaseCache(CacheName);
}

void GridMap::Bind() {
    _cache.emplace();
    RegisterPropertyChangeCallback("Edges", [this](GridMapData& data) { ShowEdges(data); });
    RegisterPropertyChangeCallback("Gates", [this](GridMapData& data) { ShowGates(data); });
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

/// Adds an instance of `T`'s document at its position on the map. `clicked` is kept by reference,
/// so that it can be replaced later.
template <class T, class Data>
static toolkit::Element& Place(toolkit::Element& layer, const std::shared_ptr<Data>& data,
                               const std::function<void(const Data&)>& clicked) {
    auto& instance = AddInstance(layer, std::string(toolkit::TypeName<T>()));
    AbsoluteCenteredAt(instance, data->Position().x, data->Position().y);
    MustQ<T>(instance).SetDataSource(data);
    // The handler refers to `clicked` and the data without owning them, so both must live as long
    // as it can be called.
    instance
        .template On<toolkit::ClickEvent>([&clicked, &data = *data](auto&) {
            if (!clicked) return;
            PlayAudioEvent(AudioEvents::Select);
            clicked(data);
        })
        .Keep();
    return instance;
}

void GridMap::ShowGates(const GridMapData& data) {
    auto& layer = MustQ(*this, "gate-container");
    layer.Clear();
    for (const auto& gate : data.Gates()) Place<GridGate>(layer, gate, OnGateClicked);
}

/// Returns the position of the player's node, or of the first node if the player isn't on the map.
static Vector2 PlayersPosition(const GridMapData& data) {
    // There must be at least one node, because front() is the fallback. Both callers check this
    // first.
    const auto& nodes = data.Nodes();
    const auto isHere = [](const auto& node) {
        const GridNodeElementData& element = *node->TemplateData()->NodeElement();
        // A mission node is asked directly. The element's own flag counts only where there is no
        // such node and the owner sets the properties.
        return element.Node() ? element.Node()->IsHere() : element.IsHere();
    };
    const auto here = std::ranges::find_if(nodes, isHere);
    return (here == nodes.end() ? nodes.front() : *here)->Position();
}

void GridMap::ShowNodes(const GridMapData& data) {
    auto& layer = MustQ(*this, "node-container");
    layer.Clear();
    for (const auto& node : data.Nodes()) {
        Place<GridNode>(layer, node, OnNodeClicked)
            .SetName("grid-node__" + node->TemplateData()->NodeElement()->ID());
    }
    // An empty list doesn't count as centered, so the first list with nodes still gets centered.
    // Later lists leave the view where it is.
    if (_wasCentered || data.Nodes().empty()) return;
    _wasCentered = true;
    CenterOnPosition(PlayersPosition(data));
}

void GridMap::GlideToPlayer() {
    const GridMapData* const data = DataSourceOfType();
    if (!_wasCentered || !data || data->Nodes().empty()) return;
    const Vector2 from = _offset, way = OffsetOf(PlayersPosition(*data)) - from;
    // Uses Place because SetOffset would end this very animation. The target needs no clamping, as
    // it is the position of a node and so lies within the limits.
    _glide.Begin()->Insert(
        0, MarbolenTween::FloatUpdate(0, 1, 0.6f, engine::Ease::InOutSine, 0,
                                      [=, this](float share) { Place(from + way * share); }));
}

void GridMap::SetZoom(float zoom) {
    // An offset is a distance in map units times the zoom, so it grows in proportion: from zoom 1
    // to 2, an offset of 100 becomes 200. This line needs the old _zoom, while SetOffset needs the
    // new one for its limits.
    _offset = _offset * (zoom / _zoom);
    _zoom = zoom;
    SetTransformScale({zoom, zoom, 1});
    SetOffset(_offset);
}

void GridMap::SetOffset(Vector2 offset) {
    _glide.End();
    const GridMapData* const data = DataSourceOfType();
    if (data && !data->Nodes().empty()) {
        Vector2 first = data->Nodes().front()->Position(), last = first;
        for (const auto& node : data->Nodes()) {
            const Vector2 at = node->Position();
            first = {std::min(first.x, at.x), std::min(first.y, at.y)};
            last = {std::max(last.x, at.x), std::max(last.y, at.y)};
        }
        // The directions are reversed, since the map moves left to show what is on the right. With
        // a width of 400, zoom 1 and nodes from x = 100 to 700, the offset ranges from -500 to
        // 100, so 250 becomes 100. A single node leaves just one possible offset.
        const Vector2 least = OffsetOf(last), most = OffsetOf(first);
        offset = {std::clamp(offset.x, least.x, most.x), std::clamp(offset.y, least.y, most.y)};
    }
    Place(offset);
}

void GridMap::Place(Vector2 offset) {
    _offset = offset;
    SetTransformPosition({offset.x, offset.y, 0});
}

Vector2 GridMap::OffsetOf(Vector2 position) const {
    // The map is scaled around its center.
    return (Vector2{Layout().width, Layout().height} * 0.5f - position) * _zoom;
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
                // The corners lie at 30, 90, 150 degrees and so on, which gives each cell a corner
                // at its top and bottom. ClosePath draws the sixth side.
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
