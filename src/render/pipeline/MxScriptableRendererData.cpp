/*
 * Answers the engine's calls for the frame, for a group of cameras and for a single camera, and
 * runs the registered steps at each of these points. `OnBeforeRender` updates `WorldManager`,
 * whose flags then decide what later calls allow. `BeginCamera` stores the state of the current
 * camera in public members, which steps, features and passes read until the next camera replaces
 * it.
 */
#include "render/pipeline/MxScriptableRendererData.h"

#include "engine/core/World.h"
#include "engine/graphics/CameraGlobals.h"
#include "engine/graphics/QualitySettings.h"
#include "render/metrics/MxMetrics.h"
#include "render/pipeline/MxCharacterLightRig.h"
#include "render/pipeline/MxDrawObjectsPass.h"
#include "render/pipeline/MxMath.h"
#include "render/pipeline/MxPlayerConnectionSupport.h"
#include "render/pipeline/MxTransformRequester.h"

namespace render {

// `Features` must be filled before this call, because only those present get `Init`. An exception
// from `Init` isn't caught here and ends the loop.
void MxScriptableRendererData::Create() {
    MxPlayerLoopHooks::EnsureInstalled(_world.Loop);
    MxMetrics::Watch(_world.Loop);
    _editor = MxPlayerConnectionSupport::Register();
    for (const auto& feature : Features) feature->Init(*this);
}

void MxScriptableRendererData::OnBeforeRender() {
    // The steps come first, so what they change can still count in this frame's update. The scale
    // is reset after both, which overrides any value they gave it while dynamic resolution is off.
    UpdateFrameSteps.Run();
    WorldManager.Update();
    if (!MxRenderingConfig::Instance.allowDynamicResolution) {
        engine::QualitySettings::Current().DynamicScale = {1, 1};
    }
    const auto& cameras = MxCamera::ActiveComponents();
    for (size_t i = 0; i < cameras.size(); ++i) {
        cameras[i]->SetCameraEnabled(WorldManager.camerasEnabled);
    }
}

void MxScriptableRendererData::OnBeginContextRendering(engine::CommandList& commands,
                                                       Cameras cameras) {
    // The interface's shaders need the time even if no camera sets it.
    const engine::Clock& clock = _world.Clock;
    if (cameras.empty()) {
        engine::AddTimeGlobals(commands, clock.time, clock.delta, clock.smoothDelta);
    }
    BeginContextSteps.Run(commands, cameras);
    for (const engine::Camera* const camera : cameras) {
        if (MxCamera::GetType(*camera) != render::MxCameraType::GameSceneBase) continue;
        // Goes up by at most one per call: with three cameras of this type it still adds 1.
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
    // The index is converted only after the check for a negative value, which means that there is
    // no main light. Characters then get a default `MxMainLight`.
    CharacterMainLight =
        hasSun ? MxMainLight::Of(view.Lights[static_cast<size_t>(view.MainLight)]) : MxMainLight();
    BeginCameraSteps.Run(view);
    // Must follow the steps, since they may replace `CharacterMainLight`, and the shadows have to
    // match the light they leave.
    _shadowController.BeginCamera(view.Camera, CharacterMainLight,
                                  WorldManager.shadowCullingOverride);
}

void MxScriptableRendererData::SetUpLights(engine::CameraView& view) {
    static const engine::PropertyId id = engine::ToPropertyId("_MxAdditionalLightsData");
    RendererData::SetUpLights(view);
    std::array<Vector4, MostLamps> data{};
    size_t count = 0;  // in the order in which shaders get the lamps
    for (const engine::VisibleLight& light : view.Lights) {
        // Directional lights take no slot, so the index counts lamps only. For a sun, a lamp of
        // radius 0.2 and a lamp without extra data, slots 0 and 1 get 0.2 and 0. Lamps beyond
        // `MostLamps` are left out, and unused slots stay zero.
        if (light.Source->Kind == engine::LightKind::Directional || count == MostLamps) continue;
        const auto* const more = light.Source->SceneNode().GetComponent<MxAdditionalLightData>();
        data[count++].x = more ? more->sourceRadius : 0;
    }
    view.Commands.AddGlobal(id, data);
}

void MxScriptableRendererData::AddRenderPasses(engine::CameraView& view,
                                               std::vector<engine::ScenePass*>& passes) {
    for (const auto& feature : Features) {
        const size_t before = passes.size();
        try {
            feature->AddRenderPasses(view, passes);
        } catch (const std::exception& error) {
            // Drops what the failed feature had already added, so that half of its passes never
            // run. If there were 5 passes and it appended 2 before throwing, the list shrinks back
            // to 5, and the next feature continues from there.
            passes.resize(before);
            _failures.Report("Feature", error);
        }
    }
    if (WorldManager.Has(MxPipelineFlags::ScreenSpaceUi) &&
        WorldManager.Has(MxPipelineFlags::ScreenSpaceOverlay)) {
        // Appended after the passes of all features. The list holds a plain pointer, and this
        // object keeps ownership.
        passes.push_back(&_overlay);
    }
}

void MxScriptableRendererData::DrawScreenSpaceUI(
    engine::CommandList& commands, const std::function<void(engine::CommandList&)>& draw) {
    const MxRuntimeSamplerScope time(MxRuntimeSamplers::UiRGRecord);
    MxGpuCounters::Instance().EndPass(commands, MxPassId::FinalBlit);  // it was just recorded
    // Opened after the previous pass is ended, so the two don't overlap. It closes before `time`
    // does, because locals are destroyed in reverse order.
    const MxGpuCounterScope pass(MxPassId::ScreenSpaceUi, commands);
    draw(commands);
}

std::unique_ptr<engine::ScenePass> MxScriptableRendererData::CreateDrawObjectsPass(bool isOpaque) {
    if (isOpaque) return std::make_unique<MxDrawOpaqueObjectsPass>(*this);
    return std::make_unique<MxDrawTransparentObjectsPass>(*this);
}

}  // namespace render
