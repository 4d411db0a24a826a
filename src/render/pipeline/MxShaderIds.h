/*
 * Declares the ids by which the program addresses shader properties, keywords and tags, and
 * functions that find layers. The long lists are macros that apply a given macro `X` to each name:
 * here that produces declarations, and in the source file it produces definitions, so the two
 * can't drift apart. Which list a name is in decides whether its string gets a leading underscore.
 * Only that first underscore is added: `MainTex_ST` stands for "_MainTex_ST". Global keywords and
 * tags have no such list and are kept in step by hand.
 */
#pragma once

#include "engine/graphics/Properties.h"

// Names of properties, keywords and tags that shaders and materials share with the program. In
// shaders, most of them begin with an underscore, which is omitted here.

// clang-format off
#define MX_SHADER_IDS(X) \
    X(AdditionalLightsCookieAtlasTexture) X(AdditionalLightsCookieAtlasTextureFormat) \
    X(AdditionalLightsCookieAtlasUVRectBuffer) X(AdditionalLightsCookieAtlasUVRects) \
    X(AdditionalLightsCookieEnableBits) X(AdditionalLightsLightTypeBuffer) \
    X(AdditionalLightsLightTypes) X(AdditionalLightsWorldToLightBuffer) \
    X(AdditionalLightsWorldToLights) X(AlphaClip) X(BaseColorAddSubDiff) X(BaseMap) X(Blend) \
    X(BlendOp) X(BlitTexture) X(BlobShadowGroundSmoothness) X(BlobShadowSceneHeightAtten) \
    X(BlobShadowStrength) X(BlobShadowZBias) X(BlurWidth) X(BumpMap) X(BumpScale) \
    X(CameraFadeParams) X(CameraFarFadeDistance) X(CameraNearFadeDistance) X(ChannelMixerBlue) \
    X(ChannelMixerGreen) X(ChannelMixerRed) X(CharacterEffectBaseColor) X(CharacterEffectColorA) \
    X(CharacterEffectColorAttach0) X(CharacterEffectColorAttach1) X(CharacterEffectColorAttach2) \
    X(CharacterEffectColorAttach3) X(CharacterEffectColorB) X(CharacterEffectFrenselColor) \
    X(CharacterEffectFrenselRamp) X(CharacterEffectFrenselSpecialGlowAmount) \
    X(CharacterEffectMainTex) X(CharacterEffectMainTexAttach) X(CharacterEffectOffsetA) \
    X(CharacterEffectOffsetB) X(CharacterEffectSpecialGlowAmount) \
    X(CharacterEffectSpecialGlowOverrideTint) X(CharacterEffectTint) X(CharacterEffectTintMask) \
    X(CharacterEffectTintMaskAttach) X(CharacterEffectTintRamp) X(CharacterEffectWeight) \
    X(CharacterSceneAdditionalLightScale) X(CharacterSceneGiBottom) X(CharacterSceneGiTop) \
    X(CharacterSceneMainLightScale) X(CharacterSceneSimuLightTint) X(CharacterSide) X(Color) \
    X(ColorBalance) X(ColorFilter) X(CosTime) X(Cull) X(Curves) X(CustomToneCurve) X(Cutoff) \
    X(MxCameraLookAt) X(MxColorGradingExposure) X(MxEnvColorGradingExposure) \
    X(MxEnvColorGradingLut2D) X(MxEnvColorGradingLut2D_Params) X(MxEnvColorGradingLut3D) \
    X(MxEnvColorGradingLut3D_Params) X(MxEnvDepthExposure) X(MxEnvEffectsExposure) \
    X(MxPlanarReflectProperties) X(MxPostFxFogColor) X(MxPostFxFogDensity) X(MxPostFxFogExposure) \
    X(MxPostFxFogStartDist) X(MxPostFxHeightFogPlane) X(Dissolve) X(DissolveBgColor) \
    X(DissolvePattern) X(DissolvePatternScale) X(DissolvePlanarSharpness) X(DissolveRamp) \
    X(DistortionStrengthScaled) X(DstBlend) X(Emission) X(EmissionColor) X(EmissionMap) \
    X(FaceColor) X(FighterLayerChannelMask) X(Gain) X(GiLightmapRamp) X(GiShadowRamp) \
    X(GlobalFurnace) X(GlobalHalftoneAffine) X(GlobalHalftoneTexture) X(GlobalHatchAffine) \
    X(GlobalHatchTexture) X(GlobalMipBias) X(GlobalOutlineWidth) X(GlobalOutlineZBiasMaxWS) \
    X(GlobalOutlineZBiasWS) X(GlobalShadowPatternIntensityGloss) \
    X(GlobalShadowPatternIntensityLeather) X(GlobalShadowPatternIntensitySkin) \
    X(GlobalSkinHalftoneIntensity) X(GlobalSkinPatternScale) X(Glossiness) X(Hide) \
    X(HighlightPatternIntensityAdditionalLight) X(HighlightPatternIntensityMainLight) X(HSBC) \
    X(HueSatCon) X(HueShiftCosSin) X(InvGamma) X(Lift) X(LightingEnabled) X(LightRigLights) \
    X(Lut2D_Params) X(MainLightColor) X(MainLightCookieTexture) X(MainLightCookieTextureFormat) \
    X(MainLightLayerMask) X(MainLightOcclusionProbesChannel) X(MainLightPosition) \
    X(MainLightWorldToLight) X(MainTex) X(MainTex_ST) X(MidSegmentA) X(MidSegmentB) X(Mode) \
    X(OutlineGlowBlendTexels) X(OutlineGlowDownsamplePadding) X(Output) X(PlanarReflectTex) \
    X(PrepassZtest) X(ProjectionParams) X(Rotation) X(SampleCount) X(SampleIndex) \
    X(SampleVisibleCount) X(ScaledScreenParams) X(SceneRimColor) X(SceneRimDirectionAtten) \
    X(SceneRimFrenselAtten) X(SceneRimPos) X(SceneRimRamp) X(ScreenCoordScaleBias) X(ScreenParams) \
    X(ScreenSize) X(ScreenSizeOverride) X(ShadowAttenRamp) \
    X(ShadowShadingIntensityAdditionalLight) X(ShadowShadingIntensityGi) \
    X(ShadowShadingIntensityMainLight) X(ShoSegmentA) X(ShoSegmentB) X(SinTime) X(Size) \
    X(SoftParticleFadeParams) X(SoftParticlesFarFadeDistance) X(SoftParticlesNearFadeDistance) \
    X(SpecialGlowIntensity) X(SpecialOpacity) X(SrcBlend) X(SsMask) X(SsMaskColor) \
    X(SsMaskOffsetWs) X(SsMaskRadiusSs) X(SsMaskRadiusWs) X(SuppressPencilOutline) X(Surface) \
    X(TextureRequestManagerTempRT) X(TextureRequestOutAlpha) X(Time) X(TimeParameters) \
    X(ToeSegmentA) X(ToeSegmentB) X(UserLut2D_Params) X(WindAmplitude) X(WindFrequency) \
    X(WindSpeed) X(WorldSpaceCameraPos) X(YFlip) X(ZBufferParams) X(ZTest) X(ZWrite)
