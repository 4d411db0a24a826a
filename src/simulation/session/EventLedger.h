#pragma once

#include <map>
#include <memory>
#include <vector>

#include "simulation/core/Events.h"

namespace simulation {

/// Notifies the presentation of an event.
struct EventNotice {
    enum class Kinds { Raised, Confirmed, Cancelled };

    Kinds Kind;
    EventKey Key;
    std::shared_ptr<const EventBase> Event;  // only set if the event was raised
};

/// Keeps track of the events of predicted ticks that the presentation was notified of. If such a
/// tick is simulated again, only new events are reported. When it becomes final, each reported
/// event is either confirmed or cancelled. Equal events of one tick are interchangeable; only their
/// number counts.
class EventLedger {
public:
    /// Processes the events of one run of a tick, and appends the resulting notices.
    void Take(int tick, bool isVerified, std::vector<std::unique_ptr<EventBase>>&& events,
              std::vector<EventNotice>& notices);

private:
    struct Entry {
        EventKey Key;
        int HandedOut = 0;
        int Seen = 0;  // in the current run
    };

    std::map<int, std::vector<Entry>> _ticks;
};

}  // namespace simulation
