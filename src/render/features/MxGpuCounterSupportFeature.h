#pragma once

#include "render/pipeline/MxScriptableRendererData.h"

namespace render {

/// Measures how long the graphics device works on each of a frame's first eight cameras that show
/// a scene on the screen.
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
};

}  // namespace render
