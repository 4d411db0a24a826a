#pragma once

#include "ui/foundation/elements/VisualElementWithSubscriptions.h"
#include "ui/foundation/tween/Animation.h"
#include "ui/foundation/tween/MarbolenTween.h"

namespace ui {

/// Something is loading: "spinner__elipse-outer" and "spinner__elipse-inner" turn against each
/// other for as long as it is there.
class Spinner final : public VisualElementWithSubscriptions {
protected:
    void Awake() override;

private:
    Animation _animLoading{*this};
};

}  // namespace ui
