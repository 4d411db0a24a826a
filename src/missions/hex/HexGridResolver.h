#pragma once

#include <cstdint>
#include <string>

#include "engine/math/Math.h"
#include "hex/assets/math/common/coordinate_systems.pb.h"

namespace hex {

/// Arranges hexagonal cells, which have a corner at the top, in rows. Every second row, counted
/// from the top, is shifted to the right by half a cell.
struct HexGridResolver {
    using OffsetCoord = assets::math::common::OffsetCoord;

    bool Contains(const OffsetCoord& coord) const { return CellOf(coord).IsInside; }
    /// Returns the center of the cell, relative to the center of the top left cell. Cells are
    /// identified by their index in the grid, so the column after the last one is the first column
    /// of the next row. Returns (0, 0) outside the grid.
    engine::Vector2 GetPosition(const OffsetCoord& coord) const;
    /// Returns "(column, row)". Empty outside the grid, or if `IncludeLabels` is false.
    std::string GetLabel(const OffsetCoord& coord) const;

    uint32_t Rows = 0;
    uint32_t Columns = 0;
    float Size = 0;  ///< distance from a cell's center to its corners
    OffsetCoord TopLeft;
    bool IncludeLabels = false;

private:
    struct Cell {
        int64_t Row, Column;
        bool IsInside;
    };
    Cell CellOf(const OffsetCoord& coord) const;
};

}  // namespace hex
