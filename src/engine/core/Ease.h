/*
 * Names the easing curves and declares the function that applies them.
 */
#pragma once

#include "base/Fields.h"

namespace engine {

/// The standard easing curves.
enum class Ease {
    // The order matters, because `Evaluate` computes with the numbers. From `InSine` on, curves
    // come in threes of In, Out and InOut: `OutCubic` is 7 places after `InSine`, and 7 / 3 = 2
    // picks `Cubic`, 7 % 3 = 1 picks Out. The flash curves must stay last.
    Linear,
    InSine,
    OutSine,
    InOutSine,
    InQuad,
    OutQuad,
    InOutQuad,
    InCubic,
    OutCubic,
    InOutCubic,
    InQuart,
    OutQuart,
    InOutQuart,
    InQuint,
    OutQuint,
    InOutQuint,
    InExpo,
    OutExpo,
    InOutExpo,
    InCirc,
    OutCirc,
    InOutCirc,
    InElastic,
    OutElastic,
    InOutElastic,
    InBack,
    OutBack,
    InOutBack,
    InBounce,
    OutBounce,
    InOutBounce,
    Flash,
    InFlash,
    OutFlash,
    InOutFlash,
};
ENUM_NAMES(Ease, Linear, InSine, OutSine, InOutSine, InQuad, OutQuad, InOutQuad, InCubic, OutCubic,
           InOutCubic, InQuart, OutQuart, InOutQuart, InQuint, OutQuint, InOutQuint, InExpo,
           OutExpo, InOutExpo, InCirc, OutCirc, InOutCirc, InElastic, OutElastic, InOutElastic,
           InBack, OutBack, InOutBack, InBounce, OutBounce, InOutBounce, Flash, InFlash, OutFlash,
           InOutFlash)

/// Returns the eased progress at `t`, which runs from 0 to 1.
float Evaluate(Ease ease, float t);

}  // namespace engine
