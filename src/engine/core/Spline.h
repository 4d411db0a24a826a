#pragma once

#include <vector>

#include "engine/core/Component.h"
#include "engine/core/FieldTypes.h"

namespace engine {

/// A curve through knots, smooth between them. Times run from 0 at the first knot to 1 at the last.
struct Spline {
    struct Knot {
        Vector3 Position;
        Vector3 TangentIn, TangentOut;  ///< from the position; seen from the rotated knot
        Quaternion Rotation;            ///< its y axis is the curve's upper side
        FIELDS(Knot, Position, TangentIn, TangentOut, Rotation)
    };
    std::vector<Knot> Knots;
    FIELDS(Spline, Knots)

    // Nothing without knots.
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

/// A spline in the space of its node.
class SplineContainer final : public Component {
public:
    engine::Spline Spline;
    OBJECT_FIELDS(SplineContainer, Component, Spline)

    // In the world.
    Vector3 EvaluatePosition(float time) const;
    Vector3 EvaluateTangent(float time) const;
    Vector3 EvaluateUp(float time) const;
};

}  // namespace engine
