#pragma once

#include "engine/math/Math.h"

namespace engine {

/// Frustum culling: whether the bounding box lies wholly beyond one side of a camera's clip volume.
bool IsOutside(const Bounds& box, const Matrix4x4& clip);

}  // namespace engine
