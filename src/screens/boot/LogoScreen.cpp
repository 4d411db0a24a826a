/*
 * Fades the whole screen in and out through one shared animation, and lets a particular pointer
 * call the data's callback.
 */
#include "screens/boot/LogoScreen.h"

namespace ui {

void LogoScreen::Bind() {
    AddSubscription(On<toolkit::PointerMoveEvent>([this](auto& move) {
        constexpr int fourthTouch = 4;  // the mouse has ID 0
        // Each move of that finger calls the callback again, so the callback has to cope with many
        // calls during one gesture.
        if (move.PointerId == fourthTouch && Data() && Data()->TapCallback) Data()->TapCallback();
    }));
}

MarbolenTween::Sequence LogoScreen::Fade(float from, float to, float seconds, Callback done) {
    const auto sequence = _animShowHide.Begin();
    sequence->Insert(0, MarbolenTween::FadeFromTo(*this, from, to, seconds, engine::Ease::OutQuad));
    sequence->OnComplete = std::move(done);
    return sequence;
}

std::shared_ptr<engine::Sequence> LogoScreen::ShowSequence(Callback done, Direction) {
    return Fade(0, 1, 0.75f, std::move(done));
}

std::shared_ptr<engine::Sequence> LogoScreen::HideSequence(Callback done, Direction) {
    return Fade(1, 0, 0.2f, std::move(done));
}

}  // namespace ui
