#pragma once

#include "render/features/MxColorGradingRenderer.h"
#include "render/pipeline/MxScriptableRendererData.h"

namespace render {

/// Passes the look of the scene's environment to each camera's shaders: fog, the light on fighters,
/// color grading. Cameras that don't show the scene get neutral values.
class MxEnvironmentSettingsFeature final : public MxScriptableRendererFeature {
public:
    MxEnvironmentSettingsFeature() : _pass(*this) {}
    void AddRenderPasses(engine::CameraView& view,
                         std::vector<engine::ScenePass*>& passes) override;

private:
    struct Pass final : engine::ScenePass {
        explicit Pass(MxEnvironmentSettingsFeature& owner);
        void Execute(engine::CameraView& view) override;

    private:
        void ExecuteScene(engine::CommandList& commands);
        static void RecordCookie(engine::CameraView& view);
        static void RecordStylizedShading(engine::CommandList& commands);
        static void ExecuteNonScene(engine::CommandList& commands);
        void RecordColorGrading(engine::CameraView& view, bool isScene);

        MxEnvironmentSettingsFeature& _owner;
        MxColorGradingRenderer _envColorGradingRenderer;
        float _skyboxRotation = 0;  // degrees
    };
    Pass _pass;
};

}  // namespace render
