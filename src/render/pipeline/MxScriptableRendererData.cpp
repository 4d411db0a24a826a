#include "render/pipeline/MxScriptableRendererData.h"

#include "engine/core/World.h"
#include "engine/graphics/CameraGlobals.h"
#include "render/metrics/MxMetrics.h"
#include "render/pipeline/MxDrawObjectsPass.h"
#include "render/pipeline/MxMath.h"
#include "render/pipeline/MxPlayerConnectionSupport.h"
#include "render/pipeline/MxTransformRequester.h"

namespace render {

void MxScriptableRendererData::Create() {
    MxPlayerLoopHooks::EnsureInstalled(_world.Loop);
    MxMetrics::Watch(_world.Loop);
    _editor = MxPlayerConnectionSupport::Register();
    for (const auto& feature : Features) feature->Init(*this);
}

void MxScriptableRendererData::OnBeforeRender() {
    UpdateFrameSteps.Run();
    WorldManager.Update();
    const auto& cameras = MxCamera::ActiveComponents();
    for (size_t i = 0; i < cameras.size(); ++i) {
        cameras[i]->SetCameraEnabled(WorldManager.camerasEnabled);
    }
}

void MxScriptableRendererData::OnBeginContextRendering(engine::CommandList& commands,
                                                       Cameras cameras) {
    // Where no camera says it, the interface's shaders still learn the time.
    const engine::Clock& clock = _world.Clock;
    if (cameras.empty()) {
        engine::AddTimeGlobals(commands, clock.time, clock.delta, clock.smoothDelta);
    }
    BeginContextSteps.Run(commands, cameras);
    for (const engine::Camera* const camera : cameras) {
        if (MxCamera::GetType(*camera) != render::MxCameraType::GameSceneBase) continue;
        ++MxRendererWorldContext::SceneCameraRenderCount;
        break;
    }
}

void MxScriptableRendererData::OnEndContextRendering(engine::CommandList& commands,
                                                     Cameras cameras) {
    EndContextSteps.Run(commands, cameras);
}

void MxScriptableRendererData::OnBeginCameraRendering(engine::Camera& camera) {
    BeginCameraRenderingSteps.Run(camera);
}

void MxScriptableRendererData::BeginCamera(engine::CameraView& view) {
    MxCameraType = MxCamera::GetType(view.Camera);
    CameraLookAt = MxMath::EstimateLookAt(view.Camera);
    const bool hasSun = view.MainLight >= 0;
    CharacterMainLight =
        hasSun ? MxMainLight::Of(view.Lights[static_cast<size_t>(view.MainLight)]) : MxMainLight();
    BeginCameraSteps.Run(view);
    _shadowController.BeginCamera(view.Camera, CharacterMainLight,
                                  WorldManager.shadowCullingOverride);
}

void MxScriptableRendererData::AddRenderPasses(engine::CameraView& view,
                                               std::vector<engine::ScenePass*>& passes) {
    for (const auto& feature : Features) {
        const size_t before = passes.size();
        try {
            feature->AddRenderPasses(view, passes);
        } catch (const std::exception& error) {
            passes.resize(before);
            _failures.Report("Feature", error);
        }
    }
    if (WorldManager.Has(MxPipelineFlags::ScreenSpaceUi) &&
        WorldManager.Has(MxPipelineFlags::ScreenSpaceOverlay)) {
        passes.push_back(&_overlay);
    }
}

void MxScriptableRendererData::DrawScreenSpaceUI(
    engine::CommandList& commands, const std::function<void(engine::CommandList&)>& draw) {
    const MxRuntimeSamplerScope time(MxRuntimeSamplers::UiRGRecord);
    draw(commands);
}

std::unique_ptr<engine::ScenePass> MxScriptableRendererData::CreateDrawObjectsPass(bool isOpaque) {
    if (isOpaque) return std::make_unique<MxDrawOpaqueObjectsPass>(*this);
    return std::make_unique<MxDrawTransparentObjectsPass>(*this);
}

}  // namespace render
