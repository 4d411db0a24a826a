/*
 * Carries out the player's changes of relationships and works out which actions are possible with
 * another player. ChangeByPlayer, Remove and ChangeExternal arrive at a Discord id and end in
 * Change, which sends the request; the `operations` table holds what differs between the
 * operations. A successful change doesn't edit the lists, which are rebuilt by a sync. GetActions
 * uses Discord's data if there is a session and a Discord id, and otherwise the platform's lists.
 */
#include <algorithm>

#include "base/CompositeFormat.h"
#include "platform/core/Root.h"
#include "social/assets/lists/common/lists.pb.h"
#include "social/assets/presence/common/presence.pb.h"
#include "social/discord/DiscordExceptions.h"
#include "social/discord/DiscordLists.h"
#include "social/discord/DiscordManager.h"
#include "social/services/discord/game/v1/discord.pb.h"

namespace social {

using namespace assets::lists::common;
using namespace services::discord::game::v1;
using assets::presence::common::PlayerPresence;
using platform::LogLevel;

namespace {

// The defaults describe an operation without special cases: {"UnblockUser"} tolerates no error,
// has no check by the server and does nothing for a player without an account.
struct FriendOperation {
    /// The name used for errors and rate limits.
    const char* Name;
    /// The error code of a refusal that is treated as success.
    int32_t ToleratedCode = 0;
    const char* ToleratedReason = "";
    /// The method by which the game's server checks the operation first, if any.
    platform::UnaryMethod<CheckGameInviteRequest, Empty> DiscordServiceClient::*Check = nullptr;
    /// Whether it is an error if the player isn't on Discord. Otherwise, the operation does
    /// nothing.
    bool NeedsAccount = false;
};

/// In the order of `DiscordFriendOperation`.
const FriendOperation operations[] = {
    {"SendGameFriendRequestById", DiscordErrorCodes::AlreadyFriends, "already friends",
     &DiscordServiceClient::CheckOutgoingGameInvite, true},
    {"AcceptGameFriendRequest", DiscordErrorCodes::AlreadyFriends, "already friends",
     &DiscordServiceClient::CheckIncommingGameInvite},
    {"RejectGameFriendRequest", DiscordErrorCodes::NoIncomingFriendRequest, "no pending request"},
    {"RemoveDiscordAndGameFriend", DiscordErrorCodes::NotFriends, "not friends"},
    {.Name = "BlockUser", .NeedsAccount = true},
    {"UnblockUser"},
    {"SendDiscordFriendRequestById"},
    {"AcceptDiscordFriendRequest"},
    {"RejectDiscordFriendRequest"}};

const FriendOperation& DetailsOf(DiscordFriendOperation operation) {
    // The enumerator is the index, unchecked, so a new operation needs its row at the same
    // position.
    return operations[static_cast<size_t>(operation)];
}

const char* NameOf(DiscordRelationshipType type) {
    static constexpr const char* names[] = {
        "None",     "Friend",    "Blocked", "PendingIncoming", "PendingOutgoing",
        "Implicit", "Suggestion"};
    // Values past the end get the last name. There are seven names, so 9 becomes index 6; a
    // negative value turns into a huge one and ends there too.
    return names[std::min(static_cast<size_t>(type), std::size(names) - 1)];
}

const char* NameOf(DiscordStatus status) {
    static constexpr const char* names[] = {"Online", "Offline",   "Blocked",   "Idle",
                                            "Dnd",    "Invisible", "Streaming", "Unknown"};
    return names[std::min(static_cast<size_t>(status), std::size(names) - 1)];
}

}  // namespace

base::Task<> DiscordLists::ChangeByPlayer(DiscordFriendOperation operation, std::string playerId) {
    const auto hold = _manager.Hold();
    const FriendOperation& details = DetailsOf(operation);
    // Fails early, before the requests below. Change checks again, as the limit may have been
    // reached while they ran.
    _manager.Results().ThrowIfRateLimited(details.Name);
    const auto session = _manager.RequireSession();
    const uint64_t discordId = co_await _manager.Players().FetchDiscordId(playerId);
    if (session->IsOver) throw DiscordNotAvailableException();
    if (!discordId) {
        // Blocking or befriending needs someone to act on, whereas unblocking a player who isn't
        // on Discord has nothing to undo.
        if (details.NeedsAccount) throw base::ArgumentError("no discord account for player");
        co_return;
    }
    if (operation == DiscordFriendOperation::AcceptGameFriendRequest) {
        const auto user = session->GetUser(discordId);
        // Ends like the tolerated AlreadyFriends code in Change, but without asking the server or
        // Discord.
        if (user && user->Relationship &&
            user->Relationship->GameType == DiscordRelationshipType::Friend) {
            _manager.Logger().Logf(LogLevel::Info, "{0}: {1}, treating as success", details.Name,
                                   details.ToleratedReason);
            co_return;
        }
    }
    if (details.Check) {
        CheckGameInviteRequest request;
        request.set_other_id(std::move(playerId));
        // `Check` is a pointer to a member of the client, so the table selects the method. If the
        // server refuses, the exception ends the operation before Discord hears of it.
        co_await (_manager.Service().*details.Check)(std::move(request));
        if (session->IsOver) throw DiscordNotAvailableException();
    }
    co_await Change(operation, discordId);
}

base::Task<> DiscordLists::Change(DiscordFriendOperation operation, uint64_t discordId) {
    const auto hold = _manager.Hold();
    const FriendOperation& details = DetailsOf(operation);
    _manager.Results().ThrowIfRateLimited(details.Name);
    const auto session = _manager.RequireSession();
    const DiscordResult result = co_await session->Client->ChangeFriendship(operation, discordId);
    // The first test matters for rows without a tolerated code. A failure with error code 0 and
    // HTTP status 500 would otherwise match their 0 and pass for success.
    if (result.ErrorCode && result.ErrorCode == details.ToleratedCode) {
        _manager.Logger().Logf(LogLevel::Info, "{0}: {1}, treating as success", details.Name,
                               details.ToleratedReason);
        co_return;
    }
    // Don't report errors of operations that end with the session.
    const bool isDone = session->IsOver ? result.IsSuccessful()
                                        : _manager.Results().HandleResult(
                                              details.Name, result, session->GetUser(discordId));
    if (!isDone) throw DiscordOperationFailedException(result);
}

base::Task<> DiscordLists::Remove(MemberPtr member) {
    constexpr auto remove = DiscordFriendOperation::RemoveDiscordAndGameFriend;
    const uint64_t discordId = DiscordIdOf(member);
    // If no Discord id is known yet, ChangeByPlayer can still fetch it, and does nothing if there
    // is none.
    return discordId ? Change(remove, discordId) : ChangeByPlayer(remove, member->PlayerId());
}

base::Task<> DiscordLists::ChangeExternal(DiscordFriendOperation operation, MemberPtr member) {
    const auto hold = _manager.Hold();
    _manager.Results().ThrowIfRateLimited(DetailsOf(operation).Name);
    _manager.RequireSession();
    const DiscordUserPtr account = member->ExternalAccount();
    const uint64_t discordId = account ? account->Id : DiscordIdOf(member);
    if (!discordId) throw base::ArgumentError("member is not an external account");
    co_await Change(operation, discordId);
}

base::Task<> DiscordLists::LockInvites(bool locked) {
    const auto hold = _manager.Hold();
    // May be null, as the request goes to the game's server. It is compared later to tell whether
    // the lists still belong to the same login.
    const auto session = _manager.Session();
    LockIncomingGameInvitesRequest request;
    request.set_lock(locked);
    const auto changed = _manager.Service().LockIncomingGameInvites(std::move(request)).Response();
    // Waits without throwing, so that the lock is brought up to date before the last line passes
    // an error on.
    co_await changed.Ended();
    if (session == _manager.Session()) {
        if (changed.Error()) {  // only the response may have been lost
            // The server may have made the change or not. Sending the friends again returns the
            // actual lock, which StoreGameFriends applies.
            ForgetStored();
            SyncRelationships();
        } else {
            List(LIST_TYPE_INVITES).SetLocked(locked);
        }
    }
    co_await changed;
}

uint64_t DiscordLists::DiscordIdOf(const MemberPtr& member) const {
    const auto* const ours = dynamic_cast<const DiscordMember*>(member.get());
    // Members of another type, such as those of the platform, are found by their player id.
    // Callers take 0 to mean that no Discord id is known.
    return ours ? ours->DiscordId() : _manager.Players().DiscordIdByPlayerId(member->PlayerId());
}

MemberActions DiscordLists::ActionsFor(uint64_t discordId) const {
    const auto session = _manager.RequireSession();
    const auto member = _manager.Players().GetMember(*session, discordId);
    const DiscordUserPtr user = session->GetUser(discordId);
    const std::string playerId = member->PlayerId();
    PlayerPresence presence;
    if (user) presence = _manager.Presence().PresenceOf(playerId, *user);
    return DiscordRelationshipUtil::ActionsFor(DiscordUtils::Snapshot(
        user.get(), playerId, presence, discordId == _manager.LocalUserDiscordId()));
}

MemberActions DiscordLists::GetActions(const MemberPtr& member) const {
    const uint64_t discordId = DiscordIdOf(member);
    if (discordId && _manager.Session()) return ActionsFor(discordId);
    // Stays null unless the member's presence arrives during the call to Subscribe;
    // ActionsFromLists then assumes offline.
    PresencePtr presence;
    (void)member->Presence().Subscribe([&](const PresencePtr& present) { presence = present; });
    return ActionsFromLists(member->PlayerId(), presence);
}

MemberActions DiscordLists::GetActions(const std::string& playerId) const {
    const uint64_t discordId = _manager.Players().DiscordIdByPlayerId(playerId);
    if (discordId && _manager.Session()) return ActionsFor(discordId);
    return ActionsFromLists(playerId, nullptr);
}

MemberActions DiscordLists::ActionsFromLists(const std::string& playerId,
                                             const PresencePtr& presence) const {
    PlayerPresence known;
    known.set_status(assets::presence::common::ONLINE_STATUS_OFFLINE);
    if (presence) known = *presence;
    const std::string self =
        _manager.Root().MustGetManagerOfType<platform::ILocalEntityProvider>().LocalEntityID();
    // An empty id never counts as the player's own, even if the local id is empty as well.
    auto snapshot =
        DiscordUtils::Snapshot(nullptr, playerId, known, !playerId.empty() && playerId == self);
    using enum RelationshipState;
    // The order is the priority, since the first match ends the loop: a player in both the blocked
    // and the friends list counts as blocked.
    for (const auto& [type, state] :
         {std::pair(LIST_TYPE_BLOCKED, Blocked), std::pair(LIST_TYPE_FRIENDS, Friend),
          std::pair(LIST_TYPE_INVITES, PendingIncoming),
          std::pair(LIST_TYPE_INVITE_REQUESTS, PendingOutgoing)}) {
        const MemberList members = _manager.PlatformLists().GetList(type)->Members();
        if (std::ranges::none_of(members,
                                 [&](const auto& each) { return each->PlayerId() == playerId; })) {
            continue;
        }
        snapshot.Game = state;
        break;
    }
    return DiscordRelationshipUtil::ActionsFor(snapshot);
}

std::vector<std::string> DiscordLists::DescribeRelationships() const {
    std::vector<std::string> lines;
    const auto session = _manager.Session();
    if (!session) return lines;
    for (const DiscordRelationship& relationship : session->Client->GetRelationships()) {
        const DiscordUserPtr user = session->GetUser(relationship.UserId);
        const bool hasPlayer = !_manager.Players().PlayerIdByDiscordId(relationship.UserId).empty();
        // Gives lines such as "Player1 (p1): game=Friend discord=None, provisional, has player,
        // Online". A user whom the session doesn't know is shown by the id and without a status.
        lines.push_back(base::CompositeFormat(
            "{0}: game={1} discord={2}, {3}, {4}, {5}",
            user ? user->DisplayName() + " (" + user->Username + ")"
                 : std::to_string(relationship.UserId),
            NameOf(relationship.GameType), NameOf(relationship.DiscordType),
            user && user->IsProvisional ? "provisional" : "discord account",
            hasPlayer ? "has player" : "no player", user ? NameOf(user->Status) : ""));
    }
    std::ranges::sort(lines);
    return lines;
}

}  // namespace social
