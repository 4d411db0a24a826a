#pragma once

#include "render/pipeline/MxEnvironmentSettings.h"
#include "render/pipeline/MxScriptableRendererData.h"

namespace render {

/// What a level floor mirrors, as a texture for the floor's shader: `Reflection` in
/// `ShaderPrelude`. It shows what is on the layer "RealtimeReflection", by passes of the tag
/// "MxReflections".
class MxPlanarReflectionsFeature final : public MxScriptableRendererFeature {
public:
    void AddRenderPasses(engine::CameraView& view,
                         std::vector<engine::ScenePass*>& passes) override;

    /// How a camera sees the scene in its mirror.
    struct ReflectionsCamera {
        engine::Matrix4x4 View, Projection;
        float HorizonValue = 0;  ///< the picture is stretched upwards by so much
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
    /// `reason` is a literal.
    void LogGateState(bool on, int shaderLod, std::string_view reason);

    std::optional<MxDrawReflectedObjectsPass> _objectsPass;  // only while there are reflections
    std::optional<std::tuple<bool, int, std::string_view>> _lastGate;
};

}  // namespace render