// These don't begin with an underscore.
#define MX_PLAIN_SHADER_IDS(X) \
    X(norvu_DeltaTime) X(norvu_LightData) X(norvu_OrthoParams) X(norvu_SHAb) X(norvu_SHAg) \
    X(norvu_SHAr) X(norvu_SHBb) X(norvu_SHBg) X(norvu_SHBr) X(norvu_SHC)

// To add a keyword, add one `X(...)` with the exact spelling and case the shaders use, without the
// first underscore: `ALPHATEST_ON` becomes "_ALPHATEST_ON". Renaming an entry therefore also
// changes the string that is looked up. Each line but the last needs its backslash. A line comment
// inside the list would swallow all entries after it, since the lines are joined before comments
// are removed. A name given twice fails to compile where the list is expanded into definitions.
#define MX_LOCAL_KEYWORDS(X) \
    X(ADDITIONALLIGHTS_OFF) X(ALPHABLEND_ON) X(ALPHABLENDADD_ON) X(ALPHAMODULATE_ON) \
    X(ALPHAPREMULTIPLY_ON) X(ALPHATEST_ON) X(COLORADDSUBDIFF_ON) X(COLORCOLOR_ON) \
    X(COLOROVERLAY_ON) X(DETAIL_MULX2) X(DETAIL_SCALED) X(DETAILMASKUV_UV0) \
    X(DETAILMASKUV_UVLIGHTMAP) X(MX_ALPHATRANSLUCENT_ON) X(MX_MATERIAL_DISABLE_LIGHTING) \
    X(MX_MATERIAL_DISABLE_SHADOWS) X(MX_MATERIAL_DISABLE_UIMASK) X(MX_OBJECT_NORMALMAP) \
    X(MX_REFLECTIONGRADINGCONSTRAINT_GLOSS) X(MX_REFLECTIONGRADINGCONSTRAINT_LEATHER) \
    X(MX_REFLECTIONGRADINGCONSTRAINT_SKIN) X(MX_REFLECTIONGRADINGMODE_FULL) \
    X(MX_REFLECTIONGRADINGMODE_LIGHTS) X(MX_SCENE_CHARACTER) X(MX_SUBSTRATEMAP) \
    X(MX_TRANSPARENT_VERTEX_COLOR_A) X(MX_WINDMODE_UV0) X(MX_WINDMODE_UV1) X(MX_WINDMODE_UV2) \
    X(MX_WINDMODE_UV3) X(MX_WINDMODE_VERTEX_COLOR) X(MXDETAILMODE_HEIGHT_MASK) \
    X(MXDETAILMODE_HEIGHT_VERTEX_COLOR_R) X(MXDETAILMODE_METALLICGLOSSMAP_OFF) \
    X(MXDETAILMODE_MUL_X2) X(MXDETAILMODE_NORMALMAP_OFF) X(MXDETAILMODE_OCCLUSIONMAP_OFF) \
    X(DISTORTION_ON) X(EMISSION) X(EROSION_ON) X(FADING_ON) X(FLIPBOOKBLENDING_ON) \
    X(GLOSSINESS_FROM_BASE_ALPHA) X(GLOSSYREFLECTIONS_OFF) X(HSBC_ON) X(MAT_ENVCOLORIZE_OFF) \
    X(METALLICGLOSSMAP) X(METALLICSPECGLOSSMAP) X(NORMALMAP) X(OCCLUSIONMAP) X(PARALLAXMAP) \
    X(RECEIVE_SHADOWS_OFF) X(REQUIRE_UV2) X(RIM_ON) X(SMOOTHNESS_TEXTURE_ALBEDO_CHANNEL_A) \
    X(SOFTPARTICLES_ON) X(SPECGLOSSMAP) X(SPECULAR_COLOR) X(SPECULAR_SETUP) \
    X(SPECULARHIGHLIGHTS_OFF) X(STRIPE_HIGHLIGHT_ON) X(SUBSTRATE_PARALLAX) \
    X(SURFACE_TYPE_TRANSPARENT) X(TRANSLUCENTENVPROBE_OFF) X(USE_BACKFACE_UV_SCALE_OFFSET) \
    X(UV_DISTORTION_ON) X(UV_SCROLL_PULSE_ON) X(WORLD_POSITION_OFFSET_ON)
