#pragma once

#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "base/DisposableCollection.h"
#include "simulation/model/Events.h"

namespace simulation {
class Frame;
}

namespace game {

/// A readable log of the hits, damage, status effects and attacks of a fight. Names are looked up
/// when an event occurs, because its entities may be gone later. Main thread only.
class CombatLog {
public:
    using Key = simulation::CombatLogDataKey;
    struct Record {
        int32_t Tick = 0;
        simulation::CombatLogEventType Type{};
        std::vector<std::pair<Key, std::string>> Args;  ///< sorted by key
        std::vector<std::string> Tags;
        /// True if events of this type can have tags, even if `Tags` is empty.
        bool HasTags = false;
    };

    /// Returns the log of the current or latest fight.
    static const std::shared_ptr<CombatLog>& OfFight();
    /// Replaces the log of `OfFight` with an empty one.
    static CombatLog& Begin();

    /// Adds the events of the running fight to the log, until the fight is decided or the
    /// subscriptions are disposed.
    static base::DisposableCollection Follow(std::shared_ptr<CombatLog> log);
    /// Returns true if the fight was decided. Logs of abandoned fights aren't sent to the server.
    bool IsComplete() const { return _isComplete; }
    void Add(const simulation::Frame& f, const simulation::EventCombatLog& event);
    const std::vector<Record>& Records() const { return _records; }
    /// Returns the log in the server's format.
    std::string ToJson() const;

private:
    std::vector<Record> _records;
    bool _isComplete = false;
};

/// Returns a one-line description of the event.
std::string SummaryOf(const CombatLog::Record& record);

}  // namespace game
