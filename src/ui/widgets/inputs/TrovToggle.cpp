/*
 * Animates the check mark of a toggle to its current value at the first layout, and again whenever
 * the value changes.
 */
#include "ui/widgets/inputs/TrovToggle.h"

#include "ui/widgets/inputs/Choices.h"

namespace ui {

TrovToggle::TrovToggle() {
    _firstLayout = On<toolkit::GeometryEvent>([this](auto&) {
        Animate(Value());
        // One run is enough: later layouts mustn't replay the animation.
        _firstLayout.End();
    });
    On<toolkit::ChangeEvent<bool>>([this](auto& change) { Animate(change.New); }).Keep();
}

void TrovToggle::Animate(bool on) {
    auto* const background = Q("checkmark-bg");
    auto* const mark = Q("checkmark");
    if (!background || !mark) return;
    AnimateCheck(_animToggle, *background, *mark, on);
}

}  // namespace ui
