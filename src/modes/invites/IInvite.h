#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "base/Exception.h"
#include "base/Task.h"
#include "base/UtcTime.h"
#include "platform/notifications/PlayerProfileManager.h"
#include "platform/statestore/WithChanges.h"
#include "zek/assets/proto2any/common/any.fwd.h"

namespace modes {

enum class InviteState {
    Pending,
    Cancelled,  ///< by who sent it
    Expired,
    Accepted,
    Declined,
    DeclinedIncompatibleAppVersion,
};

/// One player asks another to a duel. Main thread.
class IInvite : public platform::IWithChanges<IInvite> {
public:
    virtual std::string ID() const = 0;
    // The ids of both players.
    virtual std::string From() const = 0;
    virtual std::string To() const = 0;
    virtual InviteState State() const = 0;
    virtual base::Observable<InviteState> StateAsObservable() const = 0;
    virtual std::optional<base::UtcTime> CreatedAt() const = 0;
    virtual std::optional<base::UtcTime> ExpiresAt() const = 0;
    virtual base::Observable<platform::PlayerProfileManager::ProfilePtr> FromProfile() const = 0;
};

using InvitePtr = std::shared_ptr<const IInvite>;
using Invites = std::vector<InvitePtr>;

/// Where an accepted invite leads.
struct InviteResponse {
    /// Who has invited.
    std::string PlayerID;
    /// May be empty; then the data tells it.
    std::string LobbyID;
    /// What the server adds to the invite; null for none.
    std::shared_ptr<const zek::assets::proto2any::common::Any> Data;
};

class InviteException : public base::Exception {
public:
    using Base = base::Exception;
    using Exception::Exception;
};

class InviteExpiredException : public InviteException {
public:
    using Base = InviteException;
    using InviteException::InviteException;
};

/// Sends and answers invites, whichever way they travel. Main thread.
class IInvitesManager {
public:
    virtual ~IInvitesManager() = default;

    // The present ones, then whenever one comes, goes or changes.
    virtual base::Observable<Invites> InvitesAsObservable() const = 0;
    virtual base::Observable<Invites> SentInvitesAsObservable() const = 0;
    virtual base::Observable<Invites> ReceivedInvitesAsObservable() const = 0;
    /// The latest invite that has come, gone or changed; null before the first.
    virtual base::Observable<InvitePtr> InviteEventAsObservable() const = 0;

    /// `message` is what the other player reads, where invites have a text. May give null.
    virtual base::Task<InvitePtr> SendInvite(std::string playerId, std::string message) = 0;
    virtual base::Task<InviteResponse> AcceptInvite(InvitePtr invite) = 0;
    virtual base::Task<> RejectInvite(InvitePtr invite) = 0;
};

}  // namespace modes
