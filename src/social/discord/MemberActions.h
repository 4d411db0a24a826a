#pragma once

#include <cstdint>
#include <string>

#include "base/Fields.h"
#include "base/UtcTime.h"
#include "social/assets/presence/common/presence.fwd.h"
#include "social/discordclient/DiscordUser.h"
#include "zek/assets/profile/common/playerprofile.fwd.h"

namespace social {

/// How two people stand to each other, in the game or on Discord.
enum class RelationshipState : int32_t {
    None,
    Friend,
    PendingIncoming,  ///< the other one asks
    PendingOutgoing,  ///< the player asks
    Blocked
};
ENUM_NAMES(RelationshipState, None, Friend, PendingIncoming, PendingOutgoing, Blocked)
ENUM_NAMES(ExternalAccountType, None, Guest, FullAccount)

/// All that decides what the player can do with somebody, at one moment.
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
    /// Whether the player can be a friend in the game and on Discord at once.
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

/// Discord's data as the game's.
namespace DiscordUtils {

RelationshipState StateOf(DiscordRelationshipType type);
/// `user` may be null.
RelationshipSnapshot Snapshot(const DiscordUser* user, const std::string& playerId,
                              const assets::presence::common::PlayerPresence& presence,
                              bool isSelf);
/// The profile of somebody who may not play the game.
zek::assets::profile::common::PlayerProfile FromUserHandle(const DiscordUser& user);
/// When Discord made the user, channel or message of that id.
base::UtcTime SnowflakeTime(uint64_t id);

}  // namespace DiscordUtils

}  // namespace social
