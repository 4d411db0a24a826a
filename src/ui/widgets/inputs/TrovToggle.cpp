#include "ui/widgets/inputs/TrovToggle.h"

#include "ui/widgets/base/PressHandler.h"

namespace ui {

using engine::Ease;

TrovToggle::TrovToggle() {
    _firstLayout = On<toolkit::GeometryEvent>([this](auto&) {
        Animate(Value());
        _firstLayout.End();
    });
    On<toolkit::ChangeEvent<bool>>([this](auto& change) { Animate(change.New); }).Keep();
    On<toolkit::DetachEvent>([this](auto&) { EndAnim(_animToggle, true); }).Keep();
}

void TrovToggle::Animate(bool on) {
    auto* const background = Q("checkmark-bg");
    auto* const mark = Q("checkmark");
    if (!background || !mark) return;
    MarbolenTween::CancelAnim(std::exchange(_animToggle, nullptr));
    _animToggle = MarbolenTween::MarbolenTweenSequence();
    if (on) {
        background->InlineStyle().SetOpacity(1);
        _animToggle->Insert(0,
                            MarbolenTween::ScaleFromTo(*background, 0.15f, 0.5f, 1, Ease::OutCirc));
        _animToggle->Insert(0, MarbolenTween::ScaleFromTo(*mark, 0.2f, 0, 1.75f, Ease::OutCirc));
        _animToggle->Insert(0.2f, MarbolenTween::Scale(*mark, 1, 0.25f, Ease::OutBack));
    } else {
        _animToggle->Insert(0, MarbolenTween::Fade(*background, 0, 0.15f, Ease::InCirc));
        _animToggle->Insert(0, MarbolenTween::Scale(*mark, 0, 0.25f, Ease::InBack));
    }
}

}  // namespace ui
