#pragma once

#include <memory>
#include <string>
#include <vector>

#include "base/DisposableCollection.h"
#include "base/Observable.h"
#include "modes/invites/IInvite.h"
#include "social/discordclient/DiscordClient.h"

namespace social {

class DiscordManager;

/// An invite to a duel that is sent through Discord.
class DiscordInvite : public modes::IInvite, public std::enable_shared_from_this<DiscordInvite> {
public:
    using ProfilePtr = platform::PlayerProfileManager::ProfilePtr;

    /// `activityInvite` is nullopt if the player has sent the invite.
    DiscordInvite(std::optional<DiscordActivityInvite> activityInvite, std::string from,
                  std::string to, base::Observable<ProfilePtr> fromProfile);

    const std::optional<DiscordActivityInvite>& ActivityInvite() const { return _activityInvite; }
    bool FromSelf() const { return !_activityInvite; }

    std::string ID() const override { return _id; }
    std::string From() const override { return _from; }
    std::string To() const override { return _to; }
    modes::InviteState State() const override { return _state.Value(); }
    base::Observable<modes::InviteState> StateAsObservable() const override { return _state; }
    std::optional<base::UtcTime> CreatedAt() const override { return std::nullopt; }
    std::optional<base::UtcTime> ExpiresAt() const override { return std::nullopt; }
    /// The other player's profile.
    base::Observable<ProfilePtr> FromProfile() const override { return _fromProfile; }
    base::Observable<std::shared_ptr<const modes::IInvite>> Changed() const override;

    void SetState(modes::InviteState state) const { _state.SetValue(state); }

private:
    const std::optional<DiscordActivityInvite> _activityInvite;
    const std::string _id, _from, _to;
    const base::BehaviorSubject<modes::InviteState> _state{modes::InviteState::Pending};
    const base::Observable<ProfilePtr> _fromProfile;
};

/// The player's invites, sent either through Discord or through the platform. The platform also
/// sends the invites that Discord refuses. Main thread only.
class DiscordInvites : public modes::IInvitesManager {
public:
    DiscordInvites(DiscordManager& manager, modes::IInvitesManager& platform);
    void Init();
    void Shut() { _subs.Clear(); }

    base::Observable<modes::Invites> InvitesAsObservable() const override;
    base::Observable<modes::Invites> SentInvitesAsObservable() const override;
    base::Observable<modes::Invites> ReceivedInvitesAsObservable() const override;
    base::Observable<modes::InvitePtr> InviteEventAsObservable() const override { return _event; }
    /// Returns null if the other player isn't on Discord.
    base::Task<modes::InvitePtr> SendInvite(std::string playerId, std::string message) override;
    base::Task<modes::InviteResponse> AcceptInvite(modes::InvitePtr invite) override;
    base::Task<> RejectInvite(modes::InvitePtr invite) override;

    // Called when Discord reports changes of the invites that the player has received.
    void OnCreated(const DiscordActivityInvite& invite);
    void OnUpdated(const DiscordActivityInvite& invite);
    /// Called when more players are known than before. Some of them may have sent an invite.
    void OnPlayersKnown();
    /// Called when that player has declined the invite.
    void OnDeclined(const std::string& playerId);

    /// Called when others can no longer join the player.
    void CancelSentInvites();
    void Clear();

private:
    using RecordPtr = std::shared_ptr<const DiscordInvite>;

    /// Returns true if the player doesn't want to receive invites.
    bool ArePrevented() const;
    base::Task<> Decline(std::string playerId);
    RecordPtr Add(std::optional<DiscordActivityInvite> activityInvite, const std::string& playerId);
    /// Sets the final state of the invite, unless it already has one.
    void Change(const RecordPtr& invite, modes::InviteState state);
    void Notify(const modes::InvitePtr& invite);

    DiscordManager& _manager;
    modes::IInvitesManager& _platform;
    const base::BehaviorSubject<std::vector<RecordPtr>> _invites;  ///< all pending ones
    const base::ReplaySubject<modes::InvitePtr> _event;
    std::string _lastDeclinedBy;  ///< empty if nobody has declined since the last invite was sent
    std::vector<DiscordActivityInvite> _fromUnknown;  ///< from users whose player id is unknown
    base::DisposableCollection _subs;
};

}  // namespace social
