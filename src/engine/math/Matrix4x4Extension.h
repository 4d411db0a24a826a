#pragma once

#include "engine/math/Math.h"

namespace engine {

/// A rotation with a scale, by its columns.
struct Matrix3x3 {
    Vector3 c0, c1, c2;
};

/// Takes transforms apart. No column may be zero.
namespace Matrix4x4Extension {

struct TRS {
    Vector3 Translation;
    Quaternion Rotation;
    Vector3 Scale;
};

/// What `Matrix4x4::TRS` makes the matrix of. For one that mirrors, all of the scale is negative,
/// whichever axis was.
TRS Decompose(const Matrix4x4& m);
/// Without a translation.
TRS Decompose(Matrix3x3 m);

/// Whether it mirrors.
bool IsNegative(const Matrix3x3& m);

/// Gives the vector the length 1 and returns what it was.
float normalize(Vector3& vector);
/// Gives each column the length 1.
void normalize(Matrix3x3& m);

}  // namespace Matrix4x4Extension
}  // namespace engine
