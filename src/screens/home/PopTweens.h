#pragma once

#include "ui/foundation/tween/MarbolenTween.h"

/// How what stands at home comes and goes: it grows, turns and trembles into its place.
namespace ui::PopTweens {

void Show(engine::Sequence& sequence, float at, toolkit::Element& element, float fromScale);
void Hide(engine::Sequence& sequence, float at, toolkit::Element& element, float toScale);

}  // namespace ui::PopTweens
