#pragma once

#include "engine/math/Math.h"

namespace engine {

/// The columns of a matrix that rotates and scales.
struct Matrix3x3 {
    Vector3 c0, c1, c2;
};

/// Decomposes transforms. No column may be zero.
namespace Matrix4x4Extension {

struct TRS {
    Vector3 Translation;
    Quaternion Rotation;
    Vector3 Scale;
};

/// Returns the values from which `Matrix4x4::TRS` makes the matrix. If the matrix mirrors, the
/// scale is negative on all axes, whichever axis was mirrored.
TRS Decompose(const Matrix4x4& m);
/// Returns the same without a translation.
TRS Decompose(Matrix3x3 m);

/// Returns whether the matrix mirrors.
bool IsNegative(const Matrix3x3& m);

/// Scales the vector to length 1 and returns its previous length.
float normalize(Vector3& vector);
/// Scales each column to length 1.
void normalize(Matrix3x3& m);

}  // namespace Matrix4x4Extension
}  // namespace engine
