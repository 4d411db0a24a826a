#pragma once

#include "engine/graphics/Renderer.h"

namespace fight::Slices {

/// Sorts an arena's triangles along x, so that no camera draws those beside its picture. To be
/// called once, where nothing else has changed the mesh's parts.
void Cut(engine::MeshRenderer& renderer);

}  // namespace fight::Slices
