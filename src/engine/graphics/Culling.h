#pragma once

#include "engine/math/Math.h"

namespace engine {

/// Frustum culling: returns whether a bounding box lies completely outside one side of a camera's
/// clip volume.
bool IsOutside(const Bounds& box, const Matrix4x4& clip);

}  // namespace engine
