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

/// A part of the pipeline with passes of its own.
class MxScriptableRendererFeature {
public:
    virtual ~MxScriptableRendererFeature() = default;

    /// Before anything is drawn. The data outlives the feature.
    virtual void Init(MxScriptableRendererData& data) { scriptableRendererData = &data; }
    /// Adds those of its passes that this camera needs. They stay with the feature.
    virtual void AddRenderPasses(engine::CameraView& view,
                                 std::vector<engine::ScenePass*>& passes) = 0;

protected:
    MxScriptableRendererData* scriptableRendererData = nullptr;
};

/// The materials with which the pipeline draws by itself. They come with the program.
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

/// What runs at one point of the frame, in order. A step that fails is left out, and the log says
/// so once.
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

/// The root of the game's own pipeline: it decides what the engine's renderer does, and holds what
/// passes and features read while they draw. `render/Renderer.cpp` fills in the steps and features.
/// Main thread.
class MxScriptableRendererData final : public engine::RendererData {
public:
    explicit MxScriptableRendererData(engine::World& world) : _world(world) {}

    engine::Ref<MxValkResources> Resources;
    MxRendererWorldManager WorldManager;  ///< of this frame

    // Of the camera that draws at present.
    render::MxCameraType MxCameraType = render::MxCameraType::GameSceneBase;
    Vector3 CameraLookAt;
    /// The sun as characters see it: the scene's, until a step of `BeginCameraSteps` changes it.
    MxMainLight CharacterMainLight;
    /// Tells shaders how things on that layer are lit; called before each layer is drawn.
    std::function<void(engine::CommandList&, MxRenderingLayerIndex highest, bool isScene)>
        SetRenderingLayerConstants;

    std::vector<std::unique_ptr<MxScriptableRendererFeature>> Features;
    /// Once a frame, before `WorldManager`.
    MxFrameSteps<> UpdateFrameSteps;
    /// Before the first camera and after the last one.
    using Cameras = std::span<engine::Camera* const>;
    MxFrameSteps<engine::CommandList&, Cameras> BeginContextSteps, EndContextSteps;
    /// For each camera: before it looks for what it sees, and then after that.
    MxFrameSteps<engine::Camera&> BeginCameraRenderingSteps;
    MxFrameSteps<engine::CameraView&> BeginCameraSteps;

    /// Hands itself to the features.
    void Create();

    void OnBeforeRender() override;
    void OnBeginContextRendering(engine::CommandList& commands, Cameras cameras) override;
    void OnEndContextRendering(engine::CommandList& commands, Cameras cameras) override;
    void OnBeginCameraRendering(engine::Camera& camera) override;
    void BeginCamera(engine::CameraView& view) override;
    void AddRenderPasses(engine::CameraView& view,
                         std::vector<engine::ScenePass*>& passes) override;
    /// Tells shaders how large lamps are, too.
    void SetUpLights(engine::CameraView& view) override;
    engine::ShadowController* GetShadowController() override { return &_shadowController; }
    bool AllowShadowMain() const override { return WorldManager.Has(MxPipelineFlags::ShadowMain); }
    bool AllowShadowAdditional() const override {
        return WorldManager.Has(MxPipelineFlags::ShadowAdditional);
    }
    bool AllowSkybox() const override { return WorldManager.Has(MxPipelineFlags::Skybox); }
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
