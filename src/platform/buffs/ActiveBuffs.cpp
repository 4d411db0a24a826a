/*
 * Works out which buffs apply at a given time and reports when buffs start or end. The constructor
 * turns the message into entries, indexes them by target and queues the coming starts and ends by
 * time. Queries filter these entries, using stack groups that are built once per target. A single
 * timer waits for the earliest queued change, publishes what is due and is then set again. The
 * index, the groups and the queue all point into `_entries`, so it must not change after
 * construction.
 */
#include "platform/buffs/ActiveBuffs.h"

#include <algorithm>

#include "base/Operators.h"

namespace platform {

namespace {

/// Returns when the buff ends. A buff without a duration never applies.
base::UtcTime EndOf(const ActiveBuffs::Buff& buff) {
    using zek::services::buffs::common::BuffDuration;
    const BuffDuration& duration = buff.duration();
    switch (duration.duration_case()) {
        case BuffDuration::kEndless:
            return base::UtcTime::Max();
        case BuffDuration::kTime:
            return base::ToUtcTime(duration.time().end_time());
        case BuffDuration::kValue:
            // A remaining value isn't a time, so any value but zero counts as endless within this
            // set.
            return duration.value().duration_remaining() ? base::UtcTime::Max() : base::UtcTime();
        case BuffDuration::DURATION_NOT_SET:
            break;
    }
    return {};
}

}  // namespace

ActiveBuffs::ActiveBuffs(Surroundings surroundings, std::shared_ptr<const Message> message)
    : _surroundings(std::move(surroundings)), _message(std::move(message)) {
    const base::UtcTime now = _surroundings.Now();
    // Must come before the loop: `_byTarget` and `_changes` keep the addresses of entries, which a
    // reallocation would invalidate.
    _entries.reserve(_message->activated_buff_instances_size());
    for (const Buff& buff : _message->activated_buff_instances()) {
        const bool isEntityWide =
            buff.target_i_d().empty() || buff.target_i_d() == _surroundings.EntityID;
        const Entry& entry = _entries.emplace_back(
            &buff,
            buff.has_activation_time() ? base::ToUtcTime(buff.activation_time()) : base::UtcTime(),
            EndOf(buff), isEntityWide);
        _byTarget[isEntityWide ? _surroundings.EntityID : buff.target_i_d()].push_back(&entry);
        // A buff that is over, or that ends no later than it starts, is never published. At 5, a
        // buff from 1 to 3 queues nothing, one from 4 to 8 only its end, and one from 7 to 9 both.
        if (entry.End <= std::max(now, entry.Start)) continue;
        if (entry.Start > now) _changes.emplace(entry.Start, &entry);
        if (buff.duration().has_time()) _changes.emplace(entry.End, &entry);
    }
    WaitForNextChange();
}

ActiveBuffs::Buffs ActiveBuffs::All() const {
    const base::UtcTime now = _surroundings.Now();
    Buffs buffs;
    for (const Entry& entry : _entries) {
        if (entry.IsActive(now)) buffs.push_back(Share(entry));
    }
    return buffs;
}

// The groups don't depend on the time, so the cached result holds for every later query.
const std::vector<ActiveBuffs::Group>& ActiveBuffs::GroupsOf(const std::string& targetID) const {
    const auto [found, isNew] = _groups.try_emplace(targetID);
    std::vector<Group>& groups = found->second;
    if (!isNew) return groups;
    const auto add = [&](const std::string& target) {
        const auto entries = _byTarget.find(target);
        if (entries == _byTarget.end()) return;
        for (const Entry* entry : entries->second) {
            const std::string& id = entry->Message->stack_group_i_d();
            auto group = std::ranges::find(groups, id, &Group::StackGroupID);
            if (group == groups.end()) group = groups.insert(group, {id, {}});
            group->Newest.push_back(entry);
        }
    };
    // The target's own buffs go first, and the stable sort keeps them ahead of entity-wide ones
    // with the same start.
    add(targetID);
    if (targetID != _surroundings.EntityID) add(_surroundings.EntityID);
    for (Group& group : groups) {
        std::ranges::stable_sort(group.Newest, std::ranges::greater(), &Entry::Start);
    }
    return groups;
}

ActiveBuffs::Buffs ActiveBuffs::GetBuffsForTarget(const std::string& targetID, base::UtcTime time,
                                                  bool includeEntityWideBuffs) const {
    Buffs buffs;
    const std::string& entityID = _surroundings.EntityID;
    if (entityID.empty()) return buffs;
    const std::string& target = targetID.empty() ? entityID : targetID;
    const bool leavesOut = !includeEntityWideBuffs && target != entityID;
    for (const Group& group : GroupsOf(target)) {
        uint32_t left = group.StackGroupID.empty() ? 0 : _surroundings.Limit(group.StackGroupID);
        const bool isLimited = left > 0;
        for (const Entry* entry : group.Newest) {
            if (!entry->IsActive(time)) continue;
            // A buff that is left out still uses up a place below. With a limit of 2, an
            // entity-wide buff and the target's newest fill the group, and an older one doesn't
            // move up.
            if (!leavesOut || !entry->IsEntityWide) buffs.push_back(Share(*entry));
            if (isLimited && --left == 0) break;
        }
    }
    return buffs;
}

void ActiveBuffs::WaitForNextChange() {
    if (_changes.empty()) return;
    // The change may already be due, which would make the span zero or negative.
    const base::Ticks span = _changes.begin()->first - _surroundings.Now();
    _timer = base::Timer(std::max(span, base::Ticks(1))).Subscribe([this] { TellOfChanges(); });
}

void ActiveBuffs::TellOfChanges() {
    // There may be nothing to report if the server's clock has been set back meanwhile. Collect the
    // changes before publishing them, because an observer may destroy this object.
    std::vector<std::pair<base::Subject<BuffPtr>, BuffPtr>> changes;
    const base::UtcTime now = _surroundings.Now();
    while (!_changes.empty() && _changes.begin()->first <= now) {
        const auto [time, entry] = *_changes.begin();
        // The two times of an entry can't be equal here, because the constructor queues only buffs
        // that end after their start.
        changes.emplace_back(time == entry->Start ? _started : _expired, Share(*entry));
        _changes.erase(_changes.begin());
    }
    WaitForNextChange();
    for (const auto& [subject, buff] : changes) subject.OnNext(buff);
}

}  // namespace platform
