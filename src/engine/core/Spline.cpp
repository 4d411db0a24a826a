/*
 * Evaluates a chain of cubic Bézier segments, one between each pair of neighbouring knots. `At()`
 * picks the segment and the share of it that has passed, and `SplineContainer` converts the
 * results to world space.
 */
#include "engine/core/Spline.h"

#include "engine/core/Node.h"

namespace engine {

Spline::Part Spline::At(float time) const {
    if (Knots.size() == 1) return {Knots.front(), Knots.front(), 0};
    const float at = Clamp01(time) * static_cast<float>(Knots.size() - 1);
    // With 5 knots, time 0.6 gives 2.4, so segment 2 with a share of 0.4. Time 1 gives 4, which is
    // limited to the last segment, 3, with a share of 1. Callers rule out an empty list, for which
    // the subtraction would wrap around.
    const size_t first = std::min(static_cast<size_t>(at), Knots.size() - 2);
    return {Knots[first], Knots[first + 1], at - static_cast<float>(first)};
}

Vector3 Spline::EvaluatePosition(float time) const {
    if (Knots.empty()) return {};
    const Part part = At(time);
    const float t = part.Share, s = 1 - t;
    return part.From.Position * (s * s * s) + part.Out() * (3 * s * s * t) +
           part.In() * (3 * s * t * t) + part.To.Position * (t * t * t);
}

Vector3 Spline::EvaluateTangent(float time) const {
    if (Knots.empty()) return {};
    const Part part = At(time);
    const float t = part.Share, s = 1 - t;
    // This is the derivative by the share within the segment, not by `time`, so its length doesn't
    // account for the number of segments.
    return (part.Out() - part.From.Position) * (3 * s * s) +
           (part.In() - part.Out()) * (6 * s * t) + (part.To.Position - part.In()) * (3 * t * t);
}

Vector3 Spline::EvaluateUp(float time) const {
    if (Knots.empty()) return Vector3::Up;
    const Part part = At(time);
    return Slerp(part.From.Rotation, part.To.Rotation, part.Share) * Vector3::Up;
}

Vector3 SplineContainer::EvaluatePosition(float time) const {
    return SceneNode().TransformPoint(Spline.EvaluatePosition(time));
}

Vector3 SplineContainer::EvaluateTangent(float time) const {
    return SceneNode().LocalToWorld().MultiplyVector(Spline.EvaluateTangent(time));
}

Vector3 SplineContainer::EvaluateUp(float time) const {
    return SceneNode().Rotation() * Spline.EvaluateUp(time);
}

}  // namespace engine
