#pragma once

#include "engine/graphics/ScenePass.h"

namespace engine {

/// Draws the shadow maps, as seen from the lights: two parts for the main light, near and far, and
/// up to four spots. Objects whose shaders have a pass with LightMode=ShadowCaster cast shadows.
/// Shaders find out with `MainLightShadow` whether a place is lit, see `ShaderPrelude`.
class ShadowPass final : public ScenePass {
public:
    ShadowPass() : ScenePass("Shadows", PassEvent::Shadows) {}

    /// Sets the object that customizes the rendering. It must outlive the pass or be replaced
    /// earlier.
    void SetData(RendererData& data) { _data = &data; }
    void Execute(CameraView& view) override;

    static constexpr int Cascades = 2, Spots = 4;

private:
    void DrawMain(CameraView& view, const VisibleLight& sun);
    void DrawSpots(CameraView& view);
    void DrawSlice(CameraView& view, const ShadowSlice& slice, const Light& light);

    RendererData* _data = nullptr;
    std::unique_ptr<Texture> _main, _spots;  // created when they are first needed
};

}  // namespace engine
