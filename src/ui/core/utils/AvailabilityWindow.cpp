/*
 * Derives from an optional start and end whether something is upcoming, live or ended, and turns
 * that into the data of a timer label. The other queries build on `StateAt`, which takes the time
 * as an argument; `State` and `Observe` pass it the server's time. The window is a plain value and
 * keeps no state between calls.
 */
#include "ui/core/utils/AvailabilityWindow.h"

#include <google/protobuf/timestamp.pb.h>

#include <algorithm>

#include "base/Clock.h"
#include "base/Operators.h"
#include "platform/core/ClockManager.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/CommonStrings.h"

namespace ui {

AvailabilityWindow AvailabilityWindow::From(const google::protobuf::Timestamp* startAt,
                                            const google::protobuf::Timestamp* endAt) {
    AvailabilityWindow window;
    if (startAt) window.StartAt = base::ToUtcTime(*startAt);
    if (endAt) window.EndAt = base::ToUtcTime(*endAt);
    return window;
}

AvailabilityWindow AvailabilityWindow::WithEarlierEnd(std::optional<base::UtcTime> endAt) const {
    // With two ends the earlier wins; with one, that one is used; with none the window stays open.
    // The start is kept.
    return {StartAt, EndAt && endAt ? std::min(*EndAt, *endAt) : EndAt ? EndAt : endAt};
}

base::UtcTime AvailabilityWindow::ServerNow() {
    const auto* const clock = GameUIManager::ManagerOfType<platform::ClockManager>();
    return clock ? clock->ServerNow() : base::Clock::Now();
}

AvailabilityState AvailabilityWindow::StateAt(base::UtcTime now) const {
    // The end is exclusive and the start inclusive: a window from 10:00 to 11:00 is live at 10:00
    // and ended at 11:00. The end is tested first, so it takes precedence over the start.
    if (EndAt && now >= *EndAt) return AvailabilityState::Ended;
    return StartAt && now < *StartAt ? AvailabilityState::Upcoming : AvailabilityState::Live;
}

std::optional<base::UtcTime> AvailabilityWindow::NextTransitionAt(base::UtcTime now) const {
    switch (StateAt(now)) {
        case AvailabilityState::Upcoming:
            return StartAt;
        case AvailabilityState::Live:
            // Empty for a window without an end, which stays live.
            return EndAt;
        case AvailabilityState::Ended:
            break;
    }
    return std::nullopt;
}

base::Observable<AvailabilityState> AvailabilityWindow::Observe() const {
    // Without a start or end the state can't change, so no timer is needed.
    if (!IsScheduled()) return base::Return(AvailabilityState::Live);
    // Deferred so that the first state is computed on subscription, not when `Observe` is called.
    // The window is copied, so the observable doesn't depend on the lifetime of this object.
    return base::Defer([window = *this] {
        return base::Interval(std::chrono::seconds(1))
            .Select([window](int64_t) { return window.State(); })
            .StartWith(window.State())
            .DistinctUntilChanged();
    });
}

std::optional<TimerLabelData> AvailabilityLabels::ForWindow(const AvailabilityWindow& window,
                                                            AvailabilityState state) {
    switch (state) {
        case AvailabilityState::Upcoming:
            // Counts down to the start. `StartAt` is set here if the state came from this window,
            // since only a start can make it upcoming.
            return TimerLabelData{.Expiry = window.StartAt,
                                  .State = TimerLabelState::LOCKED,
                                  .Prefix = CommonStrings::StartsInPrefix};
        case AvailabilityState::Live:
            if (!window.EndAt) return std::nullopt;
            return TimerLabelData{.Expiry = window.EndAt,
                                  .State = TimerLabelState::ACTIVE,
                                  .Prefix = CommonStrings::EndsInPrefix,
                                  .CompletedText = CommonStrings::Ended};
        case AvailabilityState::Ended:
            break;
    }
    return TimerLabelData{.Expiry = window.EndAt,
                          .State = TimerLabelState::EXPIRED,
                          .CompletedText = CommonStrings::Ended};
}

std::optional<TimerLabelData> AvailabilityLabels::ForWindow(const AvailabilityWindow& window) {
    return ForWindow(window, window.State());
}

}  // namespace ui
