#pragma once

#include <cstdint>
#include <string>

#include "engine/math/Math.h"
#include "hex/assets/math/common/coordinate_systems.pb.h"

namespace hex {

/// Lays cells with a point at the top out in rows, of which every second one, counted from the top,
/// is shifted to the right by half a cell.
struct HexGridResolver {
    using OffsetCoord = assets::math::common::OffsetCoord;

    bool Contains(const OffsetCoord& coord) const { return CellOf(coord).IsInside; }
    /// The middle of the cell, where that of the top left one is (0, 0). Only its number in the
    /// grid counts: a column too many is the first one of the next row. (0, 0) outside the grid.
    engine::Vector2 GetPosition(const OffsetCoord& coord) const;
    /// "(column, row)"; empty outside the grid and without labels.
    std::string GetLabel(const OffsetCoord& coord) const;

    uint32_t Rows = 0;
    uint32_t Columns = 0;
    float Size = 0;  ///< from a cell's middle to its corners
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
