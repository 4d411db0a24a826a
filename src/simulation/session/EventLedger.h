#pragma once

#include <map>
#include <memory>
#include <vector>

#include "simulation/core/Events.h"

namespace simulation {

/// Something that the presentation is told of.
struct EventNotice {
    enum class Kinds { Raised, Confirmed, Cancelled };

    Kinds Kind;
    EventKey Key;
    std::shared_ptr<const EventBase> Event;  // of one that was raised
};

/// Remembers which events of ticks that aren't final were handed out, so that a tick which runs
/// again hands out only what is new, and its final run tells which of them were true. Equal events
/// are matched by their number.
class EventLedger {
public:
    /// Takes the events of one run of one tick and adds what they lead to.
    void Take(int tick, bool isVerified, std::vector<std::unique_ptr<EventBase>>&& events,
              std::vector<EventNotice>& notices);

private:
    struct Entry {
        EventKey Key;
        int HandedOut = 0;
        int Seen = 0;  // in the present run
    };

    std::map<int, std::vector<Entry>> _ticks;
};

}  // namespace simulation
