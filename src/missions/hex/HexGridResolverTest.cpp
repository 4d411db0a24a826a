/*
 * Checks positions and labels, inside and outside a grid of two rows and three columns that starts
 * at column 5, row 7.
 */
#include "missions/hex/HexGridResolver.h"

#include <gtest/gtest.h>

#include "platform/testing/Parse.h"

namespace hex {
namespace {

using platform::Parse;
using OffsetCoord = HexGridResolver::OffsetCoord;

TEST(HexGridResolver, EverySecondRowFromTheTopIsShifted) {
    const HexGridResolver grid{2, 3, 1, Parse<OffsetCoord>("col: 5 row: 7"), true};
    const struct {
        int column, row;
        engine::Vector2 place;
        const char* label;
    } cases[] = {
        {5, 7, {0, 0}, "(5, 7)"},
        {7, 7, {3.4641016f, 0}, "(7, 7)"},
        {5, 8, {0.8660254f, 1.5f}, "(5, 8)"},
        {7, 8, {4.3301268f, 1.5f}, "(7, 8)"},
        {8, 7, {0.8660254f, 1.5f}, "(5, 8)"},
        {8, 8, {0, 0}, ""},
        {0, 0, {0, 0}, ""},
    };
    // Column 8 of row 7 has index 3 and so stands for column 5 of row 8. Column 8 of row 8 has
    // index 6, the first one past the end.
    for (const auto& [column, row, place, label] : cases) {
        OffsetCoord coord;
        coord.set_col(column);
        coord.set_row(row);
        EXPECT_EQ(grid.GetPosition(coord), place) << column << " " << row;
        EXPECT_EQ(grid.GetLabel(coord), label) << column << " " << row;
    }
    // A default grid has no cells.
    EXPECT_EQ(HexGridResolver{}.GetPosition({}), engine::Vector2());
}

}  // namespace
}  // namespace hex
