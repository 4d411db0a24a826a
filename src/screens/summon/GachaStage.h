#pragma once

#include "engine/core/Tween.h"
#include "ui/frontstage/SummonBackgroundAnimator.h"

namespace ui {

/// An animatable property of the summoning stage. Without that stage its value is always 0.
struct StageValue {
    float (*Get)(SummonBackgroundAnimator& stage);
    void (*Set)(SummonBackgroundAnimator& stage, float value);

    float Now() const;
    void Write(float value) const;
    /// Animates from the value at the time when the tween begins.
    engine::TweenPtr To(float value, float seconds, engine::Ease ease) const;
    engine::TweenPtr FromTo(float from, float to, float seconds, engine::Ease ease) const;
};

/// Properties of the wall with the stone face. Coverages are the share that glows, from 0 to 1.
namespace GachaStage {

extern const StageValue WallScale, WallYOffset, WallShake, RuneCoverage, FaceCoverage, BgCoverage,
    ChestFlash;

constexpr float WallScaleAtRest = 10.2f;

}  // namespace GachaStage
}  // namespace ui
