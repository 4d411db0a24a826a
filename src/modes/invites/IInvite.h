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
    Cancelled,  ///< by the sender
    Expired,
    Accepted,
    Declined,
    DeclinedIncompatibleAppVersion,
};

/// An invitation to a duel from one player to another. Main thread.
class IInvite : public platform::IWithChanges<IInvite> {
public:
    virtual std::string ID() const = 0;
    // The IDs of both players.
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

/// The lobby that an accepted invite leads to.
struct InviteResponse {
    /// The player who has sent the invite.
    std::string PlayerID;
    /// May be empty. `Data` then identifies the lobby.
    std::string LobbyID;
    /// Additional data from the server, or null.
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

/// Sends and answers invites, regardless of how they are delivered. Main thread.
class IInvitesManager {
public:
    virtual ~IInvitesManager() = default;

    // These emit the current invites, and then again whenever an invite arrives, ends or changes.
    virtual base::Observable<Invites> InvitesAsObservable() const = 0;
    virtual base::Observable<Invites> SentInvitesAsObservable() const = 0;
    virtual base::Observable<Invites> ReceivedInvitesAsObservable() const = 0;
    /// Emits the invite that has arrived, ended or changed last. Null until there is one.
    virtual base::Observable<InvitePtr> InviteEventAsObservable() const = 0;

    /// `message` is shown to the other player if this type of invite supports a text. May return
    /// null.
    virtual base::Task<InvitePtr> SendInvite(std::string playerId, std::string message) = 0;
    virtual base::Task<InviteResponse> AcceptInvite(InvitePtr invite) = 0;
    virtual base::Task<> RejectInvite(InvitePtr invite) = 0;
};

}  // namespace modes
