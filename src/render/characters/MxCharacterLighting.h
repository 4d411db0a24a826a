#pragma once

#include "render/characters/MxCharacterLayerResolver.h"
#include "render/pipeline/MxEnvironmentSettings.h"

namespace render {

/// Changes the main light that shines on characters. Those on fighters' layers are applied after
/// those of the scene.
class MxCharacterVirtualMainLight final
    : public engine::MxGraphicsComponent<MxCharacterVirtualMainLight>,
      public IMxRenderingLayerComponent {
public:
    MxCharacterVirtualMainLight() { RenderingLayerIndex = MxRenderingLayerIndex::Default; }

    struct Config {
        MxLightPropertyMask enabledProperties = MxLightPropertyMask::Angles;
        float weight = 1;
        bool autoMirror = true;  ///< on the right team it comes from the opposite side
        Vector2 angles;          ///< degrees: pitch, yaw
        float intensity = 1;
        engine::Color color = engine::Color::White;
        FIELDS(Config, enabledProperties, weight, autoMirror, angles, intensity, color)
    };
    Config config;
    OBJECT_FIELDS(MxCharacterVirtualMainLight, Component, config)

    /// Returns the scene's main light as it shines on characters.
    static MxMainLight GetCharacterMainLight(const MxMainLight& scene,
                                             const MxMainLightOverrides& overrides);
};

/// Lights fighters separately from the scene: with their own main light, and with the light rig of
/// their team. Sends shaders only values that have changed since the previous layer.
class MxCharacterLighting {
public:
    explicit MxCharacterLighting(MxScriptableRendererData& data) : _data(data) {}

    /// Call for each camera, before it draws.
    void BeginCamera(const engine::CameraView& view);
    void SetRenderingLayerConstants(engine::CommandList& commands, MxRenderingLayerIndex layer,
                                    bool isScene);

private:
    enum class Side { None, Left, Right };
    struct RimLight {
        Color color{0, 0, 0, 0};
        Vector2 ramp{0, 1};
        float directionAtten = 1, frenselAtten = 1;
        Vector3 position;  ///< relative to the rig's anchor
    };
    struct LightRig {
        RimLight rimLight;
        /// For each of two lamps: position and 1/range², then color and source radius.
        std::array<engine::Vector4, 4> lightRigCompact{};
    };
    static LightRig MakeRig(const MxCharacterRimLight* rim, const MxCharacterLightRig& lights,
                            bool isRimMirrored, bool areLightsMirrored);
    static void PushBlendedRimRig(engine::CommandList& commands, const RimLight& rim,
                                  const MxCharacterLayerResolver::CoalescedIntentState& intents);

    MxScriptableRendererData& _data;
    std::array<LightRig, 3> _rigs;  // by side; that of `None` stays dark
    MxMainLight _sceneMainLight, _characterMainLight;

    // The values that shaders have now. Reset when a camera begins.
    std::optional<bool> _isScene;
    std::optional<Side> _side;
    std::optional<MxRenderingLayerIndex> _layer;
};

}  // namespace render
