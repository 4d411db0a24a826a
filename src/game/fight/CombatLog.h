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

/// What has happened in a fight, in texts: its hits, what they did, status effects and attacks.
/// Names are read when something happens, since those who did it may be gone later. Main thread.
class CombatLog {
public:
    using Key = simulation::CombatLogDataKey;
    struct Record {
        int32_t Tick = 0;
        simulation::CombatLogEventType Type{};
        std::vector<std::pair<Key, std::string>> Args;  ///< in the keys' order
        std::vector<std::string> Tags;
        bool HasTags = false;  ///< also where there are none
    };

    /// That of the fight that is fought, or was last.
    static const std::shared_ptr<CombatLog>& OfFight();
    /// A new one in its place.
    static CombatLog& Begin();

    /// Adds what happens in the fight to the log, until that is decided or these are dropped.
    static base::DisposableCollection Follow(std::shared_ptr<CombatLog> log);
    /// Whether the fight is decided. The log of one that was left isn't for the server.
    bool IsComplete() const { return _isComplete; }
    void Add(const simulation::Frame& f, const simulation::EventCombatLog& event);
    const std::vector<Record>& Records() const { return _records; }
    /// As the server keeps it.
    std::string ToJson() const;

private:
    std::vector<Record> _records;
    bool _isComplete = false;
};

/// A line for whoever reads along.
std::string SummaryOf(const CombatLog::Record& record);

}  // namespace game
