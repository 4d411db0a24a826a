#pragma once

#include "engine/graphics/Texture.h"
#include "render/metrics/MxGpuCounters.h"
#include "render/pipeline/MxMainLight.h"
#include "render/pipeline/MxPlatform.h"
#include "render/pipeline/MxWorkload.h"

namespace render {

/// Parts of the pipeline that can be disabled.
enum class MxPipelineFlags : std::int32_t {
    None = 0,
    OpaqueCharacters = 1,
    OpaqueScene = 2,
    OpaqueOffscreen = 4,
    ScreenSpaceOverlay = 8,
    ScreenSpaceUi = 16,
    ShadowAdditional = 32,
    ShadowMain = 64,
    TransparentCharacters = 128,
    TransparentScene = 256,
    TransparentOffscreen = 512,
    Skybox = 1024,
    All = -1,
};
constexpr bool IsFlags(MxPipelineFlags) { return true; }
ENUM_NAMES(MxPipelineFlags, OpaqueCharacters, OpaqueScene, OpaqueOffscreen, ScreenSpaceOverlay,
           ScreenSpaceUi, ShadowAdditional, ShadowMain, TransparentCharacters, TransparentScene,
           TransparentOffscreen, Skybox)

/// Forces the flags in `activeMask` to their values in `valueMask`.
struct MxPipelineFlagOverrides {
    MxPipelineFlags activeMask = MxPipelineFlags::None, valueMask = MxPipelineFlags::None;
    FIELDS(MxPipelineFlagOverrides, activeMask, valueMask)
    MxPipelineFlags Apply(MxPipelineFlags flags) const {
        return (flags & ~activeMask) | (valueMask & activeMask);
    }
};

enum class MxPostFxFlags : std::int32_t {
    None = 0,
    Bloom = 1,
    Vignette = 2,
    ColorGrading = 4,
    DoF = 8,
    LensDistortion = 16,
    Grain = 32,
    CromaticAb = 64,
    All = -1,
};
constexpr bool IsFlags(MxPostFxFlags) { return true; }

enum class MxPlayerConnectionFps { Default = 0, Fps30 = 30, Fps60 = 60 };
enum class MxSceneLodId { Unspecified = 0, Raw = 1, LOD0 = 100, LOD3 = 130 };
ENUM_NAMES(MxSceneLodId, Unspecified, Raw, LOD0, LOD3)

/// When to lower the frame rate on a device that is too slow for a fight.
struct MxFightFrameRateCapConfig {
    MxPlatformFlags enabledPlatforms = MxPlatformFlags::None;
    bool enableShadowMode = false;  ///< on all other platforms, only log the decision
    int frameRateCap = 30;
    int missedPercent = 15;
    int missedSecondsToTrigger = 4;
    FIELDS(MxFightFrameRateCapConfig, enabledPlatforms, enableShadowMode, frameRateCap,
           missedPercent, missedSecondsToTrigger)
};

/// The bone at whose position a character is lit, and the anchor of its light rig.
struct MxRootBoneConfig {
    int boneId = 55;  ///< a humanoid bone; 55: none
    Vector3 characterLightRigAnchorPos;
    FIELDS(MxRootBoneConfig, boneId, characterLightRigAnchorPos)
    bool operator==(const MxRootBoneConfig&) const = default;
};

enum class MxEnvIndexRangeMode { Apply, Probe, Off };
enum class MxEnvIndexRangeFlags : std::int32_t {
    None = 0,
    Complement = 1,
    FreezeFrustum = 2,
    LockSceneViewToGameCamera = 4,
};
constexpr bool IsFlags(MxEnvIndexRangeFlags) { return true; }
struct MxEnvIndexRangeConfig {
    MxEnvIndexRangeMode mode = MxEnvIndexRangeMode::Apply;
    MxEnvIndexRangeFlags flags = MxEnvIndexRangeFlags::None;
    FIELDS(MxEnvIndexRangeConfig, mode, flags)
    bool Has(MxEnvIndexRangeFlags flag) const { return MxBits::Any(flags, flag); }
};

/// Unused: there is no such HUD.
struct MxPerfHudConfig {
    bool cpuFrameTime = false, gpuContact = false, gpuFrameTime = false, gpuLeftSide = false,
         gpuOverview = false, gpuRightSide = false, gpuScene = false, renderThread = false,
         pauseCapture = false;
    int samplesToShow = 2000;
    float yScale = 0.1f, xOffset = 0, yOffset = 0, margin = 1.25f;
    FIELDS(MxPerfHudConfig, cpuFrameTime, gpuContact, gpuFrameTime, gpuLeftSide, gpuOverview,
           gpuRightSide, gpuScene, renderThread, pauseCapture, samplesToShow, yScale, xOffset,
           yOffset, margin)
};

/// The mask of fighters from which their glowing outlines are drawn.
struct MxSsMaskConfig {
    bool enabled = true;
    float blendTexels = 3;
    int detailLevel = 1;  ///< how often its width and height are halved
    int msaaLevel = 2;    ///< 1 << msaaLevel samples
    engine::TextureFormat requestedFormat = engine::TextureFormat::RGBA4;
    FIELDS(MxSsMaskConfig, enabled, blendTexels, detailLevel, msaaLevel, requestedFormat)
};

struct MxPlanarReflectionSettings {
    bool AllowReflections = true;
    bool ShouldBlurOnSample = true;
    int BlurWidthForSample = 2;
    int MipCount = 4;
    bool DebugShouldOverrideRTSize = false;
    Vector2 OverrideRTSize{512, 512};
    int MSAASamples = 2;
    int DepthBufferBits = 16;
    FIELDS(MxPlanarReflectionSettings, AllowReflections, ShouldBlurOnSample, BlurWidthForSample,
           MipCount, DebugShouldOverrideRTSize, OverrideRTSize, MSAASamples, DepthBufferBits)
};

struct MxRuntimeStaticBatchingConfig {
    bool allowRuntimeStaticBatching = true;
    bool verboseLog = false;
    FIELDS(MxRuntimeStaticBatchingConfig, allowRuntimeStaticBatching, verboseLog)
};
struct MxRuntimeSceneBuildConfig {
    MxRuntimeStaticBatchingConfig staticBatching;
    FIELDS(MxRuntimeSceneBuildConfig, staticBatching)
};

/// A sphere in which objects cast shadows, whatever the camera sees.
struct MxShadowCullingOverride {
    Vector3 Center;
    float Radius = 0;
    FIELDS(MxShadowCullingOverride, Center, Radius)
    bool operator==(const MxShadowCullingOverride&) const = default;
};
struct MxShadowControllerCascadeConfig {
    bool enabled = true;
    MxMainLight mainLight;  ///< only its direction matters
    FIELDS(MxShadowControllerCascadeConfig, enabled, mainLight)
};
/// The position and direction from which the main light's shadow maps are set up.
struct MxShadowControllerConfig {
    bool enableRenderingOverrides = false;  ///< use these values instead of the camera's
    Vector3 cameraPos, cameraDir;
    MxShadowControllerCascadeConfig cascade0, cascade1;
    std::optional<MxShadowCullingOverride> cullingOverride;
    FIELDS(MxShadowControllerConfig, enableRenderingOverrides, cameraPos, cameraDir, cascade0,
           cascade1, cullingOverride)
};

/// All settings of the pipeline. They may be replaced between frames, so don't keep copies. Main
/// thread only.
struct MxRenderingConfig {
    static MxRenderingConfig Instance;