// These strings are used as they stand. The prefix doesn't tell which list a name belongs to:
// `MX_SIMU_LIGHT` stays "MX_SIMU_LIGHT", but `MX_WINDMODE_UV0` in the list above becomes
// "_MX_WINDMODE_UV0". Moving a name between the lists compiles without any change to its users,
// yet makes it refer to another string.
#define MX_PLAIN_LOCAL_KEYWORDS(X) \
    X(MX_CAPILLARY_WAVES) X(MX_CHARACTER_DISSOLVE) X(MX_SIMU_LIGHT) \
    X(MX_USE_NORMAL_FOR_REFLECTIONS) X(MX_WATER_PBR_CONSTANTS) X(MX_WITH_PLANAR_REFLECTIONS) \
    X(EDITOR_VISUALIZATION)

// clang-format on
namespace render {

// One macro serves both kinds of list, because the underscore matters only for the string in the
// definition. `extern` keeps this a mere declaration, so all files that include the header share
// one constant. The macro is removed after its last use, while the lists stay defined because the
// source file expands them again.
#define MX_DECLARE(name) extern const engine::PropertyId name;

/// Shader properties.
namespace MxShaderIds {
// No semicolon follows, since the macro supplies one for each name. The namespace keeps words as
// common as `Color`, `Size` and `Time` apart from other names, so it is best to write them
// qualified.
MX_SHADER_IDS(MX_DECLARE)
MX_PLAIN_SHADER_IDS(MX_DECLARE)
}  // namespace MxShaderIds

/// Keywords of materials.
namespace MxLocalKeywords {
// Case matters: `EMISSION` here stands for "_EMISSION", while `MxShaderIds::Emission` is the
// property "_Emission".
MX_LOCAL_KEYWORDS(MX_DECLARE)
MX_PLAIN_LOCAL_KEYWORDS(MX_DECLARE)
}  // namespace MxLocalKeywords

#undef MX_DECLARE

/// Keywords that apply to everything that is drawn.
namespace MxGlobalKeywords {
// Each name needs a definition in the source file, and that is where its underscore is decided:
// `ENVIRONMENT` and `LIGHT_COOKIES` get one, the others don't. A name that is only declared
// compiles, but fails to link once it is used.
extern const engine::PropertyId ENVIRONMENT, LIGHT_COOKIES, MX_CAMERA_BAKED_REFLECTION,
    MX_CHARACTER_RIGHT_SIDE, MX_ENV_COLOR_GRADING, MX_SS_MASK, EVALUATE_SH_MIXED,
    EVALUATE_SH_VERTEX, SCREEN_COORD_OVERRIDE;
}

/// Tags of shader passes, and values of "LightMode".
namespace MxShaderTagIds {
// None of these gets an underscore. They have the same type as properties and keywords, so the
// compiler won't notice if one is passed in place of another.
extern const engine::PropertyId MxReflections, LightMode, PerCharacterProperties, SRPDefaultUnlit,
    TextureRequest;
}

/// Indices of node layers.
namespace MxSceneNodeLayers {
// Each call looks the layer up by name again, so code that runs often may want to keep the result.
// The result is an index, not a mask: layer 3 corresponds to the mask 1 << 3, which is 8. Check
// for −1 before shifting, because a shift by a negative number is undefined.
int Default();
int BakedReflection();
int RealtimeReflection();
/// Returns −1 for an unknown name.
int MemberToLayer(std::string_view name);
}  // namespace MxSceneNodeLayers

/// Tags of nodes.
namespace MxSceneNodeTags {
// A plain string, unlike the ids above. Compare its text, because `==` between two `const char*`
// compares addresses.
inline constexpr const char* EditorOnly = "EditorOnly";
}

}  // namespace render
