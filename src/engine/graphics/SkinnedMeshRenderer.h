#pragma once

#include "engine/graphics/Renderer.h"

namespace engine {

/// Shows a mesh that is deformed by bones. The shader gets the list _Bones, which contains three
/// rows of a matrix for each bone. The matrix transforms the undeformed mesh to world space.
class SkinnedMeshRenderer final : public Renderer {
public:
    static constexpr size_t MostBones = 64;

    Ref<engine::Mesh> Mesh;
    /// The bone that determines where the mesh is; if null, its node does.
    Ref<Node> RootBone;
    OBJECT_FIELDS(SkinnedMeshRenderer, Renderer, Mesh)

    /// The transforms of the bones, relative to the node.
    std::vector<Matrix4x4> Bones;

    const engine::Mesh* ShownMesh() const override { return Bones.empty() ? nullptr : Mesh.Get(); }
    void Prepare() override;
    const Matrix4x4& Place() const override;
    /// Assumes that either all bones are mirrored or none.
    bool IsMirrored() const override;
};

}  // namespace engine
