/*
 * Builds the animations with which buttons and rows of buttons appear and disappear. A button's
 * Show and Hide pass a pointer to a virtual member to Play, which therefore calls the subclass's
 * override to fill the sequence. A row nests the sequences of its buttons in its own.
 */
#include "ui/widgets/buttons/ButtonOfParts.h"

namespace ui {

MarbolenTween::Sequence ButtonOfParts::Play(AddTweens add, bool skipAnim, float delay) {
    const auto sequence = _animShowHide.Begin();
    (this->*add)(*sequence, delay);
    // The tweens are added even when skipping, because completing them is what brings the parts to
    // their final state.
    if (skipAnim) sequence->Complete();
    return sequence;
}

MarbolenTween::Sequence ButtonOfParts::Show(bool skipAnim, float delay) {
    return Play(&ButtonOfParts::AddShowTweens, skipAnim, delay);
}

MarbolenTween::Sequence ButtonOfParts::Hide(bool skipAnim, float delay) {
    return Play(&ButtonOfParts::AddHideTweens, skipAnim, delay);
}

MarbolenTween::Sequence RowOfButtons::Show() {
    const auto sequence = _animShowHide.Begin();
    sequence->Insert(0, MarbolenTween::FadeFromTo(*this, 0, 1, 0.05f));
    float delay = 0;
    for (auto* const button : All<ButtonOfParts>()) {
        // `exchange` passes the old delay and stores the next, so three buttons start at 0, 0.1
        // and 0.2. The delay is already inside the button's sequence, hence the insertion at 0.
        sequence->Insert(0, button->Show(false, std::exchange(delay, delay + 0.1f)));
    }
    return sequence;
}

MarbolenTween::Sequence RowOfButtons::Hide(bool skipAnim) {
    const auto sequence = _animShowHide.Begin();
    float delay = 0;
    for (auto* const button : All<ButtonOfParts>()) {
        sequence->Insert(0, button->Hide(false, std::exchange(delay, delay + 0.12f)));
    }
    if (skipAnim) sequence->Complete();
    return sequence;
}

}  // namespace ui
