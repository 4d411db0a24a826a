#pragma once

#include <vector>

#include "engine/core/Component.h"
#include "engine/core/FieldTypes.h"

namespace engine {

/// A smooth curve through a series of knots. Times run from 0 at the first knot to 1 at the last.
struct Spline {
    struct Knot {
        Vector3 Position;
        Vector3 TangentIn, TangentOut;  ///< relative to the position, in the knot's rotated space
        Quaternion Rotation;            ///< its y axis is the curve's up direction
        FIELDS(Knot, Position, TangentIn, TangentOut, Rotation)
    };
    std::vector<Knot> Knots;
    FIELDS(Spline, Knots)

    // Without knots, positions and tangents are zero, and up is `Vector3::Up`.
    Vector3 EvaluatePosition(float time) const;
    Vector3 EvaluateTangent(float time) const;
    Vector3 EvaluateUp(float time) const;

private:
    struct Part {
        const Knot &From, &To;
        float Share;
        Vector3 Out() const { return From.Position + From.Rotation * From.TangentOut; }
        Vector3 In() const { return To.Position + To.Rotation * To.TangentIn; }
    };
    Part At(float time) const;
};

/// A spline in the local space of its node.
class SplineContainer final : public Component {
public:
    engine::Spline Spline;
    OBJECT_FIELDS(SplineContainer, Component, Spline)

    // In world space.
    Vector3 EvaluatePosition(float time) const;
    Vector3 EvaluateTangent(float time) const;
    Vector3 EvaluateUp(float time) const;
};

}  // namespace engine
