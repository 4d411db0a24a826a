#pragma once

#include "ui/foundation/tween/MarbolenTween.h"

/// Animations by which elements on the home screens appear and disappear: they scale, rotate and
/// shake.
namespace ui::PopTweens {

void Show(engine::Sequence& sequence, float at, toolkit::Element& element, float fromScale);
void Hide(engine::Sequence& sequence, float at, toolkit::Element& element, float toScale);

}  // namespace ui::PopTweens
