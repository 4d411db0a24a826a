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

/// What the game's server writes into a player's profile about his Discord account.
struct DiscordPlayerProfile {
    std::string PlayerId;
    uint64_t DiscordId = 0;  ///< 0: none

    void FromPlayerProfile(const zek::assets::profile::common::PlayerProfile& profile);
};

/// Knows which player of the game somebody on Discord is, and the other way round, over all logins.
/// Main thread.
class DiscordPlayers {
public:
    explicit DiscordPlayers(DiscordManager& manager) : _manager(manager) {}

    /// What stands before player ids on Discord.
    void SetPlayerIDPrefix(std::string prefix) { _playerIDPrefix = std::move(prefix); }
    base::Observable<MemberIdentityChange> IdentityChanges() const { return _identityChanges; }

    // Ids that aren't known are 0, or empty.

    /// The id that the user himself shows.
    std::string GetPlayerIDFromDiscordUser(const DiscordUser* user) const;
    std::string PlayerIdByDiscordId(uint64_t discordId) const;
    uint64_t DiscordIdByPlayerId(const std::string& playerId) const;
    base::Observable<uint64_t> ObserveDiscordId(const std::string& playerId);
    /// The player's Discord id, as the profile says it.
    base::Task<uint64_t> FetchDiscordId(std::string playerId);

    void UpdateDiscordIdByPlayerId(const std::string& playerId, uint64_t discordId,
                                   bool isProvisional);
    void RemovePlayerIdByDiscordId(uint64_t discordId);

    /// The member of that user, who is made if need be, with what is known of him.
    DiscordMemberPtr GetMember(DiscordSession& session, uint64_t discordId);
    /// The member for a Discord user, after a look at the player's id that he shows.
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
