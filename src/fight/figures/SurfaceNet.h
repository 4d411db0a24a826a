#pragma once

#include "fight/figures/Draft.h"
#include "fight/figures/Shape.h"

namespace fight {

std::vector<const Shape*> All(const std::vector<Shape>& shapes);

/// What a part looks like from a point: its shapes or, for a stamp, the surface below it, lifted a
/// little and limited by the shapes.
struct Field {
    std::vector<const Shape*> Shapes, Below;
    float Raise = 0;

    float operator()(Vector3 p) const;
    /// Out of the surface; seen a little from afar, small dents don't count.
    Vector3 Slope(Vector3 p, float size = 0.0015f) const;
    /// The same within a ball of that size around the middle, with the shapes that matter there.
    Field Near(Vector3 middle, float size) const;
};

/// Covers a field's surface, which lies around the shapes, with a net: one knot in each cell that
/// it passes through.
Draft Cover(const Field& field, const std::vector<Shape>& shapes, float cell);

}  // namespace fight
