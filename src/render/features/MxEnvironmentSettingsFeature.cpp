/*
 * Records the scene's environment settings as global shader values and keywords before a camera
 * draws. AddRenderPasses queues the one pass the feature owns, and its Execute sorts cameras by
 * type. Scene cameras go through ExecuteScene, RecordCookie and RecordStylizedShading, which read
 * the settings anew each time, while offscreen and preview cameras get fixed values from
 * ExecuteNonScene. Color grading is recorded last for both kinds. The camera type comes from the
 * owner's renderer data, so it must already match the camera when Execute runs.
 */
#include "render/features/MxEnvironmentSettingsFeature.h"

#include <cmath>

#include "engine/core/World.h"
#include "engine/device/Device.h"
#include "engine/math/ColorSpace.h"
#include "render/pipeline/MxEnvironmentSettings.h"
#include "render/pipeline/MxShaderIds.h"

namespace render {
namespace {

Vector4 ToVector(Color c) { return {c.r, c.g, c.b, c.a}; }

}  // namespace

// The owner is kept by reference, which holds because the pass is a member of the feature and dies
// with it.
MxEnvironmentSettingsFeature::Pass::Pass(MxEnvironmentSettingsFeature& owner)
    : ScenePass("Environment Settings", engine::PassEvent::BeforeRendering), _owner(owner) {}

void MxEnvironmentSettingsFeature::AddRenderPasses(engine::CameraView&,
                                                   std::vector<engine::ScenePass*>& passes) {
    // Added without looking at the camera, because Execute also has work to do for cameras that
    // don't show the scene. The list gets a pointer to a member, so the feature must outlive its
    // use.
    passes.push_back(&_pass);
}

void MxEnvironmentSettingsFeature::Pass::Execute(engine::CameraView& view) {
    using enum MxCameraType;
    const MxCameraType type = _owner.scriptableRendererData->MxCameraType;
    // Types are excluded by name, so a new camera type counts as a scene camera until it is added
    // here.
    const bool isScene =
        type != GameOffscreenBase && type != GameOffscreenOverlay && type != Preview;
    if (isScene) {
        ExecuteScene(view.Commands);
        RecordCookie(view);
    } else {
        ExecuteNonScene(view.Commands);
    }
    RecordColorGrading(view, isScene);
}

void MxEnvironmentSettingsFeature::Pass::ExecuteScene(engine::CommandList& commands) {
    using namespace MxShaderIds;
    const MxScriptableRendererData& data = *_owner.scriptableRendererData;
    const MxEnvironmentSettings::Properties& settings = MxEnvironmentSettings::GetActive();
    commands.Add(engine::CommandList::SetKeyword{MxGlobalKeywords::ENVIRONMENT, true});
    // Set to true or false for each scene camera, so that a baked reflection doesn't leave the
    // keyword on for the next one.
    commands.Add(
        engine::CommandList::SetKeyword{MxGlobalKeywords::MX_CAMERA_BAKED_REFLECTION,
                                        data.MxCameraType == MxCameraType::BakedReflection});
    const Vector3 at = data.CameraLookAt;
    commands.AddGlobal(MxCameraLookAt, Vector4{at.x, at.y, at.z, 0});

    // The remainder keeps the angle between -360 and 360, so that it doesn't lose precision by
    // growing: 359.5 plus a step of 1 gives 0.5. A negative speed gives negative angles, since
    // fmod keeps the sign.
    _skyboxRotation =
        std::fmod(_skyboxRotation + settings.skybox.rotationSpeed * engine::Time().delta, 360.f);
    commands.AddGlobal(Rotation, _skyboxRotation);

    const MxCharacterSceneLighting& characters = settings.characterSceneLighting;
    commands.AddGlobal(CharacterSceneMainLightScale, characters.mainLightScale);
    commands.AddGlobal(CharacterSceneAdditionalLightScale, characters.additionalLightScale);
    commands.AddGlobal(CharacterSceneGiTop, ToVector(ToLinear(characters.giTop)));
    commands.AddGlobal(CharacterSceneGiBottom, ToVector(ToLinear(characters.giBottom)));
    commands.AddGlobal(CharacterSceneSimuLightTint, ToVector(ToLinear(characters.simuLightTint)));

    // Disabled scene lighting is replaced by a default-constructed one and not skipped, so the
    // ramps are set in either case.
    const MxSceneLighting lighting =
        settings.sceneLighting.enabled ? settings.sceneLighting : MxSceneLighting();
    commands.AddGlobal(GiLightmapRamp,
                       Vector4{lighting.lightmapRamp.x, lighting.lightmapRamp.y, 0, 0});
    commands.AddGlobal(GiShadowRamp, Vector4{lighting.shadowRamp.x, lighting.shadowRamp.y, 0, 0});

    const MxBlobShadows& blobs = settings.blobShadows;
    commands.AddGlobal(BlobShadowStrength,
                       Vector4{blobs.litStrength, blobs.shadowedStrength, 0, 0});
    commands.AddGlobal(BlobShadowZBias, blobs.zBias);
    commands.AddGlobal(BlobShadowSceneHeightAtten, 1);
    commands.AddGlobal(BlobShadowGroundSmoothness, blobs.groundSmoothness);

    const MxPostFxFog& fog = settings.postFxFog;
    commands.AddGlobal(MxPostFxFogColor, ToVector(ToLinear(fog.color)));
    commands.AddGlobal(MxPostFxFogDensity, fog.enabled ? fog.density : 0);
    // Exposure is an exponent of two: 0 gives a factor of 1, 1 gives 2, and -1 gives 0.5.
    commands.AddGlobal(MxPostFxFogExposure, std::exp2(fog.exposure));
    commands.AddGlobal(MxPostFxFogStartDist, fog.startDist);
    commands.AddGlobal(MxPostFxHeightFogPlane, fog.HeightPlane());

    RecordStylizedShading(commands);

    const MxEnvironmentEffect::Properties effect = MxEnvironmentEffect::GetBlendedActive();
    // The weight scales the exponent, not the factor, so a weight of 0 gives exp2(0) = 1 whatever
    // the exposure. A weight of 0.5 and an exposure of 2 give a factor of 2.
    commands.AddGlobal(
        MxEnvEffectsExposure,
        Vector4{effect.nearFar.x, effect.nearFar.y, std::exp2(effect.weight * effect.nearExposure),
                std::exp2(effect.weight * effect.farExposure)});
}

// Sets the keyword in either case, but the matrix, texture and format only if the main light has a
// cookie. Shaders may rely on those three only while the keyword is on.
void MxEnvironmentSettingsFeature::Pass::RecordCookie(engine::CameraView& view) {
    using namespace MxShaderIds;
    // A negative index means that the view has no main light. It must not reach the cast, which
    // would turn it into a huge index.
    const engine::Light* const sun =
        view.MainLight < 0 ? nullptr : view.Lights[static_cast<size_t>(view.MainLight)].Source;
    engine::Texture* const cookie = sun ? sun->Cookie.Get() : nullptr;
    view.Commands.Add(
        engine::CommandList::SetKeyword{MxGlobalKeywords::LIGHT_COOKIES, cookie != nullptr});
    if (!cookie) return;
    // Transforms from world space to the cookie's clip space. Its depth isn't used.
    const Vector2 size = sun->CookieSize, offset = sun->CookieOffset;
    // Maps x in the light's space to (x - offset) / size, so the cookie covers -0.5 to 0.5, which
    // the projection then stretches to -1 to 1. With a size of 10 and an offset of 2, x = 7 gives
    // 0.5 and then 1. Neither size may be zero.
    engine::Matrix4x4 fit = engine::Matrix4x4::Scale({1 / size.x, 1 / size.y, 1});
    fit(0, 3) = -offset.x / size.x;
    fit(1, 3) = -offset.y / size.y;
    view.Commands.AddGlobal(MainLightWorldToLight,
                            engine::Matrix4x4::Ortho(-0.5f, 0.5f, -0.5f, 0.5f, -0.5f, 0.5f) * fit *
                                sun->SceneNode().WorldToLocal());
    view.Commands.AddGlobal(MainLightCookieTexture, cookie);
    const engine::TextureFormat format = cookie->Settings().Format;
    const bool isRed =
        format == engine::TextureFormat::R16F || format == engine::TextureFormat::R32F;
    // 1 marks R8, 2 the floating-point formats that hold only red, and 0 everything else.
    view.Commands.AddGlobal(MainLightCookieTextureFormat, format == engine::TextureFormat::R8 ? 1.f
                                                          : isRed                             ? 2.f
                                                                  : 0.f);
}

void MxEnvironmentSettingsFeature::Pass::RecordStylizedShading(engine::CommandList& commands) {
    using namespace MxShaderIds;
    // The names bind to the members by position, so their order and number must follow the
    // struct's declaration.
    const auto& [pattern, outline, highlight, shadow, glow, intro, outro] =
        MxEnvironmentSettings::GetStylizedShading();
    const engine::Device& device = engine::Device::Current();
    // A device that reports no density is taken to have 200 dots per inch, which also keeps the
    // division below defined.
    const float dpi = device.Dpi > 0 ? device.Dpi : 200;
    const float inches = std::hypot(static_cast<float>(device.ScreenWidth),
                                    static_cast<float>(device.ScreenHeight)) /
                         dpi;
    // Blends a fixed diagonal of 7 inches with the real one. 1920 by 1080 pixels at 200 dots per
    // inch are about 11 inches, so a screenScaling of 0.5 gives about 9, and 0 gives 7 on every
    // device.
    const float screen = engine::Lerp(7.f, inches, engine::Clamp01(pattern.screenScaling));
    // Packs a 2 by 2 matrix that rotates, by radians, and scales evenly. With no rotation, a scale
    // of 2 and a screen of 7 it is {14, 0, 0, 14}.
    const auto affine = [screen](float rotation, float scale) {
        const float c = std::cos(rotation) * scale * screen,
                    s = std::sin(rotation) * scale * screen;
        return Vector4{c, s, -s, c};
    };
    commands.AddGlobal(GlobalHalftoneAffine,
                       affine(pattern.halftoneRotation, pattern.halftoneScale));
    commands.AddGlobal(GlobalHatchAffine, affine(pattern.hatchRotation, pattern.hatchScale));
    commands.AddGlobal(GlobalHalftoneTexture, pattern.halftoneTexture.Get());
    commands.AddGlobal(GlobalHatchTexture, pattern.hatchTexture.Get());
    const std::pair<engine::PropertyId, float> numbers[] = {
        {GlobalSkinPatternScale, pattern.skinScale},
        {GlobalOutlineWidth, outline.width},
        {GlobalOutlineZBiasWS, outline.zBiasWS},
        {GlobalOutlineZBiasMaxWS, outline.zBiasMaxWS},
        {HighlightPatternIntensityAdditionalLight, highlight.intensityAdditionalLight},
        {HighlightPatternIntensityMainLight, highlight.intensityMainLight},
        {GlobalSkinHalftoneIntensity, highlight.intensitySkin},
        {GlobalShadowPatternIntensityGloss, shadow.intensityGloss},
        {GlobalShadowPatternIntensityLeather, shadow.intensityLeather},
        {GlobalShadowPatternIntensitySkin, shadow.intensitySkin},
        {ShadowShadingIntensityAdditionalLight, shadow.intensityAdditionalLight},
        {ShadowShadingIntensityGi, shadow.intensityGi},
        {ShadowShadingIntensityMainLight, shadow.intensityMainLight}};
    for (const auto& [id, value] : numbers) commands.AddGlobal(id, value);
    commands.AddGlobal(ShadowAttenRamp, Vector4{shadow.attenRamp.x, shadow.attenRamp.y, 0, 0});
    commands.AddGlobal(SpecialGlowIntensity,
                       Vector4{glow.specialGlowIntensity, glow.frenselSpecialGlowIntensity, 0, 0});
    commands.AddGlobal(SpecialOpacity,
                       Vector4{glow.opacityGloss, glow.opacityLeather, glow.opacitySkin, 0});
}

void MxEnvironmentSettingsFeature::Pass::ExecuteNonScene(engine::CommandList& commands) {
    using namespace MxShaderIds;
    // The fog is turned off by its density of zero, so its color, exposure and start distance
    // aren't listed.
    static const std::pair<engine::PropertyId, Vector4> Vectors[] = {
        {MxPostFxHeightFogPlane, {0, 0, 1, 100}},
        {MxEnvEffectsExposure, {0, 1, 0, 0}},
        {MxCameraLookAt, {}},
        {BlobShadowStrength, {0.45f, 0.45f, 0, 0}},
        {CharacterSceneGiTop, {1, 1, 1, 1}},
        {CharacterSceneGiBottom, {1, 1, 1, 1}},
        {CharacterSceneSimuLightTint, {}},
        {GiLightmapRamp, {1, 1, 0, 0}},
        {GiShadowRamp, {1, 1, 0, 0}}};
    // The wind values, CharacterSide and SuppressPencilOutline are set here but not by
    // ExecuteScene.
    static const std::pair<engine::PropertyId, float> Numbers[] = {
        {MxPostFxFogDensity, 0},
        {BlobShadowZBias, 0},
        {BlobShadowSceneHeightAtten, 0},
        {BlobShadowGroundSmoothness, 0},
        {CharacterSceneMainLightScale, 1},
        {CharacterSceneAdditionalLightScale, 1},
        {WindAmplitude, 0},
        {WindFrequency, 0},
        {WindSpeed, 0},
        {CharacterSide, 1},
        {SuppressPencilOutline, 0}};
    for (const auto& [id, value] : Vectors) commands.AddGlobal(id, value);
    for (const auto& [id, value] : Numbers) commands.AddGlobal(id, value);
}

void MxEnvironmentSettingsFeature::Pass::RecordColorGrading(engine::CameraView& view,
                                                            bool isScene) {
    const auto& resources = _owner.scriptableRendererData->Resources;
    const bool isOn = isScene && MxRenderingConfig::Instance.enableEnvColorGrading && resources;
    const ColorGrading& settings = MxEnvPostProcessComponent::BlendSceneColorGrading(
        MxEnvironmentSettings::GetActive().scenePostFx.Get());
    // Called for both kinds of camera; a null shader is how the renderer is told that grading is
    // off.
    _envColorGradingRenderer.Record(view, isOn ? resources->ColorGradingShader.Get() : nullptr,
                                    settings);
}

}  // namespace render
