#pragma once

#include "render/characters/MxCharacterLayerResolver.h"
#include "render/pipeline/MxEnvironmentSettings.h"

namespace render {

/// Its sun joins that of the characters: those on fighters come after those of the scene.
class MxCharacterVirtualMainLight final
    : public engine::MxGraphicsComponent<MxCharacterVirtualMainLight>,
      public IMxRenderingLayerComponent {
public:
    MxCharacterVirtualMainLight() { RenderingLayerIndex = MxRenderingLayerIndex::Default; }

    struct Config {
        MxLightPropertyMask enabledProperties = MxLightPropertyMask::Angles;
        float weight = 1;
        bool autoMirror = true;  ///< on right fighters it comes from the other side
        Vector2 angles;          ///< degrees: pitch, yaw
        float intensity = 1;
        engine::Color color = engine::Color::White;
        FIELDS(Config, enabledProperties, weight, autoMirror, angles, intensity, color)
    };
    Config config;
    OBJECT_FIELDS(MxCharacterVirtualMainLight, Component, config)

    /// The scene's main light as characters see it.
    static MxMainLight GetCharacterMainLight(const MxMainLight& scene,
                                             const MxMainLightOverrides& overrides);
};

/// Lights fighters apart from the scene: with a sun of their own, and from behind and beside with
/// the rig of their side. Shaders are told only what has changed since the layer before.
class MxCharacterLighting {
public:
    explicit MxCharacterLighting(MxScriptableRendererData& data) : _data(data) {}

    /// For each camera, before anything is drawn.
    void BeginCamera(const engine::CameraView& view);
    void SetRenderingLayerConstants(engine::CommandList& commands, MxRenderingLayerIndex layer,
                                    bool isScene);

private:
    enum class Side { None, Left, Right };
    struct RimLight {
        Color color{0, 0, 0, 0};
        Vector2 ramp{0, 1};
        float directionAtten = 1, frenselAtten = 1;
        Vector3 position;  ///< seen from the rig's anchor
    };
    struct LightRig {
        RimLight rimLight;
        /// For each of two lamps: where it is and 1/range², then its colour and radius.
        std::array<engine::Vector4, 4> lightRigCompact{};
    };
    static LightRig MakeRig(const MxCharacterRimLight* rim, const MxCharacterLightRig& lights,
                            bool isRimMirrored, bool areLightsMirrored);
    static void PushBlendedRimRig(engine::CommandList& commands, const RimLight& rim,
                                  const MxCharacterLayerResolver::CoalescedIntentState& intents);

    MxScriptableRendererData& _data;
    std::array<LightRig, 3> _rigs;  // by side; nobody's stays dark
    MxMainLight _sceneMainLight, _characterMainLight;

    // As shaders know it; none after a camera has begun.
    std::optional<bool> _isScene;
    std::optional<Side> _side;
    std::optional<MxRenderingLayerIndex> _layer;
};

}  // namespace render
