#pragma once

#include <string>

#include "base/Task.h"
#include "platform/core/Errors.h"
#include "social/lists/ISocialServerList.h"

namespace social {

enum class MemberIdentityChangeKind : int32_t { Merged, Unlinked };

/// Reports that a player's account outside the game has changed.
struct MemberIdentityChange {
    std::string PlayerId;
    std::string PreviousExternalId;
    /// Empty if the player no longer has one.
    std::string ExternalId;
    MemberIdentityChangeKind Kind = MemberIdentityChangeKind::Merged;

    bool operator==(const MemberIdentityChange&) const = default;
};

/// Thrown when the server refuses to change a list.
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

/// The player's friends and everybody else to whom the player has a relationship. Main thread only.
///
/// An operation completes when the server has accepted it, and throws if it was refused. The lists
/// are updated separately after that.
class ISocialListsManager {
public:
    virtual ~ISocialListsManager() = default;

    /// Returns true if the player is too young for social features.
    virtual bool IsAgeRestricted() const = 0;
    virtual base::Observable<bool> IsAgeRestrictedObservable() const = 0;
    virtual base::Observable<MemberIdentityChange> IdentityChanges() const = 0;

    /// Returns an empty list of unspecified type if there is none of this type.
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
    /// Sets whether friend requests and game invites from others are blocked.
    virtual base::Task<> LockInvites(bool locked) = 0;

    // The same operations for accounts outside the game.
    virtual base::Task<> InviteExternal(MemberPtr member) = 0;
    virtual base::Task<> AcceptExternal(MemberPtr member) = 0;
    virtual base::Task<> RejectExternal(MemberPtr member) = 0;
};

}  // namespace social
