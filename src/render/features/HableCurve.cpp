/*
 * Builds a tone curve from three power functions and evaluates it or hands it to a shader. The
 * constructor turns the parameters into two joints and takes the line's height and slope there to
 * solve the outer pieces, so that the pieces meet smoothly. It then scales all heights so that the
 * white point gives 1. Joints are stored in light divided by `_whitePoint`, so input must be
 * divided by it before a segment is chosen.
 */
#include "render/features/HableCurve.h"

#include <algorithm>
#include <cmath>

#include "render/pipeline/MxShaderIds.h"

namespace render {

using engine::Clamp01, engine::Vector4;

namespace {
constexpr float Least = 1e-5f;
}

float HableCurve::Segment::Eval(float x) const {
    const float along = (x - Offset.x) * Scale.x;
    // Zero and below have no logarithm, so the result there is the offset alone. For the shoulder
    // this is its flat top.
    return along > 0 ? std::exp(LnA + B * std::log(along)) * Scale.y + Offset.y : Offset.y;
}

void HableCurve::Segment::Solve(float x, float y, float slope) {
    // y = A x^B has slope B y / x, which gives B. Through (0.5, 0.25) with slope 1, B is 2 and LnA
    // is 0, so y = x². Both x and y must be above 0.
    B = slope * x / y;
    LnA = std::log(y) - B * std::log(x);
}

HableCurve::HableCurve(float toeStrength, float toeLength, float shoulderStrength,
                       float shoulderLength, float shoulderAngle, float gamma) {
    toeStrength = Clamp01(toeStrength);
    toeLength = std::pow(Clamp01(toeLength), 2.2f);
    shoulderStrength = std::max(shoulderStrength, 0.f);
    shoulderLength = std::max(Clamp01(shoulderLength), Least);
    shoulderAngle = Clamp01(shoulderAngle);
    gamma = std::max(gamma, Least);

    // The straight section goes from (x0, y0) to (x1, y1).
    const float x0 = toeLength / 2, y0 = (1 - toeStrength) * x0, rest = 1 - y0;
    const float straight = (1 - shoulderLength) * rest, y1 = y0 + straight;
    _whitePoint = x0 + rest + std::exp2(shoulderStrength) - 1;
    _x0 = x0 / _whitePoint;
    _x1 = (x0 + straight) / _whitePoint;
    const float overX = 2 * shoulderAngle * shoulderStrength,
                overY = std::pow(1 + shoulderAngle * shoulderStrength / 2, gamma) - 1;

    // The line has slope 1 before x is divided by the white point, so `_whitePoint` is also right
    // when the straight section is empty.
    const float slope = _x1 - _x0 > Least ? (y1 - y0) / (_x1 - _x0) : _whitePoint;
    const float zero = _x0 - y0 / slope;  // where the line reaches 0
    auto& [toe, line, shoulder] = _segments;
    line.Offset.x = zero;
    line.LnA = gamma * std::log(slope);
    line.B = gamma;
    const auto slopeAt = [&](float x) {
        return gamma * slope * std::pow(std::max(slope * (x - zero), Least), gamma - 1);
    };
    const float low = std::max(std::pow(y0, gamma), Least), high = std::pow(y1, gamma);
    toe.Solve(std::max(_x0, Least), low, slopeAt(_x0));
    shoulder.Offset = {1 + overX, 1 + overY};
    // Negative scales turn the power curve around: it starts at the offset and runs back down to
    // the second joint.
    shoulder.Scale = {-1, -1};
    shoulder.Solve(std::max(1 + overX - _x1, Least), std::max(1 + overY - high, Least),
                   slopeAt(_x1));
    const float white = shoulder.Eval(1);
    for (Segment& segment : _segments) {
        segment.Offset.y /= white;
        segment.Scale.y /= white;
    }
}

float HableCurve::Eval(float light) const {
    const float x = light / _whitePoint;
    return _segments[x < _x0 ? 0 : x < _x1 ? 1 : 2].Eval(x);
}

void HableCurve::AddTo(engine::PropertySet& properties) const {
    using namespace MxShaderIds;
    properties.SetVector(CustomToneCurve, {1 / _whitePoint, _x0, _x1, 0});
    const std::pair<engine::PropertyId, engine::PropertyId> ids[] = {
        {ToeSegmentA, ToeSegmentB}, {MidSegmentA, MidSegmentB}, {ShoSegmentA, ShoSegmentB}};
    for (size_t i = 0; i < _segments.size(); ++i) {
        const auto& [offset, scale, lnA, b] = _segments[i];
        properties.SetVector(ids[i].first, {offset.x, offset.y, scale.x, scale.y});
        properties.SetVector(ids[i].second, {lnA, b, 0, 0});
    }
}

}  // namespace render
