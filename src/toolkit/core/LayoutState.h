#pragma once

#include <cstdint>
#include <limits>

namespace toolkit {

/// What the layout of an element remembers of its last passes, so that unchanged parts of the tree
/// cost nothing. Pairs are of x and y.
struct LayoutState {
    /// Border and padding: left, top; right, bottom.
    struct Edges {
        float Before[2] = {}, After[2] = {};

        friend bool operator==(const Edges&, const Edges&) = default;
        float Sum(int axis) const { return Before[axis] + After[axis]; }
    };
    struct Measured {
        float Width, Edge[2], Height;
    };
    static constexpr float Unknown = std::numeric_limits<float>::quiet_NaN();

    Measured Known[4];  // the height that the content takes at a width
    uint8_t Count = 0, Next = 0;
    bool Placed = false;          // its children lie where they belong, for the size it has
    bool DefiniteHeight = false;  // of which its children may take a share
    float ContentWidth[2] = {Unknown, Unknown};  // with no line broken, with all
    Edges Edge;
};

}  // namespace toolkit
