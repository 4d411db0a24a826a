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

/// A set of activated buffs, as sent by the server. The set is immutable; each query determines
/// which buffs apply at that time. Main thread only.
class ActiveBuffs {
public:
    using Message = zek::services::buffs::common::ActiveBuffs;
    using Buff = zek::services::buffs::common::ActivatedBuffInstance;
    using BuffPtr = std::shared_ptr<const Buff>;
    using Buffs = std::vector<BuffPtr>;

    struct Surroundings {
        /// Returns the server's time.
        std::function<base::UtcTime()> Now;
        /// Returns how many buffs of a stack group can apply to one target at the same time, or 0
        /// for no limit.
        std::function<uint32_t(const std::string& stackGroupID)> Limit;
        /// The local player's id. If it is empty, no target has any buffs.
        std::string EntityID;
    };

    ActiveBuffs(Surroundings surroundings, std::shared_ptr<const Message> message);

    /// Returns all buffs that are active now, in the server's order and regardless of the stack
    /// groups' limits.
    Buffs All() const;
    /// Returns the buffs that apply to a target, with the newest first in each stack group. The
    /// player's own buffs count against the limits even if they are left out of the result. An
    /// empty id stands for the player.
    Buffs GetBuffsForTarget(const std::string& targetID, base::UtcTime time,
                            bool includeEntityWideBuffs) const;
    Buffs GetBuffsForEntity(base::UtcTime time) const {
        return GetBuffsForTarget(_surroundings.EntityID, time, true);
    }

    /// Publishes each buff with an end time when the server's clock reaches that time.
    base::Observable<BuffPtr> BuffExpiredObservable() const { return _expired; }
    /// Publishes each buff that wasn't active yet when it arrived, once the server's clock has
    /// reached its start.
    base::Observable<BuffPtr> BuffStartedObservable() const { return _started; }
    /// Stops publishing. Queries still work.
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
        std::vector<const Entry*> Newest;  // newest first
    };

    BuffPtr Share(const Entry& entry) const { return {_message, entry.Message}; }
    const std::vector<Group>& GroupsOf(const std::string& targetID) const;
    void WaitForNextChange();
    void TellOfChanges();

    const Surroundings _surroundings;
    const std::shared_ptr<const Message> _message;
    std::vector<Entry> _entries;
    std::unordered_map<std::string, std::vector<const Entry*>> _byTarget;
    /// Filled when a target is first queried.
    mutable std::unordered_map<std::string, std::vector<Group>> _groups;

    const base::Subject<BuffPtr> _started;
    const base::Subject<BuffPtr> _expired;
    std::multimap<base::UtcTime, const Entry*> _changes;  // upcoming starts and ends
    base::Subscription _timer;
};

}  // namespace platform
