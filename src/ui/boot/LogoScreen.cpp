/*
 * Fades a screen in and out through one shared sequence, and lets a fourth finger trigger the
 * callback in its data.
 */
#include "ui/boot/LogoScreen.h"

namespace ui {

void LogoScreen::Bind() {
    AddSubscription(On<toolkit::PointerMoveEvent>([this](auto& move) {
        constexpr int fourthTouch = 4;  // the mouse is 0
        // Runs on each move of that finger, so the callback can be called repeatedly. Both the
        // data and the callback may be missing.
        if (move.PointerId == fourthTouch && Data() && Data()->TapCallback) Data()->TapCallback();
    }));
}

MarbolenTween::Sequence LogoScreen::Fade(float from, float to, float seconds, Callback done) {
    // Stops the previous fade, so that showing and hiding never animate the opacity together.
    MarbolenTween::CancelAnim(std::exchange(_animShowHide, nullptr));
    _animShowHide = MarbolenTween::MarbolenTweenSequence();
    _animShowHide->Insert(
        0, MarbolenTween::FadeFromTo(*this, from, to, seconds, engine::Ease::OutQuad));
    _animShowHide->OnComplete = std::move(done);
    return _animShowHide;
}

std::shared_ptr<engine::Sequence> LogoScreen::ShowSequence(Callback done, Direction) {
    return Fade(0, 1, 0.75f, std::move(done));
}

std::shared_ptr<engine::Sequence> LogoScreen::HideSequence(Callback done, Direction) {
    return Fade(1, 0, 0.2f, std::move(done));
}

void LogoScreen::Dispose() {
    // The fade acts on this screen, so it is stopped before the base class is disposed.
    MarbolenTween::CancelAnim(std::exchange(_animShowHide, nullptr));
    Screen::Dispose();
}

}  // namespace ui
