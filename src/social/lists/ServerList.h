#pragma once

#include <string>

#include "base/Observable.h"
#include "social/lists/ISocialServerList.h"

namespace social {

/// A list that is updated by its manager. Members are compared by identity.
class ServerList : public ISocialServerList {
public:
    explicit ServerList(social::ListType type) : _type(type) {}

    social::ListType ListType() const override { return _type; }
    MemberList Members() const override { return _members.Value(); }
    base::Observable<MemberList> MembersObservable() const override { return _members; }
    base::Observable<MemberPtr> MemberAddedObservable() const override { return _added; }
    base::Observable<MemberPtr> MemberRemovedObservable() const override { return _removed; }
    int32_t MaxSize() const override { return _maxSize; }
    bool Locked() const override { return _isLocked; }

    void SetMaxSize(int32_t size) { _maxSize = size; }
    void SetLocked(bool isLocked) { _isLocked = isLocked; }

    /// Adds a member at the end, or at the front of recent players. Removes any other member with
    /// the same player id.
    void Add(const MemberPtr& member);
    void Remove(const std::string& playerId);

    /// Replaces the members and ignores duplicates. Members that stay keep their order; new ones
    /// are appended. Publishes the differences, or returns false if there are none. The first
    /// members after a `Clear` aren't published individually.
    bool Replace(const MemberList& members);
    /// Publishes the empty list, but not the individual removals.
    void Clear();

private:
    const social::ListType _type;
    const base::BehaviorSubject<MemberList> _members;
    const base::Subject<MemberPtr> _added, _removed;
    int32_t _maxSize = 0;
    bool _isLocked = false;
    bool _isFilled = false;
};

}  // namespace social
