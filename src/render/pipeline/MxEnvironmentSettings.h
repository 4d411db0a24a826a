#pragma once

#include "render/pipeline/MxCharacterLightRig.h"
#include "render/pipeline/MxStylizedShading.h"
#include "render/pipeline/PostProcessProfile.h"

namespace render {

using engine::Vector3;

/// Simple shadows of fighters on the floor, for devices on which the main light casts no real ones.
struct MxBlobShadows {
    float groundSmoothness = 0.5f;  ///< how much thinner the head's shadow is than that of the feet
    float litStrength = 0.45f;      ///< density of the shadows' dots; 0: no shadows
    float shadowedStrength = 0.65f;  ///< unused, since these devices draw no shade on floors
    float zBias = 0.003f;            ///< height above the floor in meters
    FIELDS(MxBlobShadows, groundSmoothness, litStrength, shadowedStrength, zBias)
};

/// How the scene's light affects fighters: the strength of the main light and of the rigs' lamps,
/// and the color of the light from above and below. The lit result is tinted with `simuLightTint`,
/// whose alpha is the weight.
struct MxCharacterSceneLighting {
    float mainLightScale = 1, additionalLightScale = 1;
    Color giTop = Color::White, giBottom = Color::White, simuLightTint{0, 0, 0, 0};
    FIELDS(MxCharacterSceneLighting, mainLightScale, additionalLightScale, giTop, giBottom,
           simuLightTint)
};

/// The wind that moves hanging and waving objects in an arena, or hair and cloth of fighters.
struct MxWindConfig {
    float amplitude = 0.1f, frequency = 3, speed = 3;
    FIELDS(MxWindConfig, amplitude, frequency, speed)
};

struct MxEnvironmentReflections {
    bool enablePlanarReflections = false;
    bool shouldUseMipMaps = true;  ///< unused, since blurred reflections need mipmaps
    float reflectionHeight = 0;
    int resolutionWidth = 512;
    bool ShouldOverwriteResHeight = false;
    int resolutionHeight = 512;
    int blurrinessScale = 1;
    float reflectionsHorizon = 0;  ///< share of the picture's height that is left out
    FIELDS(MxEnvironmentReflections, enablePlanarReflections, shouldUseMipMaps, reflectionHeight,
           resolutionWidth, ShouldOverwriteResHeight, resolutionHeight, blurrinessScale,
           reflectionsHorizon)
};

struct MxEnvironmentSkybox {
    float rotationSpeed = 0;  ///< degrees a second, to the right
    FIELDS(MxEnvironmentSkybox, rotationSpeed)
};

struct MxPostFxFog {
    bool enabled = false;
    float density = 0, startDist = 0;
    float exposure = 0;  ///< stops
    Color color = Color::White;
    Vector3 heightAnchor;
    float heightFalloff = 0, heightTiltX = 0, heightTiltZ = 0;
    FIELDS(MxPostFxFog, enabled, density, startDist, exposure, color, heightAnchor, heightFalloff,
           heightTiltX, heightTiltZ)

    /// Returns a plane. The density of the fog is the distance from it, up to 1.
    Vector4 HeightPlane() const;
};

/// Unused: these settings are for baked light, and there is none.
struct MxSceneLighting {
    bool enabled = false;
    Vector2 lightmapRamp{1, 1}, shadowRamp{1, 1};
    FIELDS(MxSceneLighting, enabled, lightmapRamp, shadowRamp)
};

/// The look of an arena or of a menu's scene. The component that was enabled last applies.
class MxEnvironmentSettings final : public engine::MxGraphicsComponent<MxEnvironmentSettings> {
public:
    struct Properties {
        MxLightRigSetup rimSetup = MxLightRigSetup::LeftAndRight,
                        lightsSetup = MxLightRigSetup::LeftAndRight;
        MxCharacterLightRig leftTeamLightRig, rightTeamLightRig;
        MxBlobShadows blobShadows;
        MxCharacterSceneLighting characterSceneLighting;
        MxWindConfig characterWind;
        engine::Ref<MxStylizedShadingAsset> stylizedShading;
        MxEnvironmentReflections environmentReflections;
        MxEnvironmentSkybox skybox;
        MxPostFxFog postFxFog;
        MxSceneLighting sceneLighting;
        engine::Ref<PostProcessProfile> scenePostFx;  ///< provides color grading
        MxWindConfig sceneWind;
        FIELDS(Properties, rimSetup, lightsSetup, leftTeamLightRig, rightTeamLightRig, blobShadows,
               characterSceneLighting, characterWind, stylizedShading, environmentReflections,
               skybox, postFxFog, sceneLighting, scenePostFx, sceneWind)
        static const Properties Default;
    };
    Properties properties;
    OBJECT_FIELDS(MxEnvironmentSettings, Component, properties)

    static const Properties& GetActive();
    /// Returns the config of the active settings, or the default one.
    static const MxStylizedShadingConfig& GetStylizedShading();
};

/// Makes a scene temporarily brighter or darker, by different amounts near the camera and far from
/// it.
class MxEnvironmentEffect final : public engine::MxGraphicsComponent<MxEnvironmentEffect> {
public:
    struct Properties {
        float weight = 0;
        float nearExposure = 0, farExposure = 0;  ///< stops
        Vector2 nearFar{1, 4};                    ///< meters
        FIELDS(Properties, weight, nearExposure, farExposure, nearFar)
        static Properties Lerp(const Properties& a, const Properties& b, float t);
    };
    Properties properties;
    OBJECT_FIELDS(MxEnvironmentEffect, Component, properties)

    /// Blends all enabled effects. Later ones cover earlier ones.
    static Properties GetBlendedActive();
};

/// Changes the scene's color grading while it is enabled.
class MxEnvPostProcessComponent final
    : public engine::MxGraphicsComponent<MxEnvPostProcessComponent> {
public:
    engine::Ref<PostProcessProfile> Profile;
    float BlendWeight = 1;
    OBJECT_FIELDS(MxEnvPostProcessComponent, Component, Profile, BlendWeight)

    /// Blends the scene's profile, which may be null, with those of all enabled components. The
    /// result is valid until the next call.
    static const ColorGrading& BlendSceneColorGrading(const PostProcessProfile* scene);
};

}  // namespace render
