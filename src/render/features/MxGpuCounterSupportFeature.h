#pragma once

#include "render/pipeline/MxScriptableRendererData.h"

namespace render {

/// Measures the GPU time of shadows, and that of the first eight cameras in a frame that show a
/// scene on the screen. Shadows of lamps are counted as the main light's.
class MxGpuCounterSupportFeature final : public MxScriptableRendererFeature {
public:
    void AddRenderPasses(engine::CameraView& view,
                         std::vector<engine::ScenePass*>& passes) override;

private:
    struct Pass final : engine::ScenePass {
        Pass() : ScenePass("Mx Camera End", engine::PassEvent::AfterRendering) {}
        void Execute(engine::CameraView& view) override;

    private:
        int _frame = -1, _cameraIndex = 0;
    };
    Pass _pass;
    struct ShadowsPass final : engine::ScenePass {
        ShadowsPass() : ScenePass("Mx Shadows End", engine::PassEvent::AfterShadows) {}
        void Execute(engine::CameraView& view) override;
    };
    ShadowsPass _shadows;
};

}  // namespace render
