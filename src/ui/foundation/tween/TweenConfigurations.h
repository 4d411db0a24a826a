/*
 * Holds the plain settings that callers fill in for widget animations. Fades and moves share a
 * base with duration, easing and delay, while scaling stands apart and names its duration
 * `Duration`.
 */
#pragma once

#include "engine/core/Ease.h"

/// Settings for the animations of widgets. `Speed` is a duration in seconds.
namespace ui::MarbolenTween {

using engine::Ease;

struct EaseConfiguration {
    float Speed = 1;
    engine::Ease Ease = engine::Ease::OutCirc;
    float Delay = 0;
};

struct FadeConfiguration : EaseConfiguration {
    float From = 1, To = 1;
    // Shortens the base's default of 1 s to 0.75 s. Because of this constructor the type is no
    // aggregate, so callers set the other fields after construction.
    explicit FadeConfiguration(float from = 1, float to = 1)
        : EaseConfiguration{.Speed = 0.75f}, From(from), To(to) {}
};
struct FadeOutConfiguration : FadeConfiguration {
    FadeOutConfiguration() : FadeConfiguration(1, 0) {}
    // Keeps `From` and `To` of the given fade instead of forcing 1 to 0.
    explicit FadeOutConfiguration(const FadeConfiguration& fade) : FadeConfiguration(fade) {}
};
struct FadeInConfiguration : FadeConfiguration {
    FadeInConfiguration() : FadeConfiguration(0, 1) {}
    explicit FadeInConfiguration(const FadeConfiguration& fade) : FadeConfiguration(fade) {}
};

struct PositionConfiguration : EaseConfiguration {
    float From = 0, To = 0;
    bool IsPercentage = false;
};
using LeftConfiguration = PositionConfiguration;
using TopToConfiguration = PositionConfiguration;

struct ScaleConfiguration {
    float Duration = 0.75f;
    float Delay = 0;
    engine::Ease Ease = engine::Ease::OutCirc;
};

}  // namespace ui::MarbolenTween
