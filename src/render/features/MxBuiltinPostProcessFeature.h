#pragma once

#include "render/features/MxColorGradingRenderer.h"
#include "render/pipeline/MxScriptableRendererData.h"

namespace render {

/// Applies post-processing effects to the pictures of scene cameras. The effects come from the
/// volumes of the camera's `PostProcessLayer`, as far as the config and the device allow them.
class MxBuiltinPostProcessFeature final : public MxScriptableRendererFeature {
public:
    MxBuiltinPostProcessFeature() : _pass(*this) {}
    void AddRenderPasses(engine::CameraView& view,
                         std::vector<engine::ScenePass*>& passes) override;

    /// Disables the effects that aren't allowed, and selects cheaper variants of the others.
    static void Gate(PostFxSettings& settings, const MxRenderingConfig& config, int shaderLod);

private:
    struct Pass final : engine::ScenePass {
        explicit Pass(MxBuiltinPostProcessFeature& owner);
        void Execute(engine::CameraView& view) override;

    private:
        void DrawDepthOfField(engine::CameraView& view, const DepthOfField& lens);
        /// Returns the texture with the glow of bright areas.
        engine::Texture* DrawBloom(engine::CameraView& view, const Bloom& bloom);
        /// Draws the final pass, which combines all effects but the depth of field.
        void DrawFinal(engine::CameraView& view, const PostFxSettings& settings);
        /// Sets the shader values of the final pass, and collects its keywords.
        void SetFinal(engine::CameraView& view, const PostFxSettings& settings);

        MxBuiltinPostProcessFeature& _owner;
        engine::Ref<engine::Material> _material;  // of the current frame
        std::vector<std::unique_ptr<engine::Texture>> _steps;
        std::unique_ptr<engine::Texture> _depths;  // depth of what the camera has drawn
        MxColorGradingRenderer _grading;
        std::vector<engine::PropertyId> _keywords;
    };
    Pass _pass;
};

}  // namespace render
