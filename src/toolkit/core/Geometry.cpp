/*
 * Implements rectangle overlap and bounds, and affine maps that can be chained, inverted and
 * applied to rectangles. A map takes x to A * x + C * y + X and y to B * x + D * y + Y; the
 * product, the inverse and the corner offsets all depend on this layout.
 */
#include "toolkit/core/Geometry.h"

#include <algorithm>

namespace toolkit {

Rect Rect::Intersect(const Rect& r) const {
    const float left = std::max(X, r.X), top = std::max(Y, r.Y);
    // Rectangles that don't overlap give a size of 0 instead of a negative one.
    return {left, top, std::max(0.f, std::min(Right(), r.Right()) - left),
            std::max(0.f, std::min(Bottom(), r.Bottom()) - top)};
}

Rect Rect::Unite(const Rect& r) const {
    // An empty rectangle must not stretch the result towards its position.
    if (IsEmpty()) return r;
    if (r.IsEmpty()) return *this;
    const float left = std::min(X, r.X), top = std::min(Y, r.Y);
    return {left, top, std::max(Right(), r.Right()) - left, std::max(Bottom(), r.Bottom()) - top};
}

// The result applies b first, then a, so the order matters.
Affine operator*(const Affine& a, const Affine& b) {
    return {a.A * b.A + a.C * b.B, a.B * b.A + a.D * b.B,       a.A * b.C + a.C * b.D,
            a.B * b.C + a.D * b.D, a.A * b.X + a.C * b.Y + a.X, a.B * b.X + a.D * b.Y + a.Y};
}

Rect Affine::Apply(const Rect& r) const {
    // Without rotation, skew or mirroring, the edges map directly.
    if (B == 0 && C == 0 && A > 0 && D > 0) {
        return {A * r.X + X, D * r.Y + Y, A * r.Width, D * r.Height};
    }
    const Vec2 p = Apply(r.Position());
    // Offsets of the four corners from the mapped position; their extremes give the bounding box.
    const float xs[] = {0, A * r.Width, C * r.Height, A * r.Width + C * r.Height};
    const float ys[] = {0, B * r.Width, D * r.Height, B * r.Width + D * r.Height};
    const auto [left, right] = std::minmax_element(std::begin(xs), std::end(xs));
    const auto [top, bottom] = std::minmax_element(std::begin(ys), std::end(ys));
    return {p.X + *left, p.Y + *top, *right - *left, *bottom - *top};
}

Affine Affine::Inverse() const {
    const float det = A * D - B * C;
    // A map that can't be inverted yields NaN in all components, without dividing by zero.
    const float f = det == 0 ? std::numeric_limits<float>::quiet_NaN() : 1 / det;
    return {D * f, -B * f, -C * f, A * f, (C * Y - D * X) * f, (B * X - A * Y) * f};
}

}  // namespace toolkit
