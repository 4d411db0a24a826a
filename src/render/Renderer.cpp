/*
 * Connects the engine to the render pipeline. The constructor fills one data object with named
 * steps, features and a callback, then hands the scenes a pointer to it; the destructor takes the
 * pointer back. Through these steps a frame updates character layers, GPU counters and metrics,
 * and a camera gets its character lighting before pending pose textures are drawn. The steps share
 * the lighting and the pose manager through the captured `this`, so the object has to stay at its
 * address while it is installed. Materials come from a separate call after construction.
 */
#include "render/Renderer.h"

#include "engine/core/Template.h"
#include "engine/device/Log.h"
#include "engine/graphics/CameraGlobals.h"
#include "render/characters/MxCharacterVfxProperties.h"
#include "render/device/MxParticleLodHelper.h"
#include "render/device/MxPerfEstimator.h"
#include "render/device/MxTextureMipLimiter.h"
#include "render/features/MxBuiltinPostProcessFeature.h"
#include "render/features/MxEnvIndexRangeTable.h"
#include "render/features/MxEnvironmentSettingsFeature.h"
#include "render/features/MxGpuCounterSupportFeature.h"
#include "render/features/MxPlanarReflectionsFeature.h"
#include "render/features/MxScreenBlurFeature.h"
#include "render/features/MxSsMaskFeature.h"
#include "render/metrics/Histogram.h"
#include "render/metrics/MxCaptureOverdrawAsset.h"
#include "render/metrics/MxMetrics.h"
#include "render/pipeline/MxEnvironmentSettings.h"
#include "render/pipeline/MxSceneBuildConfig.h"
#include "render/pipeline/MxTransformRequester.h"
#include "render/prewarm/MxPsoTrace.h"
#include "render/prewarm/MxShaderPrewarmRegistry.h"

