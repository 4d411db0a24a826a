#pragma once

#include "ui/foundation/elements/VisualElementWithSubscriptions.h"
#include "ui/foundation/tween/Animation.h"
#include "ui/foundation/tween/MarbolenTween.h"

namespace ui {

/// A loading indicator: "spinner__elipse-outer" and "spinner__elipse-inner" rotate in opposite
/// directions.
class Spinner final : public VisualElementWithSubscriptions {
protected:
    void Awake() override;

private:
    Animation _animLoading{*this};
};

}  // namespace ui
