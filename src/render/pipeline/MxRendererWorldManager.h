#pragma once

#include "render/pipeline/MxRendererWorldContext.h"

namespace render {

/// Detects that a device is too slow for a fight, and then recommends a lower frame rate until the
/// fight is over.
class MxFightFrameRateCap {
public:
    /// Call once a frame.
    void Tick(MxRendererWorldSubStateId subState);
    std::optional<int> RecommendedFramerate() const { return _state.RecommendedFrameRate; }

private:
    struct State {
        double FightStart = 0;  // 0 until the fight has begun
        int Seconds = 0;        // since `FightStart`
        int Frames = 0;         // in the current second
        int MissedSeconds = 0;  // consecutive ones
        bool Decided = false;
        std::optional<int> RecommendedFrameRate;
    };
    State _state;
    MxRendererWorldSubStateId _subState = MxRendererWorldSubStateId::Fight;
};

/// Chooses the render features and the target load for each frame.
class MxRendererWorldManager {
public:
    MxPipelineFlags pipelineFlags = MxPipelineFlags::All;
    bool camerasEnabled = true;
    std::optional<MxShadowCullingOverride> shadowCullingOverride;

    void Update();
    bool Has(MxPipelineFlags flag) const { return MxBits::Any(pipelineFlags, flag); }

    static constexpr int GameplayTargetFrameRate = 60, IdleTargetFrameRate = 30;

private:
    static void ApplyScreenWorkload();

    MxFightFrameRateCap _fightFrameRateCap;
};

}  // namespace render
