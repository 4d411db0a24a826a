/*
 * Takes the scale from the lengths of a matrix's columns, which must be read before these are
 * normalized, and the rotation from the directions that remain.
 */
#include "engine/math/Matrix4x4Extension.h"

namespace engine::Matrix4x4Extension {

TRS Decompose(const Matrix4x4& m) {
    const auto column = [&](int i) { return Vector3{m(0, i), m(1, i), m(2, i)}; };
    TRS parts = Decompose(Matrix3x3{column(0), column(1), column(2)});
    parts.Translation = column(3);
    return parts;
}

TRS Decompose(Matrix3x3 m) {
    Vector3 scale{m.c0.Length(), m.c1.Length(), m.c2.Length()};
    normalize(m);
    // No rotation can mirror, so a mirrored basis is flipped on all axes: scale (-2, 3, 4) becomes
    // (-2, -3, -4) with a half turn about x.
    if (IsNegative(m)) {
        scale = -scale;
        m = {-m.c0, -m.c1, -m.c2};
    }
    return {{}, Quaternion::LookRotation(m.c2, m.c1), scale};
}

bool IsNegative(const Matrix3x3& m) { return Dot(Cross(m.c0, m.c1), m.c2) < 0; }

float normalize(Vector3& vector) {
    const float length = vector.Length();
    vector = vector / length;
    return length;
}

void normalize(Matrix3x3& m) {
    for (Vector3* const column : {&m.c0, &m.c1, &m.c2}) normalize(*column);
}

}  // namespace engine::Matrix4x4Extension
