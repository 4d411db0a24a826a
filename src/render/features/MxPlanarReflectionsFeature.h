#pragma once

#include "render/pipeline/MxEnvironmentSettings.h"
#include "render/pipeline/MxScriptableRendererData.h"

namespace render {

/// Renders the reflections on a level floor to a texture, which the floor's shader reads with
/// `Reflection` in `ShaderPrelude`. Objects on the layer "RealtimeReflection" are reflected, drawn
/// by shader passes with the tag "MxReflections".
class MxPlanarReflectionsFeature final : public MxScriptableRendererFeature {
public:
    void AddRenderPasses(engine::CameraView& view,
                         std::vector<engine::ScenePass*>& passes) override;

    /// The matrices with which a camera sees the mirrored scene.
    struct ReflectionsCamera {
        engine::Matrix4x4 View, Projection;
        float HorizonValue = 0;  ///< by how much the picture is stretched upwards
    };
    static ReflectionsCamera SetupReflectionsCamera(const engine::CameraView& view,
                                                    const MxEnvironmentReflections& scene);
    struct Size {
        int Width, Height;
        bool operator==(const Size&) const = default;
    };
    static Size TargetSize(const engine::CameraView& view, const MxEnvironmentReflections& scene,
                           const MxPlanarReflectionSettings& settings);

private:
    class MxDrawReflectedObjectsPass final : public engine::ScenePass {
    public:
        explicit MxDrawReflectedObjectsPass(MxScriptableRendererData& data);
        void Execute(engine::CameraView& view) override;

    private:
        void PrepareTarget(const engine::CameraView& view, const MxEnvironmentReflections& scene);

        MxScriptableRendererData& _data;
        std::unique_ptr<engine::Texture> _target;
    };
    /// `reason` must be a string literal.
    void LogGateState(bool on, int shaderLod, std::string_view reason);

    std::optional<MxDrawReflectedObjectsPass> _objectsPass;  // only while there are reflections
    std::optional<std::tuple<bool, int, std::string_view>> _lastGate;
};

}  // namespace render
