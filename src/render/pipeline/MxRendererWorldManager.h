#pragma once

#include "render/pipeline/MxRendererWorldContext.h"

namespace render {

/// Finds out whether a device is too slow for a fight. It then recommends fewer frames until the
/// fight is over.
class MxFightFrameRateCap {
public:
    /// Once a frame.
    void Tick(MxRendererWorldSubStateId subState);
    std::optional<int> RecommendedFramerate() const { return _state.RecommendedFrameRate; }

private:
    struct State {
        double FightStart = 0;  // 0: not begun
        int Seconds = 0;        // since then
        int Frames = 0;         // in the present one
        int MissedSeconds = 0;  // in a row
        bool Decided = false;
        std::optional<int> RecommendedFrameRate;
    };
    State _state;
    MxRendererWorldSubStateId _subState = MxRendererWorldSubStateId::Fight;
};

/// Decides once a frame what the pipeline does and how much the device is asked for.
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
