#pragma once

#include <vector>

#include "fight/figures/Skeleton.h"

namespace fight {

/// A soft body on a bone: a rounded cone or a box with round edges.
///
/// As text: {"on": "arm", "from": [x, y, z], "to": [x, y, z], "r": [at from, at to]} or
/// {"on": "chest", "at": [x, y, z], "box": [half sizes], "r": rounding, "turn": [degrees]}.
/// "stretch" widens its cross-section by axis, "soft" is how far it melts into what stands before
/// it, "cut" takes away instead, "pair" adds the mirrored twin, "times" repeats it, each a "step"
/// further. On arms and legs y is a share of the bone's length and x points outwards, so one shape
/// serves both sides.
///
/// {"strand": "tail", "r": [at each of its points]} is hair or cloth; with "lobes", so many a bone,
/// it is plaited.
struct Shape {
    int Bone = 0;
    bool IsBox = false, IsCut = false;
    float Soft = 0;
    Vector3 Middle;   ///< its first end in the figure's space
    Vector3 Axes[3];  ///< its own axes, shortened by the stretch
    Vector3 Along;    ///< to the other end, or half a box, in its own axes
    float RadiusA = 0, RadiusB = 0;
    float Narrowest = 1;  ///< the least stretch: distances are never overestimated

    float Distance(Vector3 p) const;
    /// A ball around it.
    float Reach() const;
};

/// How much thicker than the hero's a part of the anatomy is, by bone; 1 where nothing stands.
using Girth = std::vector<float>;

/// Appends the shapes of a list. With `girth` it is anatomy: it grows with the bones' lengths.
void ReadShapes(const base::Json& list, const Skeleton& skeleton, const Girth* girth,
                std::vector<Shape>& shapes);

/// What the shapes make together, the later ones melting into or cutting the earlier ones.
float Distance(const std::vector<const Shape*>& shapes, Vector3 p);

}  // namespace fight
