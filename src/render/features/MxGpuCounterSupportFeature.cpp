/*
 * Ends GPU counter passes after the shadows and after each on-screen scene camera, while the
 * counters are enabled.
 */
#include "render/features/MxGpuCounterSupportFeature.h"

#include "engine/core/World.h"
#include "render/metrics/MxGpuCounters.h"
#include "render/pipeline/MxMath.h"

namespace render {

void MxGpuCounterSupportFeature::AddRenderPasses(engine::CameraView&,
                                                 std::vector<engine::ScenePass*>& passes) {
    const MxCameraType type = scriptableRendererData->MxCameraType;
    if (type != MxCameraType::GameSceneBase && type != MxCameraType::SceneView) return;
    if (MxGpuCounters::Instance().IsEnabled()) passes.insert(passes.end(), {&_shadows, &_pass});
}

void MxGpuCounterSupportFeature::ShadowsPass::Execute(engine::CameraView& view) {
    MxGpuCounters::Instance().EndPass(view.Commands, MxPassId::MainLightShadow);
}

void MxGpuCounterSupportFeature::Pass::Execute(engine::CameraView& view) {
    // The first camera of a new frame starts the numbering again.
    if (MxMath::Change(_frame, engine::Time().frame)) _cameraIndex = 0;
    const int pass = static_cast<int>(MxPassId::CameraEnd0) + _cameraIndex++;
    // The ninth camera has index 8, which lies past CameraEnd7, so it and later ones are left out.
    if (pass > static_cast<int>(MxPassId::CameraEnd7)) return;
    MxGpuCounters::Instance().EndPass(view.Commands, static_cast<MxPassId>(pass));
}

}  // namespace render
