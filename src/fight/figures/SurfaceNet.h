#pragma once

#include "fight/figures/Draft.h"
#include "fight/figures/Shape.h"

namespace fight {

std::vector<const Shape*> All(const std::vector<Shape>& shapes);

/// The distance field of a part. For a stamp, it is that of the part below, raised a little and
/// limited by the stamp's own shapes.
struct Field {
    std::vector<const Shape*> Shapes, Below;
    float Raise = 0;

    float operator()(Vector3 p) const;
    /// Returns the gradient, which points out of the surface. A larger `size` ignores small dents.
    Vector3 Slope(Vector3 p, float size = 0.0015f) const;
    /// Returns an equivalent field for points within `size` of `middle`, reduced to the shapes that
    /// matter there.
    Field Near(Vector3 middle, float size) const;
};

/// Generates a mesh of a field's surface, which lies around the shapes. There is one corner in each
/// grid cell that the surface passes through.
Draft Cover(const Field& field, const std::vector<Shape>& shapes, float cell);

}  // namespace fight
