/*
 * Works out what the player may do with somebody. `DiscordUtils::Snapshot` gathers the facts from
 * a Discord user and the game's presence, and `ActionsFor` derives the permissions from that
 * snapshot alone, so equal snapshots give equal actions. Nothing here contacts Discord or
 * remembers earlier calls.
 */
#include "social/discord/MemberActions.h"

#include "base/CompositeFormat.h"
#include "social/assets/presence/common/presence.pb.h"
#include "zek/assets/profile/common/playerprofile.pb.h"

namespace social {

using namespace assets::presence::common;

bool RelationshipSnapshot::IsBlocked() const {
    return Game == RelationshipState::Blocked || External == RelationshipState::Blocked;
}

// Friendship on one side is enough, and a block on the other side doesn't change that. With `Game`
// = Friend and `External` = Blocked, both this and `IsBlocked` return true, which is why
// `ActionsFor` combines the two.
bool RelationshipSnapshot::IsFriend() const {
    return Game == RelationshipState::Friend || External == RelationshipState::Friend;
}

bool RelationshipSnapshot::IsOnline() const {
    switch (Status) {
        case ONLINE_STATUS_ONLINE:
        case ONLINE_STATUS_IDLE:
        case ONLINE_STATUS_DND:
        case ONLINE_STATUS_STREAMING:
            return true;
        default:
            return false;
    }
}

std::string RelationshipSnapshot::ToString() const {
    static constexpr const char* statuses[] = {"Unspecified", "Online",    "Offline",  "Idle",
                                               "Dnd",         "Invisible", "Streaming"};
    const auto status = static_cast<size_t>(Status);
    return base::CompositeFormat(
        "game={0} external={1} identity={2} account={3} status={4} inGame={5}{6}",
        base::TextOf(Game), base::TextOf(External), HasGameIdentity, base::TextOf(Account),
        status < std::size(statuses) ? statuses[status] : std::to_string(status), InThisGame,
        IsSelf ? " self" : "");
}

MemberActions DiscordRelationshipUtil::ActionsFor(const RelationshipSnapshot& snapshot) {
    MemberActions actions{.Snapshot = snapshot};
    if (snapshot.IsSelf) return actions;

    using enum RelationshipState;
    const RelationshipState game = snapshot.Game, external = snapshot.External;
    const bool isFree = !snapshot.IsBlocked(), isFriend = isFree && snapshot.IsFriend();
    const bool isReachable = snapshot.IsOnline() && snapshot.InThisGame;
    const bool hasIdentity = snapshot.HasGameIdentity;
    const auto account = snapshot.Account;
    actions.CanViewProfile = hasIdentity;
    actions.CanAddGameFriend = isFree && hasIdentity && game == None;
    // Both sides must still be open. If the two are friends on Discord only, `CanAddGameFriend`
    // can be true, but this is false.
    actions.CanAddFriend = actions.CanAddGameFriend && external == None;
    actions.CanAddExternalFriend =
        isFree && account != ExternalAccountType::None && external == None;
    actions.CanAcceptGameRequest = isFree && game == PendingIncoming;
    actions.CanAcceptExternalRequest = isFree && external == PendingIncoming;
    actions.HasOutgoingRequest = game == PendingOutgoing || external == PendingOutgoing;
    actions.CanRemoveFriend = isFriend;
    actions.CanBlock = isFree;
    actions.CanUnblock = !isFree;
    // A friend with a full account can be written to even while offline, whereas a guest has to be
    // online in this game.
    actions.CanMessage = isFriend && (account == ExternalAccountType::FullAccount || isReachable);
    actions.CanInviteToGame = isFriend && hasIdentity && isReachable;
    return actions;
}

RelationshipState DiscordUtils::StateOf(DiscordRelationshipType type) {
    // The two enumerations number their values differently (Blocked is 2 in Discord's and 4 in the
    // game's), so a cast wouldn't do. Implicit and Suggestion count as no relationship.
    switch (type) {
        case DiscordRelationshipType::Friend:
            return RelationshipState::Friend;
        case DiscordRelationshipType::Blocked:
            return RelationshipState::Blocked;
        case DiscordRelationshipType::PendingIncoming:
            return RelationshipState::PendingIncoming;
        case DiscordRelationshipType::PendingOutgoing:
            return RelationshipState::PendingOutgoing;
        default:
            return RelationshipState::None;
    }
}

RelationshipSnapshot DiscordUtils::Snapshot(const DiscordUser* user, const std::string& playerId,
                                            const PlayerPresence& presence, bool isSelf) {
    RelationshipSnapshot snapshot{.IsSelf = isSelf,
                                  .HasGameIdentity = !playerId.empty(),
                                  .Status = presence.status(),
                                  .InThisGame = presence.in_this_game()};
    // Presence counts even without a Discord user; the account and both relationships then stay
    // None.
    if (!user) return snapshot;
    snapshot.Account = user->ExternalAccountType();
    if (user->Relationship) {
        snapshot.Game = StateOf(user->Relationship->GameType);
        snapshot.External = StateOf(user->Relationship->DiscordType);
    }
    return snapshot;
}

zek::assets::profile::common::PlayerProfile DiscordUtils::FromUserHandle(const DiscordUser& user) {
    zek::assets::profile::common::PlayerProfile profile;
    auto& details = *profile.mutable_details()->mutable_fields();
    // Stored as text because a number in a protobuf `Struct` is a double, which can't hold every
    // 64-bit id exactly.
    details["discord_id"].set_string_value(user.ExternalId());
    details["name"].set_string_value(user.DisplayName());
    details["image"].set_string_value(user.AvatarUrl);
    return profile;
}

base::UtcTime DiscordUtils::SnowflakeTime(uint64_t id) {
    static const base::UtcTime epoch = base::UtcTime::FromDate(2015, 1, 1);
    // The upper 42 bits count milliseconds since the epoch; the lower 22 don't affect the time.
    // For example, 4194304000 >> 22 is 1000, which is one second after the start of 2015.
    return epoch + std::chrono::milliseconds(id >> 22);
}

}  // namespace social
