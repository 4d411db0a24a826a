#pragma once

#include <string>

#include "base/Task.h"
#include "platform/core/Errors.h"
#include "social/lists/ISocialServerList.h"

namespace social {

enum class MemberIdentityChangeKind : int32_t { Merged, Unlinked };

/// A player has another account outside the game than before.
struct MemberIdentityChange {
    std::string PlayerId;
    std::string PreviousExternalId;
    /// Empty when he has none any more.
    std::string ExternalId;
    MemberIdentityChangeKind Kind = MemberIdentityChangeKind::Merged;

    bool operator==(const MemberIdentityChange&) const = default;
};

/// The server refuses to change a list.
class ListException : public platform::CustomException {
public:
    using Base = platform::CustomException;
    using ListsErrorType = assets::lists::common::ListsErrorType;
    ListException(ListsErrorType error, std::string whoId, std::string message)
        : CustomException(std::move(message)), Error(error), WhoId(std::move(whoId)) {}

    ListsErrorType Error;
    /// The other player's id.
    std::string WhoId;
};

/// The player's friends and all others to whom he stands in some way. Main thread.
///
/// An operation ends when it has been accepted, and fails as it was refused. What it changes in the
/// lists follows by itself.
class ISocialListsManager {
public:
    virtual ~ISocialListsManager() = default;

    /// The player is too young for all this.
    virtual bool IsAgeRestricted() const = 0;
    virtual base::Observable<bool> IsAgeRestrictedObservable() const = 0;
    virtual base::Observable<MemberIdentityChange> IdentityChanges() const = 0;

    /// An empty one of no type where there is none of this type.
    virtual std::shared_ptr<const ISocialServerList> GetList(ListType listType) const = 0;

    virtual base::Task<> Invite(std::string playerId) = 0;
    virtual base::Task<> Accept(std::string playerId) = 0;
    virtual base::Task<> Reject(std::string playerId) = 0;
    virtual base::Task<> Remove(std::string playerId) = 0;
    virtual base::Task<> Remove(MemberPtr member) = 0;
    virtual base::Task<> Block(std::string playerId) = 0;
    virtual base::Task<> Unblock(std::string playerId) = 0;
    virtual base::Task<> Ignore(std::string playerId) = 0;
    virtual base::Task<> Unignore(std::string playerId) = 0;
    /// Whether others may ask for friendship.
    virtual base::Task<> LockInvites(bool locked) = 0;

    // The same with accounts outside the game.
    virtual base::Task<> InviteExternal(MemberPtr member) = 0;
    virtual base::Task<> AcceptExternal(MemberPtr member) = 0;
    virtual base::Task<> RejectExternal(MemberPtr member) = 0;
};

}  // namespace social
