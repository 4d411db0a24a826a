#pragma once

#include "engine/core/Tween.h"
#include "ui/frontstage/SummonBackgroundAnimator.h"

namespace ui {

/// A number of the stage on which heroes are summoned, for screens to move. Without that stage it
/// is 0 and stays so.
struct StageValue {
    float (*Get)(SummonBackgroundAnimator& stage);
    void (*Set)(SummonBackgroundAnimator& stage, float value);

    float Now() const;
    void Write(float value) const;
    /// From what it is when the tween begins.
    engine::TweenPtr To(float value, float seconds, engine::Ease ease) const;
    engine::TweenPtr FromTo(float from, float to, float seconds, engine::Ease ease) const;
};

/// The wall with the stone face, and how much of it glows, as a share.
namespace GachaStage {

extern const StageValue WallScale, WallYOffset, WallShake, RuneCoverage, FaceCoverage, BgCoverage,
    ChestFlash;

constexpr float WallScaleAtRest = 10.2f;

}  // namespace GachaStage
}  // namespace ui
