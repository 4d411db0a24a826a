#pragma once

#include <functional>

#include "base/Subscription.h"
#include "engine/core/DataAsset.h"
#include "engine/graphics/ScenePass.h"
#include "render/metrics/MxCallbacks.h"
#include "render/pipeline/MxCamera.h"
#include "render/pipeline/MxOverlayPass.h"
#include "render/pipeline/MxRendererWorldManager.h"
#include "render/pipeline/MxRenderingLayerMask.h"
#include "render/pipeline/MxShadowController.h"

namespace engine {
class World;
}

namespace render {

class MxScriptableRendererData;

/// A part of the pipeline that has its own passes.
class MxScriptableRendererFeature {
public:
    virtual ~MxScriptableRendererFeature() = default;

    /// Called before anything is drawn. `data` outlives the feature.
    virtual void Init(MxScriptableRendererData& data) { scriptableRendererData = &data; }
    /// Appends the passes that this camera needs. The feature keeps ownership of them.
    virtual void AddRenderPasses(engine::CameraView& view,
                                 std::vector<engine::ScenePass*>& passes) = 0;

protected:
    MxScriptableRendererData* scriptableRendererData = nullptr;
};

/// Materials and shaders that the pipeline itself draws with. They are part of the program's own
/// content.
class MxValkResources final : public engine::DataAsset {
public:
    engine::Ref<engine::Material> CharacterEffectCritCullBack, CharacterEffectCritCullOff,
        CharacterEffectGlowCullBack, CharacterEffectGlowCullOff, CharacterEffectOutlineGlowCullBack,
        CharacterEffectOutlineGlowCullOff, CharacterEffectScreenSpaceCullBack,
        CharacterEffectScreenSpaceCullOff, CharacterEffectScreenSpaceXray, DrawNothingMaterial,
        EnvIndexRangeComplementMaterial, PerfHudHistogramMaterial, SsMaskMaterialCullBack,
        SsMaskMaterialCullOff, TextMaterial;
    engine::Ref<engine::Material> PostProcessMaterial, BlurMaterial;
    engine::Ref<engine::Shader> ColorGradingShader;
    OBJECT_FIELDS(MxValkResources, DataAsset, CharacterEffectCritCullBack,
                  CharacterEffectCritCullOff, CharacterEffectGlowCullBack,
                  CharacterEffectGlowCullOff, CharacterEffectOutlineGlowCullBack,
                  CharacterEffectOutlineGlowCullOff, CharacterEffectScreenSpaceCullBack,
                  CharacterEffectScreenSpaceCullOff, CharacterEffectScreenSpaceXray,
                  DrawNothingMaterial, EnvIndexRangeComplementMaterial, PerfHudHistogramMaterial,
                  SsMaskMaterialCullBack, SsMaskMaterialCullOff, TextMaterial, PostProcessMaterial,
                  BlurMaterial, ColorGradingShader)
};

/// Steps that run in order at one point of the frame. If a step throws, the others still run, and
/// its failure is logged once.
template <class... Args>
class MxFrameSteps {
public:
    struct Step {
        const char* Name;
        std::function<void(Args...)> Run;
    };
    std::vector<Step> Steps;

    void Run(Args... args) {
        for (const Step& step : Steps) {
            try {
                step.Run(args...);
            } catch (const std::exception& error) {
                _failures.Report(step.Name, error);
            }
        }
    }

private:
    MxFailures _failures;
};

/// The root of the game's own pipeline. It controls the engine's renderer, and holds the state that
/// passes and features read while they draw. `render/Renderer.cpp` adds the steps and features.
/// Main thread only.
class MxScriptableRendererData final : public engine::RendererData {
public:
    explicit MxScriptableRendererData(engine::World& world) : _world(world) {}

    engine::Ref<MxValkResources> Resources;
    MxRendererWorldManager WorldManager;  ///< for the current frame

    // State of the camera that is being drawn.
    render::MxCameraType MxCameraType = render::MxCameraType::GameSceneBase;
    Vector3 CameraLookAt;
    /// The main light as it shines on characters. It is the scene's, unless a step of
    /// `BeginCameraSteps` changes it.
    MxMainLight CharacterMainLight;
    /// Sets the shader values with which objects on a layer are lit. Called before each layer is
    /// drawn.
    std::function<void(engine::CommandList&, MxRenderingLayerIndex highest, bool isScene)>
        SetRenderingLayerConstants;

    std::vector<std::unique_ptr<MxScriptableRendererFeature>> Features;
    /// Run once a frame, before `WorldManager` is updated.
    MxFrameSteps<> UpdateFrameSteps;
    /// Run before the first camera and after the last one.
    using Cameras = std::span<engine::Camera* const>;
    MxFrameSteps<engine::CommandList&, Cameras> BeginContextSteps, EndContextSteps;
    /// Run for each camera, before and after it culls.
    MxFrameSteps<engine::Camera&> BeginCameraRenderingSteps;
    MxFrameSteps<engine::CameraView&> BeginCameraSteps;

    /// Initializes the features.
    void Create();

    void OnBeforeRender() override;
    void OnBeginContextRendering(engine::CommandList& commands, Cameras cameras) override;
    void OnEndContextRendering(engine::CommandList& commands, Cameras cameras) override;
    void OnBeginCameraRendering(engine::Camera& camera) override;
    void BeginCamera(engine::CameraView& view) override;
    void AddRenderPasses(engine::CameraView& view,
                         std::vector<engine::ScenePass*>& passes) override;
    /// Also passes the radii of lamps to shaders.
    void SetUpLights(engine::CameraView& view) override;
    engine::ShadowController* GetShadowController() override { return &_shadowController; }
    bool AllowShadowMain() const override { return WorldManager.Has(MxPipelineFlags::ShadowMain); }
    bool AllowShadowAdditional() const override {
        return WorldManager.Has(MxPipelineFlags::ShadowAdditional);
    }
    bool AllowSkybox() const override { return WorldManager.Has(MxPipelineFlags::Skybox); }
    bool KeepsPicture() const override { return !WorldManager.camerasEnabled; }
    bool AllowScreenSpaceUI() const override {
        return WorldManager.Has(MxPipelineFlags::ScreenSpaceUi);
    }
    void DrawScreenSpaceUI(engine::CommandList& commands,
                           const std::function<void(engine::CommandList&)>& draw) override;
    std::unique_ptr<engine::ScenePass> CreateDrawObjectsPass(bool isOpaque) override;

private:
    engine::World& _world;
    MxShadowControllerImpl _shadowController;
    MxOverlayPass _overlay;
    MxFailures _failures;
    base::Subscription _editor;
};

}  // namespace render
