#pragma once

#include "engine/core/DataAsset.h"
#include "engine/graphics/Texture.h"
#include "render/pipeline/MxBits.h"

namespace render {

enum class MxPatternMode { None, Linear, Texture };
ENUM_NAMES(MxPatternMode, None, Linear, Texture)

/// The dots on everything: how they are turned, and how many there are. No shader reads the
/// textures, the hatches and `skinScale`.
struct MxPatternConfig {
    MxPatternMode halftoneMode = MxPatternMode::None;
    float halftoneRotation = 0, halftoneScale = 45;  ///< radians
    engine::Ref<engine::Texture> halftoneTexture;
    MxPatternMode hatchMode = MxPatternMode::None;
    float hatchRotation = 0, hatchScale = 45;
    engine::Ref<engine::Texture> hatchTexture;
    float skinScale = 2;
    float screenScaling = 0;  ///< 1: as large on every screen; 0: a share of it
    FIELDS(MxPatternConfig, halftoneMode, halftoneRotation, halftoneScale, halftoneTexture,
           hatchMode, hatchRotation, hatchScale, hatchTexture, skinScale, screenScaling)
};

/// No shader reads more than the width.
struct MxOutlineConfig {
    float width = 1, zBiasWS = 0.03f, zBiasMaxWS = 0.04f;
    FIELDS(MxOutlineConfig, width, zBiasWS, zBiasMaxWS)
};

/// No shader reads it.
struct MxHighlightConfig {
    float intensityMainLight = 1, intensityAdditionalLight = 1, intensitySkin = 0.5f;
    FIELDS(MxHighlightConfig, intensityMainLight, intensityAdditionalLight, intensitySkin)
};

/// No shader reads it.
struct MxShadowConfig {
    engine::Vector2 attenRamp{0, 1};
    float intensityMainLight = 0.2f, intensityAdditionalLight = 0.2f, intensityGi = 0.2f;
    float intensityGloss = 1, intensityLeather = 1, intensitySkin = 0.5f;
    FIELDS(MxShadowConfig, attenRamp, intensityMainLight, intensityAdditionalLight, intensityGi,
           intensityGloss, intensityLeather, intensitySkin)
};

/// No shader reads the opacities.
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
