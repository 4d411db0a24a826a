/*
 * Tests a box against the six planes of a clip volume and stops at the first one that it lies
 * wholly behind.
 */
#include "engine/graphics/Culling.h"

namespace engine {

bool IsOutside(const Bounds& box, const Matrix4x4& clip) {
    for (int axis = 0; axis < 3; ++axis) {
        for (const float side : {1.f, -1.f}) {
            // The plane w + side * axis = 0.
            const Vector4 plane{
                clip(3, 0) + side * clip(axis, 0), clip(3, 1) + side * clip(axis, 1),
                clip(3, 2) + side * clip(axis, 2), clip(3, 3) + side * clip(axis, 3)};
            // The box's half size along the plane's normal; adding it below tests the corner that
            // is furthest inside.
            const float reach = std::abs(plane.x) * box.extents.x +
                                std::abs(plane.y) * box.extents.y +
                                std::abs(plane.z) * box.extents.z;
            const Vector3 c = box.center;
            const float inside = plane.x * c.x + plane.y * c.y + plane.z * c.z + plane.w + reach;
            if (!(inside >= 0)) return true;  // also true for NaN
        }
    }
    return false;
}

}  // namespace engine
