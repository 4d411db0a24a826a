#pragma once

#include <cmath>
#include <limits>

#include "engine/math/Math.h"

/// In this namespace, the y axis points down.
namespace toolkit {

using engine::Color;
using engine::Rect;
using engine::Vector2;
using engine::Vector3;

/// The layout of elements that haven't been laid out yet.
inline constexpr Rect NotPlaced{
    std::numeric_limits<float>::quiet_NaN(), std::numeric_limits<float>::quiet_NaN(),
    std::numeric_limits<float>::quiet_NaN(), std::numeric_limits<float>::quiet_NaN()};
inline bool IsPlaced(const Rect& place) { return !std::isnan(place.width); }

/// A 2D transform, which maps (px, py) to (a px + c py + x, b px + d py + y).
struct Affine {
    float a = 1, b = 0, c = 0, d = 1, x = 0, y = 0;

    static Affine Move(Vector2 by) { return {1, 0, 0, 1, by.x, by.y}; }

    friend bool operator==(const Affine&, const Affine&) = default;
    /// Applies `second` after `first`.
    friend Affine operator*(const Affine& second, const Affine& first);
    Vector2 Apply(Vector2 p) const { return {a * p.x + c * p.y + x, b * p.x + d * p.y + y}; }
    /// Returns the smallest axis-aligned rectangle that contains the transformed one.
    Rect Apply(const Rect& r) const;
    /// Transforms that flatten the plane have no inverse. The result then maps every point to NaN.
    Affine Inverse() const;
};

}  // namespace toolkit
