#pragma once

#include <vector>

#include "fight/figures/Skeleton.h"

namespace fight {

/// A building block of a figure's body, attached to a bone: a cone with round ends or a box with
/// rounded edges.
///
/// The JSON form is {"on": "arm", "from": [x, y, z], "to": [x, y, z], "r": [at from, at to]} or
/// {"on": "chest", "at": [x, y, z], "box": [half sizes], "r": rounding, "turn": [degrees]}.
/// "stretch" scales the cross-section along each axis. "soft" is how smoothly the shape blends into
/// the earlier ones. "cut" subtracts the shape instead of adding it. "pair" adds its mirror image,
/// and "times" repeats it, each time moved by "step". On arms and legs, y is relative to the bone's
/// length and x points outward, so that one shape serves both sides.
///
/// {"strand": "tail", "r": [at each of its points]} is hair or cloth. "lobes" is a number of bulges
/// for each bone, which make it look plaited.
struct Shape {
    int Bone = 0;
    bool IsBox = false, IsCut = false;
    float Soft = 0;
    Vector3 Middle;   ///< first end of a cone or center of a box, in the figure's space
    Vector3 Axes[3];  ///< the shape's own axes, divided by the stretch
    Vector3 Along;    ///< vector to the other end or half the box, in these axes
    float RadiusA = 0, RadiusB = 0;
    float Narrowest = 1;  ///< smallest stretch, so that distances are never overestimated

    float Distance(Vector3 p) const;
    /// Returns the radius of a sphere around `Middle` that contains the shape.
    float Reach() const;
};

/// The thickness of the anatomy at each bone, relative to the standard hero's.
using Girth = std::vector<float>;

/// Appends the shapes of a JSON list. Shapes with `girth` are anatomy and scale with the lengths of
/// the bones.
void ReadShapes(const base::Json& list, const Skeleton& skeleton, const Girth* girth,
                std::vector<Shape>& shapes);

/// Returns the distance to all shapes together. Each shape blends into the earlier ones or cuts
/// them.
float Distance(const std::vector<const Shape*>& shapes, Vector3 p);

}  // namespace fight
