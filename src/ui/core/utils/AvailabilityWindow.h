#pragma once

#include <optional>
#include <string>

#include "base/Fields.h"
#include "base/Observable.h"
#include "base/UtcTime.h"

namespace ui {

enum class AvailabilityState : int32_t { Upcoming, Live, Ended };

/// When there is something: an offer, a season, a mode. By the server's clock. Main thread.
struct AvailabilityWindow {
    std::optional<base::UtcTime> StartAt;  ///< none: it has always been there
    std::optional<base::UtcTime> EndAt;    ///< none: it stays

    /// The window between two times, of which either may be null.
    static AvailabilityWindow From(const google::protobuf::Timestamp* startAt,
                                   const google::protobuf::Timestamp* endAt);
    AvailabilityWindow WithEarlierEnd(std::optional<base::UtcTime> endAt) const;

    /// The device's time where there is no client.
    static base::UtcTime ServerNow();

    bool IsScheduled() const { return StartAt || EndAt; }
    AvailabilityState StateAt(base::UtcTime now) const;
    AvailabilityState State() const { return StateAt(ServerNow()); }
    bool IsLive() const { return State() == AvailabilityState::Live; }
    /// None where nothing changes any more.
    std::optional<base::UtcTime> NextTransitionAt(base::UtcTime now) const;
    /// The state now and each one that follows, looked at every second.
    base::Observable<AvailabilityState> Observe() const;
};

enum class TimerLabelState : int32_t { ACTIVE, URGENT, LOCKED, EXPIRED };
ENUM_NAMES(TimerLabelState, ACTIVE, URGENT, LOCKED, EXPIRED)

/// What a timer label shows.
struct TimerLabelData {
    std::optional<base::UtcTime> Expiry;   ///< none: it doesn't count
    std::optional<TimerLabelState> State;  ///< none: it stays as it is
    std::string Prefix, Suffix, CompletedText;
};

namespace AvailabilityLabels {

/// None for what stays for good.
std::optional<TimerLabelData> ForWindow(const AvailabilityWindow& window, AvailabilityState state);
std::optional<TimerLabelData> ForWindow(const AvailabilityWindow& window);

}  // namespace AvailabilityLabels
}  // namespace ui
