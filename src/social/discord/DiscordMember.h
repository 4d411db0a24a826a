#pragma once

#include <functional>
#include <string>

#include "social/lists/ISocialServerList.h"

namespace social {

/// A Discord user, who may also be a player of the game. All lists use the same object for the same
/// user. Belongs to the client that is signed in. Main thread only.
class DiscordMember : public ISocialServerListMember {
public:
    /// Returns the profile of a player.
    using ProfileSource = std::function<base::Observable<ProfilePtr>(const std::string& playerId)>;

    DiscordMember(uint64_t discordId, const std::string& playerId, ProfileSource profiles);

    uint64_t DiscordId() const { return _discordId; }
    /// Returns true if Discord has created the account for a player of the game.
    bool IsProvisional() const;
    /// Returns true if the account no longer belongs to a player.
    bool IsRetired() const { return IsProvisional() && PlayerId().empty(); }

    std::string PlayerId() const override { return _playerId.Value(); }
    base::Observable<std::string> PlayerIdObservable() const override { return _playerId; }
    DiscordUserPtr ExternalAccount() const override { return _account.Value(); }
    base::Observable<DiscordUserPtr> ExternalAccountObservable() const override { return _account; }
    bool CanSendInviteOffline() const override;
    base::Observable<ProfilePtr> Profile() const override { return _profile; }
    base::Observable<PresencePtr> Presence() const override { return _presence; }
    base::Observable<MemberDisplayName> DisplayName() const override { return _displayName; }

    // These publish a value only if it has changed.
    void SetAccount(const DiscordUserPtr& account);
    void SetPlayerId(const std::string& playerId) { _playerId.SetValue(playerId); }
    void SetPresence(assets::presence::common::PlayerPresence presence);

private:
    const uint64_t _discordId;
    const base::BehaviorSubject<std::string> _playerId;
    const base::BehaviorSubject<DiscordUserPtr> _account;
    const base::BehaviorSubject<PresencePtr> _presence;
    const base::Observable<ProfilePtr> _profile;
    const base::Observable<MemberDisplayName> _displayName;
};

using DiscordMemberPtr = std::shared_ptr<DiscordMember>;

}  // namespace social
