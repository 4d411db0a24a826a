#pragma once

#include "render/pipeline/MxCharacterLightRig.h"
#include "render/pipeline/MxStylizedShading.h"
#include "render/pipeline/PostProcessProfile.h"

namespace render {

using engine::Vector3;

/// The shadows of fighters on the floor, on devices on which the sun casts no real ones.
struct MxBlobShadows {
    float groundSmoothness = 0.5f;   ///< how much the head's is thinner than the feet's
    float litStrength = 0.45f;       ///< how dense their dots are; 0: there are none
    float shadowedStrength = 0.65f;  ///< nothing reads it: on those devices no floor lies in shade
    float zBias = 0.003f;            ///< how far above the floor they lie, in metres
    FIELDS(MxBlobShadows, groundSmoothness, litStrength, shadowedStrength, zBias)
};

/// How fighters take up the scene's light: how strong its sun and its rigs' lamps are on them, and
/// the colours of the light from above and below. What they look like in all that light is tinted
/// by `simuLightTint`, as much as its alpha says.
struct MxCharacterSceneLighting {
    float mainLightScale = 1, additionalLightScale = 1;
    Color giTop = Color::White, giBottom = Color::White, simuLightTint{0, 0, 0, 0};
    FIELDS(MxCharacterSceneLighting, mainLightScale, additionalLightScale, giTop, giBottom,
           simuLightTint)
};

/// What hangs or waves in an arena moves in it, and fighters' hair and cloth in theirs.
struct MxWindConfig {
    float amplitude = 0.1f, frequency = 3, speed = 3;
    FIELDS(MxWindConfig, amplitude, frequency, speed)
};

struct MxEnvironmentReflections {
    bool enablePlanarReflections = false;
    bool shouldUseMipMaps = true;  ///< nothing reads it: blurred mirrors need them
    float reflectionHeight = 0;
    int resolutionWidth = 512;
    bool ShouldOverwriteResHeight = false;
    int resolutionHeight = 512;
    int blurrinessScale = 1;
    float reflectionsHorizon = 0;  ///< so much of the picture's height is left out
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

    /// The fog is as thick as the distance from it says, up to 1.
    Vector4 HeightPlane() const;
};

/// Nothing reads it: it is for baked light, and there is none.
struct MxSceneLighting {
    bool enabled = false;
    Vector2 lightmapRamp{1, 1}, shadowRamp{1, 1};
    FIELDS(MxSceneLighting, enabled, lightmapRamp, shadowRamp)
};

/// The look of an arena or a menu's scene. The one that was enabled last holds.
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
        engine::Ref<PostProcessProfile> scenePostFx;  ///< its colour grading
        MxWindConfig sceneWind;
        FIELDS(Properties, rimSetup, lightsSetup, leftTeamLightRig, rightTeamLightRig, blobShadows,
               characterSceneLighting, characterWind, stylizedShading, environmentReflections,
               skybox, postFxFog, sceneLighting, scenePostFx, sceneWind)
        static const Properties Default;
    };
    Properties properties;
    OBJECT_FIELDS(MxEnvironmentSettings, Component, properties)

    static const Properties& GetActive();
    /// The active one's, or the usual one.
    static const MxStylizedShadingConfig& GetStylizedShading();
};

/// Makes a scene brighter or darker for a moment, near the camera and far from it.
class MxEnvironmentEffect final : public engine::MxGraphicsComponent<MxEnvironmentEffect> {
public:
    struct Properties {
        float weight = 0;
        float nearExposure = 0, farExposure = 0;  ///< stops
        Vector2 nearFar{1, 4};                    ///< metres
        FIELDS(Properties, weight, nearExposure, farExposure, nearFar)
        static Properties Lerp(const Properties& a, const Properties& b, float t);
    };
    Properties properties;
    OBJECT_FIELDS(MxEnvironmentEffect, Component, properties)

    /// All together; those enabled later cover the earlier ones.
    static Properties GetBlendedActive();
};

/// Changes the scene's colour grading while it is enabled.
class MxEnvPostProcessComponent final
    : public engine::MxGraphicsComponent<MxEnvPostProcessComponent> {
public:
    engine::Ref<PostProcessProfile> Profile;
    float BlendWeight = 1;
    OBJECT_FIELDS(MxEnvPostProcessComponent, Component, Profile, BlendWeight)

    /// The scene's own, which may be missing, and that of all components. Holds until the next
    /// call.
    static const ColorGrading& BlendSceneColorGrading(const PostProcessProfile* scene);
};

}  // namespace render
