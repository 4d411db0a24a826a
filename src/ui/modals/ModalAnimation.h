#pragma once

#include "ui/foundation/tween/Animation.h"
#include "ui/foundation/tween/MarbolenTween.h"

namespace ui {

class ModalCloseButton;

/// The animations with which all modals open and close. `closeButton` appears last, and may be
/// null.
namespace ModalAnimation {

MarbolenTween::Sequence Show(Animation& animation, toolkit::Element& modal,
                             ModalCloseButton* closeButton, std::function<void()> done);
MarbolenTween::Sequence Hide(Animation& animation, toolkit::Element& modal,
                             std::function<void()> done);

}  // namespace ModalAnimation
}  // namespace ui
