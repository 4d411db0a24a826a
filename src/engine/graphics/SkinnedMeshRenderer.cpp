/*
 * Computes the matrices that deform a mesh by its bones, and lets the root bone and the bones
 * influence where the renderer is and whether it is mirrored.
 */
#include "engine/graphics/SkinnedMeshRenderer.h"

#include "engine/core/Node.h"

namespace engine {

// Two mirrorings cancel each other out, hence the exclusive or.
bool SkinnedMeshRenderer::IsMirrored() const {
    return Renderer::IsMirrored() != (!Bones.empty() && Bones.front().IsMirroring());
}

const Matrix4x4& SkinnedMeshRenderer::Place() const {
    return RootBone ? RootBone->LocalToWorld() : Renderer::Place();
}

void SkinnedMeshRenderer::Prepare() {
    static const PropertyId BonesId = ToPropertyId("_Bones");
    const Matrix4x4& toWorld = SceneNode().LocalToWorld();
    const std::vector<Matrix4x4>& poses = Mesh->BindPoses;
    std::vector<Vector4>& rows = _properties.List(BonesId);
    // The shader's list always has this length.
    rows.resize(MostBones * 3);
    for (size_t i = 0; i < std::min({Bones.size(), poses.size(), MostBones}); ++i) {
        // From right to left: undeformed mesh to bone, bone to node, node to world.
        const Matrix4x4 m = toWorld * Bones[i] * poses[i];
        for (size_t row = 0; row < 3; ++row) {
            const int r = static_cast<int>(row);
            rows[i * 3 + row] = {m(r, 0), m(r, 1), m(r, 2), m(r, 3)};
        }
    }
}

}  // namespace engine
