/*
 * Fills in a notice, counts its seconds down and closes it. A tap, the back button, the accept
 * button and the end of the countdown all lead to `CloseNotice`, where `_isClosed` lets only the
 * first of them through. The countdown starts when the show animation has completed, not in
 * `OnInit`.
 */
#include "screens/boot/ServerNotice.h"

#include "engine/device/Preferences.h"
#include "screens/boot/NoticeCountdownTimer.h"
#include "toolkit/controls/Label.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/elements/WhileAlive.h"
#include "ui/widgets/buttons/StandardButton.h"

namespace ui {

void ServerNotice::OnInit() {
    const auto& notice = Data()->Notice;
    WriteText(*this, "title-label", notice.title_text().translated());
    if (auto* const message = Q<toolkit::Label>("scroll-label")) {
        message->SetText(notice.message().translated());
    }
    if (auto* const accept = Q<StandardButton>()) {
        accept
            ->SetUp(
                StandardButtonStyle::Primary, notice.accept_button_text().translated(),
                [this] { OnNoticeAccepted(); }, StandardButtonSize::Medium)
            ->SetIsVisible(notice.skippable());
    }
    if (auto* const timer = Q<NoticeCountdownTimer>()) timer->SetData(notice.duration_seconds());
    Data()->OnBackOverride = WhileAlive(*this, [this] { CloseNotice(); });
}

void ServerNotice::Bind() {
    // A tap anywhere closes the notice, but the end of a scroll gesture doesn't.
    AddSubscription(
        On<toolkit::PointerDownEvent>([this](auto& down) { _pressedAt = down.Position; }));
    AddSubscription(On<toolkit::PointerUpEvent>([this](auto& up) {
        constexpr float tapSize = 20;
        // A press at (100, 100) released at (112, 109) has moved by 15 and closes the notice;
        // released at (100, 130) it has moved by 30 and doesn't.
        if ((up.Position - _pressedAt).Length() < tapSize) CloseNotice();
    }));
}

ServerNotice::Parts ServerNotice::PartsIn() {
    return {Q("title-label"), Q("scroll-label"), Q<StandardButton>(), Q<NoticeCountdownTimer>()};
}

ServerNotice::Parts ServerNotice::PartsOut() {
    return {Q<NoticeCountdownTimer>(), Q("title-label"), Q("scroll-label"), Q<StandardButton>()};
}

std::shared_ptr<engine::Sequence> ServerNotice::ShowSequence(Callback done, Direction direction) {
    return StagedScreen::ShowSequence(
        [start = WhileAlive(*this, [this] { StartCountdown(); }), done = std::move(done)] {
            if (done) done();
            // Runs after `done`, which may already have removed the screen; `WhileAlive` guards
            // the call for that case.
            start();
        },
        direction);
}

void ServerNotice::StartCountdown() {
    _remainingSeconds = Data()->Notice.duration_seconds();
    if (_remainingSeconds <= 0) return;  // the notice stays open
    _schedule = Schedule([this](auto) {
        --_remainingSeconds;
        if (auto* const timer = Q<NoticeCountdownTimer>()) {
            timer->UpdateTimerText(std::to_string(_remainingSeconds));
        }
        if (_remainingSeconds == 0) CloseNotice();
    });
    // With a duration of 3, the ticks after 1, 2 and 3 seconds write 2, 1 and 0, and the third one
    // closes the notice.
    _schedule->StartingIn(1000)->Every(1000)->Until([this] { return _remainingSeconds <= 0; });
}

void ServerNotice::OnNoticeAccepted() {
    // Stored before `CloseNotice`, so that its early return can't lose the player's consent.
    engine::Preferences::SetInt(ServerNoticeData::AcknowledgedKey(Data()->Notice.id()), 1);
    engine::Preferences::Save();
    CloseNotice();
}

void ServerNotice::CloseNotice() {
    if (std::exchange(_isClosed, true)) return;
    if (_schedule) _schedule->Pause();
    // Keeps the data for the callback, which runs after `OnClose`, when the screen may have let go
    // of it.
    const auto data = Data();
    OnClose();
    if (data->ButtonCallback) data->ButtonCallback();
}

}  // namespace ui
