#pragma once

#include "toolkit/controls/Button.h"
#include "ui/foundation/tween/Animation.h"

namespace ui {

/// An animated check box. Its parts are "checkmark-bg" and "checkmark".
class TrovToggle : public toolkit::Toggle {
public:
    TrovToggle();

private:
    void Animate(bool on);

    base::Subscription _firstLayout;
    Animation _animToggle{*this};
};

}  // namespace ui
