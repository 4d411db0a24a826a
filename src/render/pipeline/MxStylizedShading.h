#pragma once

#include "engine/core/DataAsset.h"
#include "engine/graphics/Texture.h"
#include "render/pipeline/MxBits.h"

namespace render {

enum class MxPatternMode { None, Linear, Texture };
ENUM_NAMES(MxPatternMode, None, Linear, Texture)

/// The rotation and density of the halftone dots on all surfaces. On characters, the red channel of
/// a texture can replace the dots (brightest where a dot begins), and that of another texture adds
/// hatching to the shade. The modes matter only to authoring tools: a texture is used as soon as it
/// is set.
struct MxPatternConfig {
    MxPatternMode halftoneMode = MxPatternMode::None;
    float halftoneRotation = 0, halftoneScale = 45;  ///< rotation in radians
    engine::Ref<engine::Texture> halftoneTexture;
    MxPatternMode hatchMode = MxPatternMode::None;
    float hatchRotation = 0, hatchScale = 45;
    engine::Ref<engine::Texture> hatchTexture;
    float skinScale = 2;      ///< how fine patterns are on skin; 2: as fine as elsewhere
    float screenScaling = 0;  ///< 1: same size on every screen; 0: proportional to the screen
    FIELDS(MxPatternConfig, halftoneMode, halftoneRotation, halftoneScale, halftoneTexture,
           hatchMode, hatchRotation, hatchScale, hatchTexture, skinScale, screenScaling)
};

/// The ink outlines of characters. They are `zBiasWS` meters behind the character, but up to
/// `zBiasMaxWS` if the camera is more than 5 m away.
struct MxOutlineConfig {
    float width = 1, zBiasWS = 0.03f, zBiasMaxWS = 0.04f;
    FIELDS(MxOutlineConfig, width, zBiasWS, zBiasMaxWS)
};

/// Strength of highlights on characters: the main light's dots and gloss, the gloss of the light
/// rig's lamps, and dots on skin.
struct MxHighlightConfig {
    float intensityMainLight = 1, intensityAdditionalLight = 1, intensitySkin = 0.5f;
    FIELDS(MxHighlightConfig, intensityMainLight, intensityAdditionalLight, intensitySkin)
};

/// Shade on characters, and the strength of its hatching on each kind of surface.
struct MxShadowConfig {
    engine::Vector2 attenRamp{0, 1};        ///< amounts of sunlight that count as none and as full
    float intensityMainLight = 0.2f;        ///< darkness of the shade; 0: no shade
    float intensityAdditionalLight = 0.2f;  ///< area that the rig's lamps leave in the shade
    float intensityGi = 0.2f;               ///< amount of shade in hollows
    float intensityGloss = 1, intensityLeather = 1, intensitySkin = 0.5f;
    FIELDS(MxShadowConfig, attenRamp, intensityMainLight, intensityAdditionalLight, intensityGi,
           intensityGloss, intensityLeather, intensitySkin)
};

/// The glow of a special power on its fighter, and its opacity on each kind of surface.
struct MxSpecialGlowConfig {
    float opacityGloss = 0.95f, opacityLeather = 1, opacitySkin = 0.9f;
    float specialGlowIntensity = 3, frenselSpecialGlowIntensity = 3;
    engine::Vector2 frenselSpecialRamp{0.33f, 0.66f};
    FIELDS(MxSpecialGlowConfig, opacityGloss, opacityLeather, opacitySkin, specialGlowIntensity,
           frenselSpecialGlowIntensity, frenselSpecialRamp)
};

enum class MxMainLightPropMask : std::int32_t { None = 0, PitchAngle = 1, YawAngle = 2 };
constexpr bool IsFlags(MxMainLightPropMask) { return true; }

/// The direction of the main light on fighters while one of them is shown alone.
struct MxMainLightOverrides {
    MxMainLightPropMask enabledProperties = MxMainLightPropMask::None;
    float pitchAngle = 0, yawAngle = 0;  ///< degrees
    bool autoMirror = true;              ///< mirror the direction for the right team
    FIELDS(MxMainLightOverrides, enabledProperties, pitchAngle, yawAngle, autoMirror)
};

struct MxStylizedShadingConfig {
    MxPatternConfig pattern;
    MxOutlineConfig outline;
    MxHighlightConfig highlight;
    MxShadowConfig shadow;
    MxSpecialGlowConfig specialGlow;
    MxMainLightOverrides mainLightOverrideIntroCinematic, mainLightOverrideOutroCinematic;
    FIELDS(MxStylizedShadingConfig, pattern, outline, highlight, shadow, specialGlow,
           mainLightOverrideIntroCinematic, mainLightOverrideOutroCinematic)
};

/// The shading style of an arena.
class MxStylizedShadingAsset final : public engine::DataAsset {
public:
    MxStylizedShadingConfig config;
    OBJECT_FIELDS(MxStylizedShadingAsset, DataAsset, config)
};

}  // namespace render