namespace render {

// Components and data assets go into separate class lists. `MxValkResources` is in neither call
// here, because `LoadResources` adds it itself just before it loads that asset.
void RegisterComponents() {
    engine::ComponentClasses::Add<
        FPSCounter, Histogram, MxCamera, MxEnvIndexRangeTable, MxEnvironmentEffect,
        MxEnvironmentSettings, MxEnvPostProcessComponent, MxParticleLodHelper, MxSceneBuildConfig,
        MxTransformRequester, PostProcessLayer, PostProcessVolume>();
    engine::ComponentClasses::Add<
        MxAdditionalLightData, MxCharacterEffectComponent, MxCharacterEffectLayers,
        MxCharacterIntentComponent, MxCharacterLightRigLight, MxCharacterPosesComponent,
        MxCharacterRimLight, MxCharacterVfxPropertiesProvider, MxCharacterVfxPropertiesRequester,
        MxCharacterVirtualMainLight, MxPoseTextureRequestDashVfx, MxPoseTextureRequestTagInVfx,
        MxVisualStatesComponent>();
    engine::DataAssetClasses::Add<MxAbilityOverdrawAsset, MxCaptureOverdrawAsset,
                                  MxStylizedShadingAsset, PostProcessProfile>();
}

// Steps, features and the callback are in place before `Create` runs, and the scenes get the
// pointer last, so they can't see a half-filled pipeline. Some lambdas hold a reference to
// `application`, which therefore has to outlive this object.
Renderer::Renderer(engine::Application& application)
    : _application(application), _data(application.World()) {
    // The steps of each frame, in this order.
    _data.UpdateFrameSteps.Steps = {{"Workload", MxPerfEstimator::UpdateDesiredWorkload},
                                    {"Texture memory", MxTextureMipLimiter::BeforeRender}};
    _data.BeginContextSteps.Steps = {
        {"Characters", [this](auto&, auto) { MxCharacterLayerResolver::UpdateLayers(_data); }},
        {"GPU counters",
         [&application](engine::CommandList& commands, auto) {
             // The setting is read when the step runs, not when the lambda is made, so a change of
             // the configuration takes effect at the next frame.
             MxGpuCounters::Instance().BeginFrame(commands, application.Graphics(),
                                                  MxRenderingConfig::Instance.gpuCounters);
         }},
        {"Metrics", [](auto&, auto) { MxMetrics::Instance().Update(); }},
        {"Callbacks", [](auto&, auto) { MxCallbacks::BeginFrame.Invoke(); }}};
    // The counter step closes what `BeginFrame` opened in the steps above. A step added to one
    // list often needs its counterpart in the other.
    _data.EndContextSteps.Steps = {
        {"GPU counters",
         [](engine::CommandList& commands, auto) { MxGpuCounters::Instance().EndFrame(commands); }},
        {"Callbacks", [](auto&, auto) { MxCallbacks::EndFrame.Invoke(true); }},
        {"Poses", [this](auto&, auto) { _poses.EndFrame(); }}};
    _data.Features.push_back(std::make_unique<MxEnvironmentSettingsFeature>());
    _data.Features.push_back(std::make_unique<MxSsMaskFeature>());
    _data.Features.push_back(std::make_unique<MxPlanarReflectionsFeature>());
    _data.Features.push_back(std::make_unique<MxBuiltinPostProcessFeature>());
    _data.Features.push_back(std::make_unique<MxScreenBlurFeature>());
    _data.Features.push_back(std::make_unique<MxGpuCounterSupportFeature>());
    _data.BeginCameraRenderingSteps.Steps = {{"Index ranges", [this](engine::Camera& camera) {
                                                  MxEnvIndexRangeTable::BeginCamera(_data, camera);
                                              }}};
    // The lighting has to come first: `DrawPoses` asks `_lighting` for the constants of a layer,
    // which must already be prepared for this camera.
    _data.BeginCameraSteps.Steps = {
        {"Character lighting", [this](engine::CameraView& view) { _lighting.BeginCamera(view); }},
        {"Poses", [this](engine::CameraView& view) { DrawPoses(view); }}};
    _data.SetRenderingLayerConstants = [this](engine::CommandList& commands,
                                              MxRenderingLayerIndex layer, bool isScene) {
        _lighting.SetRenderingLayerConstants(commands, layer, isScene);
    };
    _data.Create();
    // The scenes receive the address of a member, not an object of their own. The destructor has
    // to withdraw it.
    application.Scenes().SetData(&_data);
}

// Blocks until the asset is loaded. If that fails, `Resources` stays null, an error is logged, and
// no effect materials are declared for prewarming.
void Renderer::LoadResources() {
    // The class must be known before the load below asks for an asset of it.
    engine::DataAssetClasses::Add<MxValkResources>();
    _resources = engine::AddressableManager::Instance().LoadManagedAssetAsync<MxValkResources>(
        "render/Resources");
    _resources.Handle().Wait();
    _data.Resources = _resources.Handle().Result();
    if (!_data.Resources) return engine::Log::Error("The renderer's materials can't be loaded");
    const MxValkResources& of = *_data.Resources;
    MxShaderPrewarmRegistry::Instance().DeclareEffectMaterials(
        {{"Crit", of.CharacterEffectCritCullBack, of.CharacterEffectCritCullOff},
         {"Glow", of.CharacterEffectGlowCullBack, of.CharacterEffectGlowCullOff},
         {"OutlineGlow", of.CharacterEffectOutlineGlowCullBack,
          of.CharacterEffectOutlineGlowCullOff, true},
         {"ScreenSpace", of.CharacterEffectScreenSpaceCullBack,
          of.CharacterEffectScreenSpaceCullOff}});
}

// Cameras of another type return at once and leave the pending requests for a later
// `GameSceneBase` camera.
void Renderer::DrawPoses(engine::CameraView& view) {
    if (_data.MxCameraType != MxCameraType::GameSceneBase) return;
    const auto light = [&](MxRenderingLayerIndex layer) {
        _lighting.SetRenderingLayerConstants(view.Commands, layer, false);
    };
    // False means that nothing was drawn. The camera's values are then still in place, and the
    // work of setting them again is saved.
    if (!_poses.ProcessPending(view.Commands, light)) return;
    // Restore the camera's own shader values.
    const engine::Clock& clock = engine::Time();
    AddCameraGlobals(view.Commands, view);
    engine::AddTimeGlobals(view.Commands, clock.time, clock.delta, clock.smoothDelta);
    // The `light` callback may have left the constants of a pose's layer behind, so the lighting
    // starts again for this camera.
    _lighting.BeginCamera(view);
}

// The body runs before the members are destroyed, so the scenes let go of `_data` while it still
// exists.
Renderer::~Renderer() {
    MxPsoTrace::Instance().StopRecording();
    _application.Scenes().SetData(nullptr);
}

}  // namespace render
