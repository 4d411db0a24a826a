/*
 * Starts an endless rotation of two ellipses when the spinner awakes.
 */
#include "ui/widgets/texts/Spinner.h"

namespace ui {

void Spinner::Awake() {
    const auto sequence = _animLoading.Begin();
    sequence->Loops = -1;
    for (const auto& [name, degrees] :
         {std::pair("spinner__elipse-inner", 360.f), std::pair("spinner__elipse-outer", -360.f)}) {
        if (auto* const ellipse = Q(name)) {
            // Both start at 0 and turn together. A full turn ends where it began, so repeating it
            // shows no jump.
            sequence->Insert(
                0, MarbolenTween::Rotate(*ellipse, degrees, 0.8f, engine::Ease::InOutQuad));
        }
    }
}

}  // namespace ui
