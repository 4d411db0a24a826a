#pragma once

#include "engine/graphics/Renderer.h"
#include "engine/particles/ParticleSystem.h"

namespace render::MxValkMesh {

unsigned CountTriangles(const engine::Mesh& mesh);
unsigned CountTriangles(const engine::Mesh& mesh, size_t subMesh);
/// Those of its particles that are drawn now.
unsigned CountTriangles(engine::ParticleSystem& particles);

/// The asset that a renderer of a mesh shows; false for other renderers.
bool TryGetMesh(const engine::Renderer& renderer, const engine::Mesh*& mesh);

using engine::CullMode;
/// Whether a triangle can be seen from somewhere in the box. Never, where its corners lie in a row.
bool IsVisibleFromAabb(const engine::Bounds& aabb, engine::Vector3 v0, engine::Vector3 v1,
                       engine::Vector3 v2, CullMode cullMode, bool mirrored);
/// Whether some point p of the box has `vector` · p + `d` of at least 0.
bool AabbAnyInsideHalfspace(const engine::Bounds& aabb, engine::Vector3 vector, float d);

}  // namespace render::MxValkMesh
