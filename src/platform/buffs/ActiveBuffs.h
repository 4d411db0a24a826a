#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "base/Observable.h"
#include "base/UtcTime.h"
#include "zek/services/buffs/common/buffs.pb.h"

namespace platform {

/// One set of activated buffs, as the server sent it. The set never changes; what applies of it is
/// decided by the time of each query. Main thread.
class ActiveBuffs {
public:
    using Message = zek::services::buffs::common::ActiveBuffs;
    using Buff = zek::services::buffs::common::ActivatedBuffInstance;
    using BuffPtr = std::shared_ptr<const Buff>;
    using Buffs = std::vector<BuffPtr>;

    struct Surroundings {
        /// The server's clock.
        std::function<base::UtcTime()> Now;
        /// How many buffs of a stack group count at once on one target; 0 for no limit.
        std::function<uint32_t(const std::string& stackGroupID)> Limit;
        /// The local player's id; without one no target has any buffs.
        std::string EntityID;
    };

    ActiveBuffs(Surroundings surroundings, std::shared_ptr<const Message> message);

    /// All that are active now, in the server's order and without the stack groups' limits.
    Buffs All() const;
    /// What applies to a target, the newest first in each stack group. The player's own buffs count
    /// against the limits even where they are left out. An empty id is the player's.
    Buffs GetBuffsForTarget(const std::string& targetID, base::UtcTime time,
                            bool includeEntityWideBuffs) const;
    Buffs GetBuffsForEntity(base::UtcTime time) const {
        return GetBuffsForTarget(_surroundings.EntityID, time, true);
    }

    /// Each buff whose time ends, once the server's clock has reached the end.
    base::Observable<BuffPtr> BuffExpiredObservable() const { return _expired; }
    /// Each buff that is there before its time, once the server's clock has reached its start.
    base::Observable<BuffPtr> BuffStartedObservable() const { return _started; }
    /// Ends the notices; queries are answered still.
    void Dispose() { _timer.End(); }

private:
    struct Entry {
        const Buff* Message;
        base::UtcTime Start;
        base::UtcTime End;
        bool IsEntityWide;

        bool IsActive(base::UtcTime time) const { return Start <= time && time < End; }
    };
    struct Group {
        std::string StackGroupID;
        std::vector<const Entry*> Newest;  // first
    };

    BuffPtr Share(const Entry& entry) const { return {_message, entry.Message}; }
    const std::vector<Group>& GroupsOf(const std::string& targetID) const;
    void WaitForNextChange();
    void TellOfChanges();

    const Surroundings _surroundings;
    const std::shared_ptr<const Message> _message;
    std::vector<Entry> _entries;
    std::unordered_map<std::string, std::vector<const Entry*>> _byTarget;
    /// Made when a target is first asked for.
    mutable std::unordered_map<std::string, std::vector<Group>> _groups;

    const base::Subject<BuffPtr> _started;
    const base::Subject<BuffPtr> _expired;
    std::multimap<base::UtcTime, const Entry*> _changes;  // the starts and ends to come
    base::Subscription _timer;
};

}  // namespace platform
