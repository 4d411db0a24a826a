/*
 * Turns a cell's column and row into a running index, and that index into a position or a label.
 */
#include "missions/hex/HexGridResolver.h"

#include <numbers>

#include "base/CompositeFormat.h"

namespace hex {

// Only the index is checked: with 3 columns, index 3 becomes row 1, column 0. Without columns the
// check returns before the divisions by zero.
HexGridResolver::Cell HexGridResolver::CellOf(const OffsetCoord& coord) const {
    const int64_t row = int64_t{coord.row()} - TopLeft.row();
    const int64_t column = int64_t{coord.col()} - TopLeft.col();
    const int64_t index = row * Columns + column;
    if (index < 0 || index >= int64_t{Rows} * Columns) return {0, 0, false};
    return {index / Columns, index % Columns, true};
}

engine::Vector2 HexGridResolver::GetPosition(const OffsetCoord& coord) const {
    const Cell cell = CellOf(coord);
    if (!cell.IsInside) return {};
    const auto width = static_cast<float>(Size * std::numbers::sqrt3);
    // `Row` counts from the top left cell, so the parity of the coordinate itself doesn't matter.
    const float shift = cell.Row % 2 == 1 ? width * 0.5f : 0;
    return {width * static_cast<float>(cell.Column) + shift,
            Size * 1.5f * static_cast<float>(cell.Row)};
}

std::string HexGridResolver::GetLabel(const OffsetCoord& coord) const {
    const Cell cell = CellOf(coord);
    if (!IncludeLabels || !cell.IsInside) return "";
    return base::CompositeFormat("({0}, {1})", cell.Column + TopLeft.col(),
                                 cell.Row + TopLeft.row());
}

}  // namespace hex
