/*
 * Reports only the surplus of each run of a tick over what was already handed out, and settles the
 * reported events once the tick is verified.
 */
#include "simulation/session/EventLedger.h"

#include <algorithm>

namespace simulation {

void EventLedger::Take(int tick, bool isVerified, std::vector<std::unique_ptr<EventBase>>&& events,
                       std::vector<EventNotice>& notices) {
    if (events.empty() && !_ticks.contains(tick)) return;
    std::vector<Entry>& entries = _ticks[tick];
    for (Entry& entry : entries) entry.Seen = 0;
    for (auto& event : events) {
        const EventKey key = event->Key();
        auto entry = std::ranges::find(entries, key, &Entry::Key);
        if (entry == entries.end()) entry = entries.insert(entries.end(), {key});
        // If two equal events were handed out, a rerun with three skips the first two and raises
        // the third.
        if (++entry->Seen <= entry->HandedOut) continue;
        ++entry->HandedOut;
        notices.push_back({EventNotice::Kinds::Raised, key, std::move(event)});
    }
    events.clear();
    if (!isVerified) return;
    for (const Entry& entry : entries) {
        // Three handed out and two seen give two confirmations, then one cancellation.
        for (int i = 0; i < entry.HandedOut; ++i) {
            notices.push_back(
                {i < entry.Seen ? EventNotice::Kinds::Confirmed : EventNotice::Kinds::Cancelled,
                 entry.Key, nullptr});
        }
    }
    _ticks.erase(tick);
}

}  // namespace simulation
