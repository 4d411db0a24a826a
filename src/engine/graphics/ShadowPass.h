#pragma once

#include "engine/graphics/ScenePass.h"

namespace engine {

/// Draws what throws shadows, as the lights see it: the main light in two parts, near and far, and
/// up to four spots. Shaders' passes with LightMode=ShadowCaster take part. Whoever is lit asks
/// `MainLightShadow`, see `ShaderPrelude`.
class ShadowPass final : public ScenePass {
public:
    ShadowPass() : ScenePass("Shadows", PassEvent::Shadows) {}

    /// Who is asked. Must outlive the pass, or be replaced before.
    void SetData(RendererData& data) { _data = &data; }
    void Execute(CameraView& view) override;

    static constexpr int Cascades = 2, Spots = 4;

private:
    void DrawMain(CameraView& view, const VisibleLight& sun);
    void DrawSpots(CameraView& view);
    void DrawSlice(CameraView& view, const ShadowSlice& slice, const Light& light);

    RendererData* _data = nullptr;
    std::unique_ptr<Texture> _main, _spots;  // once they are needed
};

}  // namespace engine
