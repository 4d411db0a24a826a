#pragma once

#include <array>

#include "engine/graphics/Properties.h"

namespace render {

/// A filmic tone curve, consisting of a toe that bends upwards, a straight section, and a shoulder
/// that approaches white.
class HableCurve {
public:
    /// All parameters are from 0 to 1, except for `shoulderStrength`, which is in stops, and
    /// `gamma`.
    HableCurve(float toeStrength, float toeLength, float shoulderStrength, float shoulderLength,
               float shoulderAngle, float gamma);

    float Eval(float light) const;
    /// Adds the curve as properties of the shader that bakes it.
    void AddTo(engine::PropertySet& properties) const;

private:
    /// y = exp(LnA + B ln((x - Offset.x) Scale.x)) Scale.y + Offset.y
    struct Segment {
        engine::Vector2 Offset, Scale{1, 1};
        float LnA = 0, B = 1;
        float Eval(float x) const;
        /// Makes the segment pass through the origin and through (x, y), where it has that slope.
        void Solve(float x, float y, float slope);
    };
    float _whitePoint = 1, _x0 = 0, _x1 = 0;
    std::array<Segment, 3> _segments;
};

}  // namespace render
