#pragma once

#include <cstdint>
#include <string>

#include "base/Fields.h"
#include "base/UtcTime.h"
#include "social/assets/presence/common/presence.fwd.h"
#include "social/discordclient/DiscordUser.h"
#include "zek/assets/profile/common/playerprofile.fwd.h"

namespace social {

/// The relationship between two people, either in the game or on Discord.
enum class RelationshipState : int32_t {
    None,
    Friend,
    PendingIncoming,  ///< the other person has sent a request
    PendingOutgoing,  ///< the player has sent a request
    Blocked
};
ENUM_NAMES(RelationshipState, None, Friend, PendingIncoming, PendingOutgoing, Blocked)
ENUM_NAMES(ExternalAccountType, None, Guest, FullAccount)

/// Everything that determines what the player can do with another person, at one moment.
struct RelationshipSnapshot {
    using OnlineStatus = assets::presence::common::OnlineStatus;

    bool IsSelf = false;
    RelationshipState Game = RelationshipState::None;
    RelationshipState External = RelationshipState::None;
    bool HasGameIdentity = false;
    ExternalAccountType Account = ExternalAccountType::None;
    OnlineStatus Status{};
    bool InThisGame = false;

    bool operator==(const RelationshipSnapshot&) const = default;

    bool IsBlocked() const;
    bool IsFriend() const;
    bool IsOnline() const;
    /// For the log.
    std::string ToString() const;
};

/// What the player can do with somebody.
struct MemberActions {
    RelationshipSnapshot Snapshot;
    bool CanViewProfile = false;
    /// Whether the player can request friendship in the game and on Discord at the same time.
    bool CanAddFriend = false;
    bool CanAddGameFriend = false;
    bool CanAddExternalFriend = false;
    bool CanAcceptGameRequest = false;
    bool CanAcceptExternalRequest = false;
    bool HasOutgoingRequest = false;
    bool CanRemoveFriend = false;
    bool CanBlock = false;
    bool CanUnblock = false;
    bool CanMessage = false;
    bool CanInviteToGame = false;
};

namespace DiscordRelationshipUtil {

MemberActions ActionsFor(const RelationshipSnapshot& snapshot);

}  // namespace DiscordRelationshipUtil

/// Converts Discord's data to the game's.
namespace DiscordUtils {

RelationshipState StateOf(DiscordRelationshipType type);
/// `user` may be null.
RelationshipSnapshot Snapshot(const DiscordUser* user, const std::string& playerId,
                              const assets::presence::common::PlayerPresence& presence,
                              bool isSelf);
/// Returns a profile for a Discord user who may not play the game.
zek::assets::profile::common::PlayerProfile FromUserHandle(const DiscordUser& user);
/// Returns when Discord created the user, channel or message with that id.
base::UtcTime SnowflakeTime(uint64_t id);

}  // namespace DiscordUtils

}  // namespace social
