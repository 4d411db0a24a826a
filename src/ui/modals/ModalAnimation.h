#pragma once

#include "ui/foundation/tween/Animation.h"
#include "ui/foundation/tween/MarbolenTween.h"

namespace ui {

class ModalCloseButton;

/// How all modals come and go. The close button, which may be none, comes last.
namespace ModalAnimation {

MarbolenTween::Sequence Show(Animation& animation, toolkit::Element& modal,
                             ModalCloseButton* closeButton, std::function<void()> done);
MarbolenTween::Sequence Hide(Animation& animation, toolkit::Element& modal,
                             std::function<void()> done);

}  // namespace ModalAnimation
}  // namespace ui
