/*
 * Combines, applies and inverts the 2D transforms used for layout and painting.
 */
#include "toolkit/look/Geometry.h"

#include <algorithm>

namespace toolkit {

Affine operator*(const Affine& s, const Affine& f) {
    return {s.a * f.a + s.c * f.b, s.b * f.a + s.d * f.b,       s.a * f.c + s.c * f.d,
            s.b * f.c + s.d * f.d, s.a * f.x + s.c * f.y + s.x, s.b * f.x + s.d * f.y + s.y};
}

Rect Affine::Apply(const Rect& r) const {
    if (b == 0 && c == 0 && a > 0 && d > 0) {
        return {a * r.x + x, d * r.y + y, a * r.width, d * r.height};
    }
    // Offsets of the four corners from the transformed position. A quarter turn (a=0, b=1, c=-1,
    // d=0) of a 2 by 1 rectangle gives x offsets 0, 0, -1, -1 and y offsets 0, 2, 0, 2, so the
    // result is 1 wide and 2 high.
    const Vector2 p = Apply(r.Position());
    const float xs[] = {0, a * r.width, c * r.height, a * r.width + c * r.height};
    const float ys[] = {0, b * r.width, d * r.height, b * r.width + d * r.height};
    const auto [left, right] = std::minmax_element(std::begin(xs), std::end(xs));
    const auto [top, bottom] = std::minmax_element(std::begin(ys), std::end(ys));
    return {p.x + *left, p.y + *top, *right - *left, *bottom - *top};
}

Affine Affine::Inverse() const {
    const float det = a * d - b * c;
    // NaN spreads to all six fields, so callers can test a single one.
    const float f = det == 0 ? std::numeric_limits<float>::quiet_NaN() : 1 / det;
    return {d * f, -b * f, -c * f, a * f, (c * y - d * x) * f, (b * x - a * y) * f};
}

}  // namespace toolkit
