#pragma once

#include "engine/graphics/Renderer.h"

namespace engine {

/// Shows a mesh whose corners hang on bones. Its shader gets the list _Bones: three rows for each
/// bone, which together lead from the mesh as it was made to the world.
class SkinnedMeshRenderer final : public Renderer {
public:
    static constexpr size_t MostBones = 64;

    Ref<engine::Mesh> Mesh;
    /// The bone at which the mesh is; none: it is at its node.
    Ref<Node> RootBone;
    OBJECT_FIELDS(SkinnedMeshRenderer, Renderer, Mesh)

    /// Where the bones are, seen from the node.
    std::vector<Matrix4x4> Bones;

    const engine::Mesh* ShownMesh() const override { return Bones.empty() ? nullptr : Mesh.Get(); }
    void Prepare() override;
    const Matrix4x4& Place() const override;
    /// All bones are mirrored or none.
    bool IsMirrored() const override;
};

}  // namespace engine
