/*
 * Shows the estimated waiting time in the log-in queue. OnInit takes the time once from the data,
 * and a timer then counts it down locally, minute by minute.
 */
#include "screens/boot/LogInQueueScreen.h"

#include "toolkit/controls/Label.h"
#include "ui/core/strings/LabelFormat.h"
#include "ui/core/strings/Text.h"
#include "ui/foundation/elements/VisualElementExtensions.h"

namespace ui {

void LogInQueueScreen::OnInit() {
    using std::chrono::duration_cast, std::chrono::minutes;
    // Rounds down to whole minutes: 150 s become 2, and 59 s become 0, which is shown as "< 1"
    // without starting the timer.
    _minutesRemaining = static_cast<int>(duration_cast<minutes>(Data()->TimeRemaining).count());
    WriteText(*this, "title", Text{"ID_LOGIN_BOOT_BASE_QUEUE"});
    SetTimeLabel();
    if (_minutesRemaining < 1) return;
    constexpr double minute = 60'000;
    Schedule([this](auto) {
        --_minutesRemaining;
        SetTimeLabel();
    })
        ->StartingIn(minute)
        ->Every(minute)
        ->Until([this] { return _minutesRemaining <= 0; });
}

void LogInQueueScreen::SetTimeLabel() {
    auto* const details = Q<toolkit::Label>("details");
    if (!details) return;
    constexpr Text estimate{"ID_LOGIN_BOOT_BASE_ESTIMATED_TIME"};
    constexpr Text minute{"ID_LOGIN_BOOT_BASE_MINUTE"}, minutes{"ID_LOGIN_BOOT_BASE_MINUTES"};
    const std::string number = _minutesRemaining < 1 ? "< 1" : std::to_string(_minutesRemaining);
    // Both "< 1" and "1" take the singular; the plural starts at 2.
    const std::string unit = _minutesRemaining > 1 ? minutes : minute;
    details->SetText(Labeled(estimate, number + " " + unit));
}

}  // namespace ui
