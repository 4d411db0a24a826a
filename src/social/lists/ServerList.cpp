/*
 * Keeps the members in a subject that holds the current list. Each change edits a copy, publishes
 * it as a whole and then publishes the single members that came or went, so a subscriber to those
 * already finds the new list.
 */
#include "social/lists/ServerList.h"

#include <algorithm>
#include <unordered_set>

#include "social/assets/lists/common/lists.pb.h"

namespace social {
namespace {

auto Find(MemberList& members, const std::string& playerId) {
    return std::ranges::find_if(
        members, [&](const MemberPtr& member) { return member->PlayerId() == playerId; });
}

}  // namespace

void ServerList::Add(const MemberPtr& member) {
    MemberList members = Members();
    const auto present = Find(members, member->PlayerId());
    // The older member with this id goes without a removal being published.
    if (present != members.end()) members.erase(present);
    const bool isNewestFirst = _type == assets::lists::common::LIST_TYPE_RECENT_PLAYERS;
    members.insert(isNewestFirst ? members.begin() : members.end(), member);
    _isFilled = true;
    const auto added = _added;  // a subscriber may shut the client down
    _members.OnNext(std::move(members));
    added.OnNext(member);
}

void ServerList::Remove(const std::string& playerId) {
    MemberList members = Members();
    const auto found = Find(members, playerId);
    if (found == members.end()) return;
    // Erasing invalidates the iterator, so the member is kept for publishing.
    const MemberPtr member = *found;
    members.erase(found);
    const auto removed = _removed;
    _members.OnNext(std::move(members));
    removed.OnNext(member);
}

// With [a b] present, {c, b} puts a in `gone`, b in `next` and c in `come`. That gives [b c], then
// the removal of a and the addition of c.
bool ServerList::Replace(const MemberList& members) {
    const auto present = _members.Latest();
    std::unordered_set<MemberPtr> toAdd(members.begin(), members.end());
    MemberList next, gone, come;
    for (const MemberPtr& member : *present) {
        (toAdd.erase(member) ? next : gone).push_back(member);
    }
    // Goes through `members` because the set has no order. The second erase of a duplicate finds
    // nothing.
    for (const MemberPtr& member : members) {
        if (toAdd.erase(member)) come.push_back(member);
    }
    // Set before the early return, so even an empty first list counts as filled.
    const bool wasFilled = std::exchange(_isFilled, true);
    if (gone.empty() && come.empty()) return false;

    next.insert(next.end(), come.begin(), come.end());
    const auto added = _added, removed = _removed;
    _members.OnNext(std::move(next));
    for (const MemberPtr& member : gone) removed.OnNext(member);
    if (!wasFilled) return true;
    for (const MemberPtr& member : come) added.OnNext(member);
    return true;
}

void ServerList::Clear() {
    _isFilled = false;
    _members.SetValue({});
}

}  // namespace social
