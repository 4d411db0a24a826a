#pragma once

#include <cstdint>

namespace toolkit {

/// What the layout of an element remembers of its last passes, so that unchanged parts of the tree
/// cost nothing. Pairs are of x and y.
struct LayoutState {
    struct Measured {
        float Limit[2];
        bool Exact[2];
        float Size[2];
    };

    Measured Known[4];
    uint8_t Count = 0, Next = 0;
    bool Placed = false;                  // its children lie where they belong, for the size it has
    float Before[2] = {}, After[2] = {};  // border and padding: left, top; right, bottom
};

}  // namespace toolkit
