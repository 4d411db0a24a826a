#pragma once

#include "engine/graphics/Mesh.h"
#include "render/pipeline/MxScriptableRendererData.h"

namespace render {

/// Soft round shadows under characters, where the device bears no real ones. The scene's
/// `blobShadows` say how they look.
class MxBlobShadowsFeature final : public MxScriptableRendererFeature {
public:
    MxBlobShadowsFeature() : _pass(*this) {}
    void AddRenderPasses(engine::CameraView& view,
                         std::vector<engine::ScenePass*>& passes) override;

private:
    struct Pass final : engine::ScenePass {
        explicit Pass(MxBlobShadowsFeature& owner);
        void Execute(engine::CameraView& view) override;

    private:
        MxBlobShadowsFeature& _owner;
        engine::Ref<engine::Material> _material;  // of the present picture
        const std::unique_ptr<engine::Mesh> _shape = engine::Mesh::Quad();
    };
    Pass _pass;
};

}  // namespace render
