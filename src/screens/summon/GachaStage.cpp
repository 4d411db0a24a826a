/*
 * Makes properties of the summoning stage readable, writable and open to tweens. A StageValue
 * holds just two functions and looks the stage up again on each call, so a tween that outlasts the
 * stage reads 0 and writes nothing. The constants at the end bind these functions to the wall, its
 * glow and the chest flash.
 */
#include "screens/summon/GachaStage.h"

namespace ui {

using Stage = SummonBackgroundAnimator;

float StageValue::Now() const {
    Stage* const stage = Stage::Instance();
    return stage && Get ? Get(*stage) : 0;
}

void StageValue::Write(float value) const {
    if (Stage* const stage = Stage::Instance()) Set(*stage, value);
}

// The tween keeps a pointer to this StageValue, which must therefore outlive it, as the constants
// below do. Without a getter the start would be 0, so BgCoverage and ChestFlash need FromTo to
// start elsewhere.
engine::TweenPtr StageValue::To(float value, float seconds, engine::Ease ease) const {
    auto tween = engine::TweenTo<float>([this] { return Now(); }, [this](float now) { Write(now); },
                                        value, seconds);
    tween->Ease = ease;
    return tween;
}

engine::TweenPtr StageValue::FromTo(float from, float to, float seconds, engine::Ease ease) const {
    auto tween = engine::TweenFromTo<float>(
        from, [this](float now) { Write(now); }, to, seconds);
    tween->Ease = ease;
    return tween;
}

namespace GachaStage {

// A stage without a wall transform reports the resting scale, so a tween back to rest has nothing
// to change.
const StageValue WallScale{
    [](Stage& stage) {
        return stage.VortaneTransform ? stage.VortaneTransform->LocalScale().x : WallScaleAtRest;
    },
    [](Stage& stage, float scale) {
        if (stage.VortaneTransform) stage.VortaneTransform->SetLocalScale({scale, scale, 1});
    }};
const StageValue WallYOffset{[](Stage& stage) { return stage.VortaneYOffset; },
                             [](Stage& stage, float offset) { stage.VortaneYOffset = offset; }};
const StageValue WallShake{[](Stage& stage) { return stage.ShakeIntensity; },
                           [](Stage& stage, float shake) { stage.ShakeIntensity = shake; }};
const StageValue RuneCoverage{[](Stage& stage) { return stage.GetRunesRarity01(); },
                              [](Stage& stage, float share) { stage.SetRunesRarity01(share); }};
const StageValue FaceCoverage{[](Stage& stage) { return stage.GetFaceRarity01(); },
                              [](Stage& stage, float share) { stage.SetFaceRarity01(share); }};
const StageValue BgCoverage{nullptr, [](Stage& stage, float share) { stage.SetBgRarity01(share); }};
const StageValue ChestFlash{nullptr,
                            [](Stage& stage, float alpha) { stage.SetChestFlashAlpha(alpha); }};

}  // namespace GachaStage
}  // namespace ui
