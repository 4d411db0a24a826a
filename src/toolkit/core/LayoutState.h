#pragma once

#include <cstdint>
#include <limits>

namespace toolkit {

/// Cached results of the last layouts of an element, so that unchanged parts of the tree cost
/// nothing. Arrays of two contain the values for x and y.
struct LayoutState {
    /// The widths of border and padding: left and top, then right and bottom.
    struct Edges {
        float Before[2] = {}, After[2] = {};

        friend bool operator==(const Edges&, const Edges&) = default;
        float Sum(int axis) const { return Before[axis] + After[axis]; }
    };
    struct Measured {
        float Width, Edge[2], Height;
    };
    static constexpr float Unknown = std::numeric_limits<float>::quiet_NaN();

    Measured Known[4];  // the heights of the content at certain widths
    uint8_t Count = 0, Next = 0;
    bool Placed = false;          // the children are placed correctly for the current size
    bool DefiniteHeight = false;  // percentage heights of children can refer to it
    float ContentWidth[2] = {Unknown, Unknown};  // without line breaks, and with all possible ones
    Edges Edge;
};

}  // namespace toolkit
