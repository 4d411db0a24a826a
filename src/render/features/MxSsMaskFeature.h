#pragma once

#include "render/characters/MxCharacterEffects.h"
#include "render/pipeline/MxScriptableRendererData.h"

namespace render {

/// Renders the screen-space mask of fighters with a glowing outline, extended by the outline's
/// width. The texture has a channel for each fighter. Shaders derive soft edges from it.
class MxSsMaskFeature final : public MxScriptableRendererFeature {
public:
    MxSsMaskFeature() : _pass(*this) {}
    void AddRenderPasses(engine::CameraView& view,
                         std::vector<engine::ScenePass*>& passes) override;

private:
    class Pass final : public engine::ScenePass {
    public:
        explicit Pass(MxSsMaskFeature& owner);
        void Execute(engine::CameraView& view) override;

    private:
        /// Returns false if there is nothing to draw.
        bool UpdateLayers();
        void PrepareMask(const engine::CameraView& view);
        using Configs = std::vector<MxCharacterEffectRendererConfig*>;
        void DrawLayer(engine::CameraView& view, const Configs& configs,
                       MxRenderingLayerIndex layer) const;

        MxSsMaskFeature& _owner;
        std::unique_ptr<engine::Texture> _mask;
        std::array<Configs, 4> _configs;                    // by priority
        engine::Ref<engine::Material> _cullBack, _cullOff;  // of the current frame
    };
    Pass _pass;
};

}  // namespace render
