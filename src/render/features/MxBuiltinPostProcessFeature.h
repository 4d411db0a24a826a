#pragma once

#include "render/features/MxColorGradingRenderer.h"
#include "render/pipeline/MxScriptableRendererData.h"

namespace render {

/// Gives the pictures of scene cameras the effects that their `PostProcessLayer` has from volumes,
/// as far as the config and the device allow.
class MxBuiltinPostProcessFeature final : public MxScriptableRendererFeature {
public:
    MxBuiltinPostProcessFeature() : _pass(*this) {}
    void AddRenderPasses(engine::CameraView& view,
                         std::vector<engine::ScenePass*>& passes) override;

    /// Leaves out what isn't allowed, and takes the cheaper ways.
    static void Gate(PostFxSettings& settings, const MxRenderingConfig& config, int shaderLod);

private:
    struct Pass final : engine::ScenePass {
        explicit Pass(MxBuiltinPostProcessFeature& owner);
        void Execute(engine::CameraView& view) override;

    private:
        void DrawDepthOfField(engine::CameraView& view, const DepthOfField& lens);
        /// The smallest picture first drawn; the widest is what shines.
        engine::Texture* DrawBloom(engine::CameraView& view, const Bloom& bloom);
        /// Tells the last step what it does, and by which keywords.
        void SetFinal(engine::CameraView& view, const PostFxSettings& settings);

        MxBuiltinPostProcessFeature& _owner;
        engine::Ref<engine::Material> _material;  // of the present picture
        std::vector<std::unique_ptr<engine::Texture>> _steps;
        std::unique_ptr<engine::Texture> _depths;  // of what the camera has drawn
        MxColorGradingRenderer _grading;
        std::vector<engine::PropertyId> _keywords;
    };
    Pass _pass;
};

}  // namespace render
