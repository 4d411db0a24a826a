#pragma once

#include "engine/graphics/Renderer.h"
#include "engine/particles/ParticleSystem.h"

namespace render::MxValkMesh {

unsigned CountTriangles(const engine::Mesh& mesh);
unsigned CountTriangles(const engine::Mesh& mesh, size_t subMesh);
/// Counts the triangles of particles that are drawn at present.
unsigned CountTriangles(engine::ParticleSystem& particles);

/// Finds the mesh asset that a renderer shows. Returns false if it has none.
bool TryGetMesh(const engine::Renderer& renderer, const engine::Mesh*& mesh);

using engine::CullMode;
/// Returns whether the triangle can be seen from any point of the box. False for degenerate
/// triangles.
bool IsVisibleFromAabb(const engine::Bounds& aabb, engine::Vector3 v0, engine::Vector3 v1,
                       engine::Vector3 v2, CullMode cullMode, bool mirrored);
/// Returns whether any point p of the box satisfies `vector` · p + `d` >= 0.
bool AabbAnyInsideHalfspace(const engine::Bounds& aabb, engine::Vector3 vector, float d);

}  // namespace render::MxValkMesh
