#pragma once

#include "engine/core/DataAsset.h"
#include "engine/graphics/Texture.h"
#include "render/pipeline/MxBits.h"

namespace render {

enum class MxPatternMode { None, Linear, Texture };
ENUM_NAMES(MxPatternMode, None, Linear, Texture)

/// The dots on everything: how they are turned, and how many there are. Figures may have a
/// texture's red in their place, brightest where a dot begins, and another one in the shade on
/// them, as hatches. The modes are only for who makes them: a texture counts as soon as it is
/// there.
struct MxPatternConfig {
    MxPatternMode halftoneMode = MxPatternMode::None;
    float halftoneRotation = 0, halftoneScale = 45;  ///< radians
    engine::Ref<engine::Texture> halftoneTexture;
    MxPatternMode hatchMode = MxPatternMode::None;
    float hatchRotation = 0, hatchScale = 45;
    engine::Ref<engine::Texture> hatchTexture;
    float skinScale = 2;      ///< how fine patterns are on skin; 2: as elsewhere
    float screenScaling = 0;  ///< 1: as large on every screen; 0: a share of it
    FIELDS(MxPatternConfig, halftoneMode, halftoneRotation, halftoneScale, halftoneTexture,
           hatchMode, hatchRotation, hatchScale, hatchTexture, skinScale, screenScaling)
};

/// The ink lines around figures. They lie behind what they surround, by so many metres: more where
/// the camera is further than 5 m away.
struct MxOutlineConfig {
    float width = 1, zBiasWS = 0.03f, zBiasMaxWS = 0.04f;
    FIELDS(MxOutlineConfig, width, zBiasWS, zBiasMaxWS)
};

/// How strong the sun's dots and gloss are on figures, the gloss of their rig's lamps, and dots on
/// skin.
struct MxHighlightConfig {
    float intensityMainLight = 1, intensityAdditionalLight = 1, intensitySkin = 0.5f;
    FIELDS(MxHighlightConfig, intensityMainLight, intensityAdditionalLight, intensitySkin)
};

/// Shade on figures, and how strong its hatches are on what.
struct MxShadowConfig {
    engine::Vector2 attenRamp{0, 1};        ///< how much sunlight counts as none and as all
    float intensityMainLight = 0.2f;        ///< how dark it is; 0: there is none
    float intensityAdditionalLight = 0.2f;  ///< how much of a figure its rig's lamps leave in it
    float intensityGi = 0.2f;               ///< how much of it lies in hollows
    float intensityGloss = 1, intensityLeather = 1, intensitySkin = 0.5f;
    FIELDS(MxShadowConfig, attenRamp, intensityMainLight, intensityAdditionalLight, intensityGi,
           intensityGloss, intensityLeather, intensitySkin)
};

/// How strongly a power shines on its fighter, and how much it covers of what.
struct MxSpecialGlowConfig {
    float opacityGloss = 0.95f, opacityLeather = 1, opacitySkin = 0.9f;
    float specialGlowIntensity = 3, frenselSpecialGlowIntensity = 3;
    engine::Vector2 frenselSpecialRamp{0.33f, 0.66f};
    FIELDS(MxSpecialGlowConfig, opacityGloss, opacityLeather, opacitySkin, specialGlowIntensity,
           frenselSpecialGlowIntensity, frenselSpecialRamp)
};

enum class MxMainLightPropMask : std::int32_t { None = 0, PitchAngle = 1, YawAngle = 2 };
constexpr bool IsFlags(MxMainLightPropMask) { return true; }

/// From where the sun shines on fighters while one of them is shown alone.
struct MxMainLightOverrides {
    MxMainLightPropMask enabledProperties = MxMainLightPropMask::None;
    float pitchAngle = 0, yawAngle = 0;  ///< degrees
    bool autoMirror = true;              ///< from the other side for the right team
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

/// How an arena's things are drawn.
class MxStylizedShadingAsset final : public engine::DataAsset {
public:
    MxStylizedShadingConfig config;
    OBJECT_FIELDS(MxStylizedShadingAsset, DataAsset, config)
};

}  // namespace render
