#pragma once

#include <optional>
#include <string>

#include "base/Fields.h"
#include "base/Observable.h"
#include "base/UtcTime.h"

namespace ui {

enum class AvailabilityState : int32_t { Upcoming, Live, Ended };

/// The period in which something is available, such as an offer, a season or a game mode. Uses the
/// server's clock. Main thread.
struct AvailabilityWindow {
    std::optional<base::UtcTime> StartAt;  ///< if empty, there is no start
    std::optional<base::UtcTime> EndAt;    ///< if empty, there is no end

    /// Creates a window from two times, either of which may be null.
    static AvailabilityWindow From(const google::protobuf::Timestamp* startAt,
                                   const google::protobuf::Timestamp* endAt);
    AvailabilityWindow WithEarlierEnd(std::optional<base::UtcTime> endAt) const;

    /// Returns the device's time if there is no client.
    static base::UtcTime ServerNow();

    bool IsScheduled() const { return StartAt || EndAt; }
    AvailabilityState StateAt(base::UtcTime now) const;
    AvailabilityState State() const { return StateAt(ServerNow()); }
    bool IsLive() const { return State() == AvailabilityState::Live; }
    /// Returns the time of the next change of state, or `std::nullopt` if there is none.
    std::optional<base::UtcTime> NextTransitionAt(base::UtcTime now) const;
    /// Emits the current state and each later one. Checks once per second.
    base::Observable<AvailabilityState> Observe() const;
};

enum class TimerLabelState : int32_t { ACTIVE, URGENT, LOCKED, EXPIRED };
ENUM_NAMES(TimerLabelState, ACTIVE, URGENT, LOCKED, EXPIRED)

/// The content of a timer label.
struct TimerLabelData {
    std::optional<base::UtcTime> Expiry;   ///< if empty, there is no countdown
    std::optional<TimerLabelState> State;  ///< if empty, the label keeps its state
    std::string Prefix, Suffix, CompletedText;
};

namespace AvailabilityLabels {

/// Returns `std::nullopt` if the availability doesn't end.
std::optional<TimerLabelData> ForWindow(const AvailabilityWindow& window, AvailabilityState state);
std::optional<TimerLabelData> ForWindow(const AvailabilityWindow& window);

}  // namespace AvailabilityLabels
}  // namespace ui
