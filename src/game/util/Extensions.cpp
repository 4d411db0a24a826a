/*
 * Divides rectangles, collects descendant nodes and shortens strings. The split functions leave
 * their input alone, while the cut functions shrink the given rectangle, so successive cuts lay
 * out an area piece by piece.
 */
#include "game/util/Extensions.h"

#include <algorithm>

#include "engine/core/Node.h"

namespace game {

using engine::Rect;

namespace RectExtensions {

std::vector<Rect> SplitHorizontal(const Rect& rect, int columns, float spacing) {
    // Counts below 2, including 0 and negative ones, give the whole rectangle and never reach the
    // division.
    if (columns < 2) return {rect};
    // There is one gap fewer than columns. A width of 320 with 4 columns and spacing 8 gives (320
    // - 24) / 4 = 74, so the parts start 82 apart.
    const float width = (rect.width - (columns - 1) * spacing) / columns;
    std::vector<Rect> parts;
    for (int i = 0; i < columns; ++i) {
        parts.push_back({rect.x + i * (width + spacing), rect.y, width, rect.height});
    }
    return parts;
}

std::vector<Rect> SplitVertical(const Rect& rect, int rows, float spacing) {
    if (rows < 2) return {rect};
    const float height = (rect.height - (rows - 1) * spacing) / rows;
    std::vector<Rect> parts;
    for (int i = 0; i < rows; ++i) {
        parts.push_back({rect.x, rect.y + i * (height + spacing), rect.width, height});
    }
    return parts;
}

std::vector<std::vector<Rect>> SplitGrid(const Rect& rect, int rows, int columns, float spacing) {
    std::vector<std::vector<Rect>> grid;
    for (const Rect& row : SplitVertical(rect, rows, spacing)) {
        grid.push_back(SplitHorizontal(row, columns, spacing));
    }
    return grid;
}

Rect CutLeft(Rect& rect, float amount) {
    const float width = std::min(rect.width, amount);
    // Must be built before `rect.x` moves, or the strip would start at its own right edge.
    const Rect strip{rect.x, rect.y, width, rect.height};
    rect.x += width;
    rect.width -= width;
    return strip;
}

Rect CutRight(Rect& rect, float amount) {
    const float width = std::min(rect.width, amount);
    // Shrinks first, so that `Right()` is already the strip's left edge. `CutBottom` does the same
    // with `Bottom()`.
    rect.width -= width;
    return {rect.Right(), rect.y, width, rect.height};
}

Rect CutTop(Rect& rect, float amount) {
    const float height = std::min(rect.height, amount);
    const Rect strip{rect.x, rect.y, rect.width, height};
    rect.y += height;
    rect.height -= height;
    return strip;
}

Rect CutBottom(Rect& rect, float amount) {
    const float height = std::min(rect.height, amount);
    rect.height -= height;
    return {rect.x, rect.Bottom(), rect.width, height};
}

Rect AddBottom(const Rect& rect, float amount) {
    return {rect.x, rect.Bottom(), rect.width, amount};
}

}  // namespace RectExtensions

std::vector<engine::Node*> GetChildrenRecursive(const engine::Node& node) {
    std::vector<engine::Node*> all;
    for (const auto& child : node.Children()) {
        // The pointers don't own the nodes and are valid only as long as the tree keeps them.
        all.push_back(child.get());
        std::ranges::copy(GetChildrenRecursive(*child), std::back_inserter(all));
    }
    return all;
}

std::string_view WithoutQuery(std::string_view url) {
    // Also drops a fragment. With neither character, `npos` makes `substr` return everything. The
    // result points into the caller's text.
    return url.substr(0, url.find_first_of("?#"));
}

std::string_view TrimIfEndsWith(std::string_view text, std::string_view suffix) {
    // Removes the suffix once: "a.b.b" without ".b" is "a.b".
    return text.ends_with(suffix) ? text.substr(0, text.size() - suffix.size()) : text;
}

}  // namespace game
