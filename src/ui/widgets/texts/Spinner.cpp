#include "ui/widgets/texts/Spinner.h"

namespace ui {

void Spinner::Awake() {
    MarbolenTween::CancelAnim(_animLoading);
    _animLoading = MarbolenTween::MarbolenTweenSequence();
    _animLoading->Loops = -1;
    for (const auto& [name, degrees] :
         {std::pair("spinner__elipse-inner", 360.f), std::pair("spinner__elipse-outer", -360.f)}) {
        if (auto* const ellipse = Q(name)) {
            _animLoading->Insert(
                0, MarbolenTween::Rotate(*ellipse, degrees, 0.8f, engine::Ease::InOutQuad));
        }
    }
}

void Spinner::Dispose() {
    MarbolenTween::CancelAnim(std::exchange(_animLoading, nullptr));
    VisualElementWithSubscriptions::Dispose();
}

}  // namespace ui
