/*
 * Turns the config, the screen workload and the game's current state into settings for the frame.
 * An update first applies the workload to the quality settings, because the later shadow decision
 * reads the shader level set there. It then lets the frame rate cap judge the fight, and finally
 * publishes the flags, camera switch, culling override and target rate. The cap keeps its counts
 * across frames, and a change to a sub-state other than the fight clears them.
 */
#include "render/pipeline/MxRendererWorldManager.h"

#include <algorithm>
#include <bit>

#include "engine/core/World.h"
#include "engine/device/Log.h"
#include "engine/graphics/QualitySettings.h"
#include "render/pipeline/MxMath.h"

namespace render {

using SubState = MxRendererWorldSubStateId;

MxRootBoneConfig MxRendererWorldContext::GetActiveRootBoneConfig() {
    // Sub-states 0 to 8 all mask to 0, the fight, and 256 stays the front end.
    switch (StateId()) {
        case MxRendererWorldStateId::FrontEnd:
            return MxRenderingConfig::Instance.frontEndRootBoneConfig;
        case MxRendererWorldStateId::Fight:
            return MxRenderingConfig::Instance.fightRootBoneConfig;
        default:
            return {};
    }
}

void MxRendererWorldManager::Update() {
    ApplyScreenWorkload();
    const MxRenderingConfig& config = MxRenderingConfig::Instance;
    engine::QualitySettings& quality = engine::QualitySettings::Current();
    const SubState subState = MxRendererWorldContext::SubStateId;
    _fightFrameRateCap.Tick(subState);
    const bool isIdle = subState == SubState::FrontEnd || subState == SubState::FightResultsScreen;
    int frameRate =
        isIdle ? IdleTargetFrameRate
               : _fightFrameRateCap.RecommendedFramerate().value_or(GameplayTargetFrameRate);
    // An override of 1 or more beats the configured rate, which beats the idle rate and the
    // fight's cap.
    if (config.targetFrameRateOverride >= 1) {
        frameRate = config.targetFrameRateOverride;
    } else if (config.targetFrameRate != MxPlayerConnectionFps::Default) {
        frameRate = static_cast<int>(config.targetFrameRate);
    }

    MxPipelineFlags flags = MxRendererWorldContext::pipelineFlags;
    if (quality.MaximumShaderLod < 600) {
        flags = flags & ~(MxPipelineFlags::ShadowAdditional | MxPipelineFlags::ShadowMain);
    }
    // Overrides come last, so they can bring back shadows that the shader level removed.
    pipelineFlags = config.pipelineFlagOverrides.Apply(flags);
    camerasEnabled =
        MxRendererWorldContext::CamerasEnabled && subState != SubState::FightResultsScreen;
    shadowCullingOverride = MxRendererWorldContext::shadowCullingOverride;
    quality.VerticalSync = false;
    engine::World::Current().TargetFrameRate = frameRate;
}

void MxRendererWorldManager::ApplyScreenWorkload() {
    const MxScreenWorkload& workload = MxScreenWorkload::GetCurrent();
    if (!workload.enabled) return;
    engine::QualitySettings& quality = engine::QualitySettings::Current();
    // The product is truncated to an integer: 0.5 becomes 500, below the 600 that shadows and HDR
    // need.
    if (MxMath::Change(quality.MaximumShaderLod, static_cast<int>(workload.shaderLod * 1000))) {
        engine::Log::Information("MxRenderingBudgets globalMaximumShaderLod:" +
                                 std::to_string(quality.MaximumShaderLod));
    }
    quality.Hdr = quality.MaximumShaderLod >= 600;  // without glow, nothing is brighter than white
    const auto samples = static_cast<unsigned>(std::clamp(workload.msaa, 1, 8));
    // The lower clamp keeps `bit_floor` from giving 0; 6 samples become 4.
    if (MxMath::Change(quality.Samples, static_cast<int>(std::bit_floor(samples)))) {
        engine::Log::Information("MxRenderingBudgets valkAsset MSAA sample count:" +
                                 std::to_string(quality.Samples));
    }
    if (MxMath::Change(quality.RenderScale, workload.staticRenderScale)) {
        engine::Log::Information("MxRenderingBudgets valkAsset.renderScale:" +
                                 base::TextOf(quality.RenderScale));
    }
}

void MxFightFrameRateCap::Tick(SubState subState) {
    if (MxMath::Change(_subState, subState) && subState != SubState::Fight) _state = {};
    if (_subState != SubState::Fight || _state.Decided) return;
    const MxFightFrameRateCapConfig& config = MxRenderingConfig::Instance.fightFramerateCap;
    const bool isEnabled = MxBits::Any(MxPlatform::Current(), config.enabledPlatforms);
    if (!isEnabled && !config.enableShadowMode) return;

    const double now = engine::Time().realtime;
    if (_state.FightStart == 0) _state.FightStart = now;
    ++_state.Frames;
    const int seconds = static_cast<int>(now - _state.FightStart);
    // A count closes when the whole seconds since the start change, and the frame that crosses the
    // boundary still belongs to it. A stall of several seconds closes just one count.
    if (seconds == _state.Seconds) return;
    const int last = std::exchange(_state.Frames, 0);
    _state.Seconds = seconds;
    // With 15 percent, (6000 - 900) / 100 = 51, so a second of 50 frames is missed and one of 51
    // resets the run.
    const int floor = (6000 - config.missedPercent * 60) / 100;
    _state.MissedSeconds = last < floor ? _state.MissedSeconds + 1 : 0;
    if (_state.MissedSeconds < config.missedSecondsToTrigger) return;
    // Ends the measuring, so the decision holds until the sub-state leaves the fight.
    _state.Decided = true;
    if (isEnabled) _state.RecommendedFrameRate = config.frameRateCap;
    const auto text = [](int number) { return std::to_string(number); };
    engine::Log::Information(
        "[MX_FIGHT_FPS_CAP] " + std::string(isEnabled ? "capping at" : "shadow, would cap at") +
        " " + text(config.frameRateCap) + " for the rest of this fight, t=" + text(seconds) +
        "s missed=" + text(_state.MissedSeconds) + "s last=" + text(last) +
        "fps floor=" + text(floor) + "fps target=60");
}

}  // namespace render
