#pragma once

#include "engine/graphics/Renderer.h"

namespace fight::Slices {

/// Groups an arena's triangles by their x coordinate, so that a camera draws only those within its
/// view. Call it once for each mesh, before anything else defines submeshes.
void Cut(engine::MeshRenderer& renderer);

}  // namespace fight::Slices