    MxFightFrameRateCapConfig fightFramerateCap;
    float particleLod = 1;
    bool enableEnvColorGrading = true;
    bool allowDebugManagerRuntimeUi = false;  ///< unused: the engine has no such UI
    bool allowDynamicResolution = true;
    MxRootBoneConfig frontEndRootBoneConfig;
    MxRootBoneConfig fightRootBoneConfig{0, {0, 1, 0}};
    MxPipelineFlagOverrides pipelineFlagOverrides;
    MxPlayerConnectionFps targetFrameRate = MxPlayerConnectionFps::Default;
    int targetFrameRateOverride = 0;
    MxPostFxFlags postFxFlags = MxPostFxFlags::All;
    MxEnvIndexRangeConfig envIndexRange;
    int bloomMinLod = 600;
    bool bloomCheap = false;
    bool skipPencilOutlines = false;
    MxPerfHudConfig perfHud;
    MxSsMaskConfig ssMask;
    MxPlanarReflectionSettings planarReflectionSettings;
    MxPlatformFlags builtinStaticRenderScalePlatforms = DefaultStaticResScalingPlatforms;
    MxPlatformFlags builtinShaderLodPlatforms = DefaultStaticShaderLodPlatforms;
    MxSceneWorkload desiredSceneWorkload;
    MxScreenWorkload desiredScreenWorkload;
    int overrideTextureMemoryBudget = 0;  ///< in bytes; 0: no override
    MxRuntimeSceneBuildConfig sceneBuildConfig;
    MxGpuCounterConfig gpuCounters;
    bool shaderPrewarmEnabled = true;
    bool psoTraceEnabled = false;
    bool shaderPrewarmLogEnabled = false;
    MxShadowControllerConfig shadowControllerConfig;
    MxSceneLodId sceneLodOverride = MxSceneLodId::Unspecified;
    FIELDS(MxRenderingConfig, fightFramerateCap, particleLod, enableEnvColorGrading,
           allowDebugManagerRuntimeUi, allowDynamicResolution, frontEndRootBoneConfig,
           fightRootBoneConfig, pipelineFlagOverrides, targetFrameRate, targetFrameRateOverride,
           postFxFlags, envIndexRange, bloomMinLod, bloomCheap, skipPencilOutlines, perfHud, ssMask,
           planarReflectionSettings, builtinStaticRenderScalePlatforms, builtinShaderLodPlatforms,
           desiredSceneWorkload, desiredScreenWorkload, overrideTextureMemoryBudget,
           sceneBuildConfig, gpuCounters, shaderPrewarmEnabled, psoTraceEnabled,
           shaderPrewarmLogEnabled, shadowControllerConfig, sceneLodOverride)

    static constexpr MxPlatformFlags DefaultStaticResScalingPlatforms =
        MxPlatformFlags::Android | MxPlatformFlags::IPhonePlayer;
    static constexpr MxPlatformFlags DefaultStaticShaderLodPlatforms =
        DefaultStaticResScalingPlatforms;
};

}  // namespace render
