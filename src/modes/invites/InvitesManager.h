#pragma once

#include <functional>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "modes/invites/IInvite.h"
#include "multiplayer/services/invites/game/v1/invites.client.h"
#include "platform/core/EndsWatch.h"
#include "platform/core/Manager.h"
#include "platform/notifications/PlayerFeed.h"

namespace modes {

/// An invite that is delivered by the platform.
class Invite : public IInvite, public std::enable_shared_from_this<Invite> {
public:
    struct Details {
        std::string ID;
        std::string From;
        std::string To;
        std::string AppVersion;
        std::optional<base::UtcTime> CreatedAt;
        std::optional<base::UtcTime> ExpiresAt;
    };

    Invite(platform::PlayerProfileManager& profiles, Details details);

    std::string ID() const override { return _details.ID; }
    std::string From() const override { return _details.From; }
    std::string To() const override { return _details.To; }
    /// The version of the client that the invite was created for.
    const std::string& AppVersion() const { return _details.AppVersion; }
    InviteState State() const override { return _state.Value(); }
    base::Observable<InviteState> StateAsObservable() const override { return _state; }
    std::optional<base::UtcTime> CreatedAt() const override { return _details.CreatedAt; }
    std::optional<base::UtcTime> ExpiresAt() const override { return _details.ExpiresAt; }
    base::Observable<platform::PlayerProfileManager::ProfilePtr> FromProfile() const override {
        return _fromProfile;
    }
    base::Observable<std::shared_ptr<const IInvite>> Changed() const override;

    void SetState(InviteState state) const { _state.SetValue(state); }

private:
    const Details _details;
    const base::BehaviorSubject<InviteState> _state{InviteState::Pending};
    const base::Observable<platform::PlayerProfileManager::ProfilePtr> _fromProfile;
};

/// Manages the invites that are delivered by the platform: those that the player has sent since the
/// login, and those that were pushed since then. Main thread.
class InvitesManager : public platform::Manager,
                       public platform::LoginCallbacks,
                       public IInvitesManager {
public:
    using Any = zek::assets::proto2any::common::Any;
    using Response = multiplayer::services::invites::game::v1::Response;
    using RespondToInviteResult = multiplayer::services::invites::game::v1::RespondToInviteResult;

    explicit InvitesManager(platform::Root& root);
    void Init() override;
    base::Task<> Shut() override;
    base::Task<> OnLogin() override;
    base::Task<> OnLogout() override;

    base::Observable<Invites> InvitesAsObservable() const override { return _all; }
    base::Observable<Invites> SentInvitesAsObservable() const override { return _sent; }
    base::Observable<Invites> ReceivedInvitesAsObservable() const override { return _received; }
    base::Observable<InvitePtr> InviteEventAsObservable() const override { return _event; }

    /// The message isn't sent.
    base::Task<InvitePtr> SendInvite(std::string playerId, std::string message) override;
    base::Task<InviteResponse> AcceptInvite(InvitePtr invite) override;
    base::Task<> RejectInvite(InvitePtr invite) override;
    /// Withdraws an invite that the player has sent.
    base::Task<> CancelInvite(std::string inviteID);

    /// Simulates an invite from another player, for debugging.
    void Debug_ReceiveInvite();

private:
    using Push = multiplayer::services::invites::game::v1::Invite;
    using RecordPtr = std::shared_ptr<const Invite>;

    base::Task<std::pair<RespondToInviteResult, std::shared_ptr<const Any>>> Respond(
        std::string inviteID, Response response);
    void TakeWaiting();
    void OnPush(const Push& push);
    void OnNew(const Push& push);
    RecordPtr Find(const std::string& inviteID) const;
    void Add(const RecordPtr& invite);
    /// Sets the invite's state and publishes it. If `isOver` is true, the invite is also removed
    /// from the lists.
    void Change(const RecordPtr& invite, InviteState state, bool isOver);
    void Publish(const RecordPtr& changed);
    void Forget();

    const multiplayer::services::invites::game::v1::InvitesServiceClient _client;
    std::vector<RecordPtr> _invites;  ///< in the order of their arrival
    platform::EndsWatch _ends;
    const base::BehaviorSubject<Invites> _all;
    const base::BehaviorSubject<Invites> _sent;
    const base::BehaviorSubject<Invites> _received;
    const base::BehaviorSubject<InvitePtr> _event;
    int _sending = 0;
    std::vector<std::function<void()>> _waiting;  ///< pushes received while sending an invite
    platform::PlayerFeed _feed{*this, [this] { Forget(); }};
};

}  // namespace modes
