/*
 * Rotates through the store's messages by timer, swipe or a click on a dot. Every page change ends
 * in Show, which fills the labels, restarts the timer and lets one of two pictures push out the
 * other. A touch runs from Press through Drag to Lift, and `_pointerId` names the finger being
 * followed. EndDrag lets go of it, slides the picture back and restarts the timer that Press
 * paused. Bind has to come first, since it finds the pictures and creates the timer.
 */
#include "screens/home/inbox/MOTDBanner.h"

#include <algorithm>
#include <cmath>

#include "toolkit/controls/Label.h"
#include "ui/core/messages/PlatformMessages.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/store/RootSelectors.h"
#include "ui/core/strings/CommonStrings.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/services/AudioEvents.h"
#include "ui/widgets/base/TrovImage.h"
#include "ui/widgets/menus/Paging.h"

namespace ui {

using engagement::MotdMessagePtr;
using engine::Ease;
using toolkit::Length;

namespace {
constexpr const char* PageChange = "event:/Sfx/_UI/Home/UI_Carousel_PageChange";
}

void MOTDBanner::Bind() {
    _images = {&MustQ<TrovImage>(*this, "image-0"), &MustQ<TrovImage>(*this, "image-1")};
    // The dots keep their number when the messages run out, so a click can name a page that is
    // gone. An earlier page comes in from the left, any other from the right.
    MustQ<PageMeter>(*this).Callback = [this](int page) {
        if (page >= std::ssize(_messages)) return;
        PlayAudioEvent(PageChange);
        Show(page, page < _index ? -1 : 1);
    };
    if (!_nextPage) _nextPage = Schedule([this](auto) { Turn(1); });
    _nextPage->Pause();
    // With the list forgotten, SetMessages takes the next non-empty list as a change and fills the
    // newly bound elements.
    _messages.clear();

    Element& input = MustQ(*this, "input-handler");
    AddSubscription(input.On<toolkit::PointerDownEvent>([this](auto& down) { Press(down); }));
    AddSubscription(input.On<toolkit::PointerMoveEvent>([this](auto& move) { Drag(move); }));
    AddSubscription(input.On<toolkit::PointerUpEvent>([this](auto& up) { Lift(up); }));
    // If something else takes the pointer away, the touch ends as neither a tap nor a swipe.
    AddSubscription(input.On<toolkit::PointerCaptureOutEvent>([this](auto& out) {
        if (out.PointerId == _pointerId) EndDrag();
    }));
    AddSubscription(GameUIManager::Instance()
                        .Store.Select(RootSelectors::MotdMessagesConnector.SelectEntities)
                        .Subscribe([this](const std::vector<MotdMessagePtr>& messages) {
                            SetMessages(engagement::Prioritized(messages, 0));
                        }));
}

void MOTDBanner::Dispose() {
    _endsIn.reset();
    // Reset directly, because EndDrag would start an animation and the timer again.
    _pointerId = None;
    VisualElementWithSubscriptions::Dispose();
}

void MOTDBanner::SetMessages(std::vector<MotdMessagePtr> messages) {
    // The messages are published often, even during a touch. Ignore them if nothing has changed.
    const auto areSame = [](const auto& one, const auto& other) { return *one == *other; };
    if (std::ranges::equal(messages, _messages, areSame)) return;
    EndDrag();  // the touched message may be gone
    _messages = std::move(messages);
    // EndDrag may just have restarted the timer for the old list. With an empty list it must stay
    // paused; `_shown` is kept, so the last message can still be tapped.
    _nextPage->Pause();
    if (_messages.empty()) return;
    MustQ<PageMeter>(*this).SetNumPages(std::min<int>(std::ssize(_messages), MostDots));
    Show(0, 1);
}

void MOTDBanner::Turn(int direction) {
    const int count = static_cast<int>(_messages.size());
    // Adding the count keeps the sum from going negative: from page 0 of 6, a step of -1 gives (0
    // - 1 + 6) % 6 = 5.
    if (count > 0) Show((_index + direction + count) % count, direction);
}

void MOTDBanner::Show(int index, int direction) {
    using namespace MarbolenTween;
    _index = index;
    _shown = _messages[index];
    auto& title = MustQ<toolkit::Label>(*this, "title");
    title.SetText(_shown->Title());
    ShowText(*this, "subtitle", _shown->Subtitle());
    MustQ<toolkit::Label>(*this, "caption").SetText(_shown->Text());
    ShowEnd(_shown->EndDate);
    auto& dots = MustQ<PageMeter>(*this);
    // There can be more messages than dots, and then the dots start over: with 6 messages and 5
    // dots, page 5 lights dot 0.
    dots.SetIndex(index % dots.ChildCount());
    WaitForNextPage();

    // The new picture pushes the old one out.
    std::swap(_images[0], _images[1]);
    _images[0]->BringToFront();
    _images[0]->SetImageIfThere(_shown->Image());
    const auto sequence = _animPage.Begin();
    const float from = 100.f * static_cast<float>(direction);
    // For direction 1, the old picture leaves to -100% while the new one comes from 100%. The old
    // one gets no start position, so it goes on from where a drag left it.
    sequence->Insert(0, TranslateX(*_images[1], Length::Percent(-from), 0.5f, Ease::InQuad));
    sequence->Insert(0, TranslateXFromTo(*_images[0], Length::Percent(from), Length::Percent(0),
                                         0.5f, Ease::OutQuad));
    sequence->Insert(0, FadeFromTo(title, 0, 1, 0.45f, Ease::OutQuad));
    sequence->Insert(0, PosXFromTo(title, 0.4f * from, 0, 0.55f));
}

void MOTDBanner::ShowEnd(const std::optional<base::UtcTime>& end) {
    auto& label = MustQ<toolkit::Label>(*this, "ends-in");
    SetVisible(&label, end.has_value());
    _endsIn.reset();
    if (!end) return;
    _endsIn.emplace(label, CountdownLabelController::Options{
                               .Prefix = CommonStrings::EndsInPrefix,
                               .Format = CountdownLabelController::FormatSpecificity::Detailed,
                               .Completed = [this] { ShowEnd({}); }});
    _endsIn->Start(*end);
}

void MOTDBanner::Press(const toolkit::PointerDownEvent& down) {
    // A second finger is ignored while the first is followed, and there is nothing to touch before
    // the first message.
    if (_pointerId != None || !_shown) return;
    _pointerId = down.PointerId;
    _dragStart = down.Position.x;
    _isTap = true;
    _nextPage->Pause();
    // The page animation moves the same picture as Drag does, so it has to be over before the
    // finger takes hold.
    _animPage.End(true);
    MustQ(*this, "input-handler").Capture(_pointerId);
}

void MOTDBanner::Drag(const toolkit::PointerMoveEvent& move) {
    if (move.PointerId != _pointerId) return;
    const Element& input = MustQ(*this, "input-handler");
    const float way = move.Position.x - _dragStart;
    if (!input.LocalBound().Contains(move.LocalPosition())) {
        // Most swipes end beside the banner, because it is small.
        return std::abs(way) >= SwipeCounts ? Swipe(way) : EndDrag();
    }
    // This is not undone when the finger returns: a way of 60 and back to 0 is no tap.
    if (std::abs(way) >= TapEnds) _isTap = false;
    // In percent of the width, like the animation that continues from here.
    _images[0]->InlineStyle().SetTranslate(
        toolkit::Translation{Length::Percent(100 * way / input.Layout().width), 0});
    // A long swipe turns the page before the finger is lifted. Swipe clears `_pointerId`, so the
    // rest of the touch has no effect.
    if (std::abs(way) >= SwipeTurns) Swipe(way);
}

void MOTDBanner::Lift(const toolkit::PointerUpEvent& up) {
    if (up.PointerId != _pointerId) return;
    const float way = up.Position.x - _dragStart;
    if (std::abs(way) >= SwipeCounts) return Swipe(way);
    // EndDrag leaves `_isTap` as it is, so it can still be read afterwards.
    EndDrag();
    if (_isTap) Follow();
}

void MOTDBanner::Swipe(float way) {
    EndDrag();
    PlayAudioEvent(PageChange);
    Turn(way > 0 ? -1 : 1);
}

void MOTDBanner::EndDrag() {
    if (_pointerId == None) return;
    _pointerId = None;  // stays captured until it is lifted, so that it doesn't turn the hero
    _animPage.Begin()->Insert(
        0, MarbolenTween::TranslateX(*_images[0], Length::Percent(0), 0.25f, Ease::InOutQuad));
    WaitForNextPage();
}

void MOTDBanner::WaitForNextPage() {
    // Without messages the timer stays paused, which keeps the last message in place.
    if (_messages.empty()) return;
    using Milliseconds = std::chrono::duration<double, std::milli>;
    _nextPage->ExecuteLater(Milliseconds(_shown->Duration()).count());
}

void MOTDBanner::Follow() {
    Element& flash = MustQ(*this, "input-flash");
    _animFlash.Begin()->Insert(0, MarbolenTween::FadeFromTo(flash, 0.12f, 0, 0.35f));
    PlayAudioEvent(AudioEvents::Click);
    GameUIManager::SendUIMessage(TrovLinkMessage(_shown->Link()));
}

}  // namespace ui
