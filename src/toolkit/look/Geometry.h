#pragma once

#include <cmath>
#include <limits>

#include "engine/math/Math.h"

/// Here y grows downwards.
namespace toolkit {

using engine::Color;
using engine::Rect;
using engine::Vector2;
using engine::Vector3;

/// What the place of an element reads that wasn't laid out yet.
inline constexpr Rect NotPlaced{
    std::numeric_limits<float>::quiet_NaN(), std::numeric_limits<float>::quiet_NaN(),
    std::numeric_limits<float>::quiet_NaN(), std::numeric_limits<float>::quiet_NaN()};
inline bool IsPlaced(const Rect& place) { return !std::isnan(place.width); }

/// A transform of the plane: it takes (px, py) to (a px + c py + x, b px + d py + y).
struct Affine {
    float a = 1, b = 0, c = 0, d = 1, x = 0, y = 0;

    static Affine Move(Vector2 by) { return {1, 0, 0, 1, by.x, by.y}; }

    friend bool operator==(const Affine&, const Affine&) = default;
    /// Applies `second` after `first`.
    friend Affine operator*(const Affine& second, const Affine& first);
    Vector2 Apply(Vector2 p) const { return {a * p.x + c * p.y + x, b * p.x + d * p.y + y}; }
    /// The smallest upright rectangle around the transformed one.
    Rect Apply(const Rect& r) const;
    /// A transform that flattens the plane has none; every point then comes back as NaN.
    Affine Inverse() const;
};

}  // namespace toolkit
