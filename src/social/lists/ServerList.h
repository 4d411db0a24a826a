#pragma once

#include <string>

#include "base/Observable.h"
#include "social/lists/ISocialServerList.h"

namespace social {

/// A list that its manager keeps. Members are the same when they are the same object.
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

    /// At the end, or the front of recent players, in the place of a member with the same player
    /// id.
    void Add(const MemberPtr& member);
    void Remove(const std::string& playerId);

    /// Makes them the members, each once: those that stay keep their order, new ones follow.
    /// Publishes what differs; false if nothing does. The first members after a `Clear` aren't
    /// published one by one.
    bool Replace(const MemberList& members);
    /// Publishes that nobody is there, but not who has gone.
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
