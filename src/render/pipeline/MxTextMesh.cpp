/*
 * Turns a text into a flat mesh of triangles. The toolkit lays out the lines, cairo supplies the
 * outline of each glyph, TakeEdges converts that outline to directed edges in units of the font
 * size, and Fill covers its inside with trapezoids. All glyphs go into one mesh but are filled one
 * by one, so the outlines of neighbors that overlap can't affect each other. GetMesh does this
 * work once and then returns the same mesh until Destroy, which makes references returned earlier
 * invalid.
 */
#include "render/pipeline/MxTextMesh.h"

#include <cairo.h>

#include <algorithm>
#include <limits>

#include "toolkit/look/TextBlock.h"

namespace render {

using engine::Vector2;

namespace {

constexpr float FontSize = 64;  // large enough for smooth curves

/// A segment of an outline, from its lower to its upper end.
struct Edge {
    Vector2 From, To;
    int Winding;

    // Gives x on the edge at this height. The division needs an edge that isn't horizontal, which
    // TakeEdges ensures.
    float At(float y) const { return From.x + (To.x - From.x) * (y - From.y) / (To.y - From.y); }
};

/// Returns the edges of the context's current path, and clears the path.
std::vector<Edge> TakeEdges(cairo_t* context) {
    std::vector<Edge> edges;
    Vector2 start, last;
    // Stores each segment with its lower end first and keeps its original direction as the
    // winding: 1 for upward, -1 for downward. Horizontal segments are dropped, since the
    // trapezoids between the other edges already end at their height.
    const auto lineTo = [&](Vector2 to) {
        if (to.y > last.y) edges.push_back({last, to, 1});
        if (to.y < last.y) edges.push_back({to, last, -1});
        last = to;
    };
    // The flat copy replaces curves with short lines, so the loop meets only moves, lines and
    // closings.
    cairo_path_t* const path = cairo_copy_path_flat(context);
    for (int i = 0; i < path->num_data; i += path->data[i].header.length) {
        const cairo_path_data_t* const step = &path->data[i];
        // A closing step has no point of its own; it leads back to where the contour began.
        if (step->header.type == CAIRO_PATH_CLOSE_PATH) {
            lineTo(start);
            continue;
        }
        // The y axis of cairo points down and that of the mesh up, hence the minus. At a font size
        // of 64, the point (32, -64) becomes (0.5, 1).
        const Vector2 to{static_cast<float>(step[1].point.x / FontSize),
                         static_cast<float>(-step[1].point.y / FontSize)};
        if (step->header.type == CAIRO_PATH_MOVE_TO) {
            start = last = to;
        } else {
            lineTo(to);
        }
    }
    cairo_path_destroy(path);
    cairo_new_path(context);
    return edges;
}

void AddTrapezoid(engine::Mesh& mesh, const Edge& left, const Edge& right, float low, float high) {
    const auto first = static_cast<std::uint32_t>(mesh.Positions.size());
    for (const float y : {low, high}) {
        mesh.Positions.push_back({left.At(y), y, 0});
        mesh.Positions.push_back({right.At(y), y, 0});
    }
    // Corners 0 and 1 are the lower left and right, 2 and 3 the upper ones. Both triangles run
    // clockwise with x to the right and y up, which makes them face −z.
    for (const std::uint32_t corner : {0, 2, 1, 1, 2, 3}) mesh.Indices.push_back(first + corner);
}

/// Fills the inside with trapezoids. They are cut at all heights at which an edge begins or ends.
void Fill(engine::Mesh& mesh, const std::vector<Edge>& edges) {
    std::vector<float> heights;
    for (const Edge& edge : edges) heights.insert(heights.end(), {edge.From.y, edge.To.y});
    std::ranges::sort(heights);
    heights.erase(std::unique(heights.begin(), heights.end()), heights.end());
    std::vector<const Edge*> crossed;
    // No edge begins or ends between two neighboring heights, so an edge either spans the whole
    // band or misses it. Without edges, as for a space, nothing is added.
    for (size_t i = 1; i < heights.size(); ++i) {
        const float low = heights[i - 1], high = heights[i], middle = (low + high) / 2;
        crossed.clear();
        for (const Edge& edge : edges) {
            if (edge.From.y <= low && edge.To.y >= high) crossed.push_back(&edge);
        }
        // Edges that share an end have the same x at the top or bottom of the band, so only the
        // middle gives them a clear order.
        std::ranges::sort(crossed, {}, [&](const Edge* edge) { return edge->At(middle); });
        int winding = 0;
        const Edge* left = nullptr;
        for (const Edge* const edge : crossed) {
            // A span starts where the winding leaves 0 and ends where it returns to 0. Halfway up
            // an "O", whose two contours run in opposite directions, the sums are 1, 0, 1, 0 or
            // their negatives: two trapezoids with the hole between them.
            if (winding == 0) left = edge;
            winding += edge->Winding;
            if (winding == 0) AddTrapezoid(mesh, *left, *edge, low, high);
        }
    }
}

}  // namespace

engine::Mesh& MxTextMesh::GetMesh() {
    if (_mesh) return *_mesh;
    _mesh = std::make_unique<engine::Mesh>();
    toolkit::TextStyle style;
    style.FontSize = FontSize;
    const toolkit::TextBlock text(
        std::make_shared<toolkit::ShapedText>(toolkit::RichText::Parse(_text, false), style),
        std::numeric_limits<float>::infinity(), style);
    // Nothing is painted on this surface; cairo just needs one to create a context that can build
    // paths.
    cairo_surface_t* const surface = cairo_recording_surface_create(CAIRO_CONTENT_ALPHA, nullptr);
    cairo_t* const context = cairo_create(surface);
    cairo_set_font_size(context, FontSize);
    float top = 0;
    for (const toolkit::TextBlock::Line& line : text.Lines()) {
        // Subtracting the first baseline puts the first line at y = 0 and later lines below it.
        const float baseline = top + line.Baseline - text.Lines()[0].Baseline;
        top += line.Height;
        for (const toolkit::TextBlock::PlacedRun& placed : line.Runs) {
            const toolkit::GlyphRun& run = text.Shaped().Runs()[placed.Run];
            if (!run.Font) continue;
            cairo_set_font_face(context, run.Font->Face);
            float x = placed.x;
            for (uint32_t i = placed.First; i < placed.Last; ++i) {
                const toolkit::Glyph& glyph = run.Glyphs[i];
                const cairo_glyph_t shape{glyph.Id, x + glyph.x * FontSize,
                                          baseline + glyph.y * FontSize};
                cairo_glyph_path(context, &shape, 1);
                Fill(*_mesh, TakeEdges(context));
                x += text.AdvanceOf(glyph);
            }
        }
    }
    cairo_destroy(context);
    cairo_surface_destroy(surface);
    _mesh->Apply();
    return *_mesh;
}

}  // namespace render
