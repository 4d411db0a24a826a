/*
 * Answers questions about meshes: how many triangles they have, which mesh a renderer shows, and
 * whether a triangle can be seen from somewhere in a box. The visibility test reduces to whether
 * the box reaches the side of the triangle's plane from which it is drawn.
 */
#include "render/pipeline/MxValkMesh.h"

#include <cmath>

#include "engine/core/Node.h"
#include "engine/graphics/SkinnedMeshRenderer.h"

namespace render {

using engine::Bounds, engine::Mesh, engine::Vector3;

unsigned MxValkMesh::CountTriangles(const Mesh& mesh) {
    unsigned count = 0;
    for (size_t i = 0; i < mesh.SubMeshes.size(); ++i) count += CountTriangles(mesh, i);
    return count;
}

unsigned MxValkMesh::CountTriangles(const Mesh& mesh, size_t subMesh) {
    return mesh.SubMeshes[subMesh].Count / 3;
}

unsigned MxValkMesh::CountTriangles(engine::ParticleSystem& particles) {
    // Each particle counts as a quad of two triangles.
    return particles.IsRunning() ? static_cast<unsigned>(particles.Particles().size()) * 2 : 0;
}

bool MxValkMesh::TryGetMesh(const engine::Renderer& renderer, const Mesh*& mesh) {
    mesh = nullptr;
    if (const auto* rigid = dynamic_cast<const engine::MeshRenderer*>(&renderer)) {
        mesh = rigid->Mesh.Get();
    } else if (const auto* skinned = dynamic_cast<const engine::SkinnedMeshRenderer*>(&renderer)) {
        mesh = skinned->Mesh.Get();
    }
    return mesh != nullptr;
}

bool MxValkMesh::IsVisibleFromAabb(const Bounds& aabb, Vector3 v0, Vector3 v1, Vector3 v2,
                                   CullMode cullMode, bool mirrored) {
    Vector3 normal = Cross(v1 - v0, v2 - v0);
    // The normal's length is twice the area, so this rejects triangles smaller than about 5e-7,
    // whose direction would be unreliable.
    if (Dot(normal, normal) < 1e-12f) return false;
    if (cullMode == CullMode::Off) return true;
    // Makes the normal point to the visible side. Culling front faces flips it, and so does
    // mirroring, which reverses the winding; both together cancel out.
    if (mirrored == (cullMode == CullMode::Back)) normal = -normal;
    return AabbAnyInsideHalfspace(aabb, normal, -Dot(normal, v0));
}

bool MxValkMesh::AabbAnyInsideHalfspace(const Bounds& aabb, Vector3 vector, float d) {
    const Vector3 e = aabb.extents;
    // Tests the corner that lies farthest along the vector. For a box at the origin with extents 1
    // and the vector (0, 0, 1), a `d` of -1 gives 0 and passes, while -2 gives -1 and fails.
    return Dot(vector, aabb.center) + d + std::abs(vector.x) * e.x + std::abs(vector.y) * e.y +
               std::abs(vector.z) * e.z >=
           0;
}

}  // namespace render
