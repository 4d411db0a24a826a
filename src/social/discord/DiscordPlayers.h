#pragma once

#include <string>
#include <unordered_map>

#include "base/Observable.h"
#include "base/Task.h"
#include "social/discord/DiscordSession.h"
#include "social/lists/ISocialListsManager.h"
#include "zek/assets/profile/common/playerprofile.fwd.h"

namespace social {

class DiscordManager;

/// What the game's server stores in a player's profile about the player's Discord account.
struct DiscordPlayerProfile {
    std::string PlayerId;
    uint64_t DiscordId = 0;  ///< 0 if there is none

    void FromPlayerProfile(const zek::assets::profile::common::PlayerProfile& profile);
};

/// Maps Discord users to players of the game and vice versa. The mapping is kept across logins.
/// Main thread only.
class DiscordPlayers {
public:
    explicit DiscordPlayers(DiscordManager& manager) : _manager(manager) {}

    /// Sets the prefix that player ids have on Discord.
    void SetPlayerIDPrefix(std::string prefix) { _playerIDPrefix = std::move(prefix); }
    base::Observable<MemberIdentityChange> IdentityChanges() const { return _identityChanges; }

    // Unknown ids are returned as 0 or as an empty string.

    /// Returns the player id that the user's Discord account states.
    std::string GetPlayerIDFromDiscordUser(const DiscordUser* user) const;
    std::string PlayerIdByDiscordId(uint64_t discordId) const;
    uint64_t DiscordIdByPlayerId(const std::string& playerId) const;
    base::Observable<uint64_t> ObserveDiscordId(const std::string& playerId);
    /// Reads the player's Discord id from the player's profile.
    base::Task<uint64_t> FetchDiscordId(std::string playerId);

    void UpdateDiscordIdByPlayerId(const std::string& playerId, uint64_t discordId,
                                   bool isProvisional);
    void RemovePlayerIdByDiscordId(uint64_t discordId);

    /// Returns the member for a Discord user with up-to-date account data, and creates it if
    /// necessary.
    DiscordMemberPtr GetMember(DiscordSession& session, uint64_t discordId);
    /// Like `GetMember`, but records the player id that the user's account states first.
    DiscordMemberPtr ResolveMember(DiscordSession& session, uint64_t discordId);

private:
    base::BehaviorSubject<uint64_t>& SubjectOf(const std::string& playerId);
    void SetMemberPlayerId(uint64_t discordId, const std::string& playerId) const;

    DiscordManager& _manager;
    std::string _playerIDPrefix;
    std::unordered_map<std::string, base::BehaviorSubject<uint64_t>> _discordIds;
    std::unordered_map<uint64_t, std::string> _playerIds;
    const base::Subject<MemberIdentityChange> _identityChanges;
};

}  // namespace social
