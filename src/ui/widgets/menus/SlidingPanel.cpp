/*
 * Slides a screen in and out by animating its left or right offset between zero and minus the
 * width of its content. A show that comes before initialization is only noted, and `Awake` then
 * starts it. `Show` and `Hide` share one running animation, so either can interrupt the other, and
 * the callback of the one that loses is still called. When no width can be determined, the panel
 * doesn't move, but the callbacks run all the same.
 */
#include "ui/widgets/menus/SlidingPanel.h"

#include "engine/device/Log.h"

namespace ui {

std::optional<float> SlidingPanel::ContentWidth() {
    const UIPosition side = Data() ? Data()->PanelAttachPoint : UIPosition::Default;
    if (side != UIPosition::Left && side != UIPosition::Right) {
        engine::Log::Error("Supplied UIPosition " + base::TextOf(side) +
                           " has not been implemented yet!");
        return {};
    }
    const Element* const content = Q("content");
    if (!content) {
        engine::Log::Error("Error locating content element in SlidingPanel");
        return {};
    }
    const float width = content->Layout().width;
    // The width is NaN until the first layout. It must not get into the offsets, so it counts as
    // no width.
    return std::isnan(width) ? std::nullopt : std::optional(width);
}

void SlidingPanel::Show(Callback done, Direction direction, bool reused) {
    _shown = std::move(done);
    if (IsInitialized()) return SlideIn();
    _isWaiting = true;
}

void SlidingPanel::Awake() {
    Screen::Awake();
    if (std::exchange(_isWaiting, false)) SlideIn();
}

void SlidingPanel::SlideIn() {
    const std::optional<float> width = ContentWidth();
    // Taken out of the member before the width is checked, so that it runs once at most, also when
    // there is nothing to slide.
    const Callback shown = std::exchange(_shown, {});
    if (!width) {
        if (shown) shown();
        return;
    }
    if (!_sliding) {
        // Only before the first slide is the panel placed outside, at -300 for a width of 300.
        // Later slides start from where the panel is, so a reversed one doesn't jump.
        const toolkit::Length outside(-*width);
        Data()->PanelAttachPoint == UIPosition::Right ? InlineStyle().SetRight(outside)
                                                      : InlineStyle().SetLeft(outside);
    }
    Slide(0, 0.35f, engine::Ease::OutCirc, shown);
}

void SlidingPanel::Hide(Callback done, Direction direction) {
    // Cancels a show that still waits for `Awake`; otherwise the panel would slide in after it was
    // hidden.
    _isWaiting = false;
    const std::optional<float> width = IsInitialized() ? ContentWidth() : std::nullopt;
    if (width) return Slide(-*width, 0.25f, engine::Ease::InCirc, std::move(done));
    // A show that never started still has its callback here. It runs before `done`, in the order
    // of the requests.
    const Callback shown = std::exchange(_shown, {});
    if (shown) shown();
    if (done) done();
}

void SlidingPanel::Slide(float to, float seconds, engine::Ease ease, Callback done) {
    // The new animation is stored before any old callback runs, because that callback may call
    // `Show` or `Hide` again.
    const auto last = std::exchange(
        _sliding, Data()->PanelAttachPoint == UIPosition::Right
                      ? MarbolenTween::Right(*this, to, seconds, ease, 0, std::move(done))
                      : MarbolenTween::Left(*this, to, seconds, ease, 0, std::move(done)));
    if (!last || !last->IsPlaying()) return;
    // Call the callback of the interrupted animation, so that nobody waits for it forever.
    const auto interrupted = std::exchange(last->OnComplete, {});
    last->Kill();
    if (interrupted) interrupted();
}

}  // namespace ui
