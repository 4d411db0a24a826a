/*
 * Keeps one list per relationship type in step with what Discord reports. A sync takes one
 * snapshot of the relationships, finds the player ids behind the Discord ids, loads profiles,
 * rebuilds the lists and sends friends and blocked users to the game's server. The session is
 * captured at the start and checked after the waits, since a logout ends the sync. _areStored
 * links the last two steps: UpdateLists resets it when the friends or blocked users change, and
 * StoreGameFriends sets it. An incomplete sync is repeated by a timer.
 */
#include "social/discord/DiscordLists.h"

#include "base/Operators.h"
#include "platform/core/Root.h"
#include "platform/notifications/PlayerProfileManager.h"
#include "social/assets/lists/common/lists.pb.h"
#include "social/assets/presence/common/presence.pb.h"
#include "social/discord/DiscordManager.h"
#include "social/services/discord/game/v1/discord.pb.h"

namespace social {

using namespace assets::lists::common;
using namespace services::discord::game::v1;
using assets::presence::common::PlayerPresence;
using platform::LogLevel;

namespace {

/// The delay before an incomplete sync is repeated.
constexpr base::Ticks pause = std::chrono::seconds(30);

// A friend on Discord alone needs no player id and isn't looked up, but someone blocked there
// counts in the game too. Game None with Discord Friend gives false, None with Blocked gives true.
bool ConcernsGame(const DiscordRelationship& relationship) {
    return relationship.GameType != DiscordRelationshipType::None ||
           relationship.DiscordType == DiscordRelationshipType::Blocked;
}

/// Returns the relationship that counts in the game.
DiscordRelationshipType EffectiveType(const DiscordRelationship& relationship) {
    // A block on Discord overrides the game: someone who is a game friend but blocked on Discord
    // is listed as blocked.
    const bool isBlocked = relationship.DiscordType == DiscordRelationshipType::Blocked;
    return isBlocked ? relationship.DiscordType : relationship.GameType;
}

ListType GameListFor(DiscordRelationshipType type) {
    switch (type) {
        case DiscordRelationshipType::Friend:
            return LIST_TYPE_FRIENDS;
        case DiscordRelationshipType::Blocked:
            return LIST_TYPE_BLOCKED;
        case DiscordRelationshipType::PendingIncoming:
            return LIST_TYPE_INVITES;
        case DiscordRelationshipType::PendingOutgoing:
            return LIST_TYPE_INVITE_REQUESTS;
        default:
            // The constructor makes no list of this type, so members filed under it by UpdateLists
            // are dropped.
            return LIST_TYPE_UNSPECIFIED;
    }
}

ListType ExternalListFor(DiscordRelationshipType type) {
    switch (type) {
        case DiscordRelationshipType::Friend:
            return LIST_TYPE_EXTERNAL_FRIENDS;
        case DiscordRelationshipType::PendingIncoming:
            return LIST_TYPE_EXTERNAL_FRIENDS_INVITES;
        case DiscordRelationshipType::PendingOutgoing:
            return LIST_TYPE_EXTERNAL_REQUESTS;
        // Blocked ends here too: blocked users appear in the game's list, by way of EffectiveType,
        // if their player id is known.
        default:
            return LIST_TYPE_UNSPECIFIED;
    }
}

PlayerPresence PresenceWithout(const std::string& playerId) {
    PlayerPresence presence;
    presence.set_player_id(playerId);
    return presence;
}

}  // namespace

DiscordLists::DiscordLists(DiscordManager& manager) : _manager(manager) {
    for (const ListType type :
         {LIST_TYPE_FRIENDS, LIST_TYPE_INVITES, LIST_TYPE_BLOCKED, LIST_TYPE_IGNORED,
          LIST_TYPE_INVITE_REQUESTS, LIST_TYPE_EXTERNAL_FRIENDS, LIST_TYPE_EXTERNAL_FRIENDS_INVITES,
          LIST_TYPE_EXTERNAL_REQUESTS}) {
        _lists[type] = std::make_shared<ServerList>(type);
    }
}

std::shared_ptr<const ISocialServerList> DiscordLists::Find(ListType type) const {
    const auto found = _lists.find(type);
    return found == _lists.end() ? nullptr : found->second;
}

void DiscordLists::SetMaxFriends(int32_t count) { List(LIST_TYPE_FRIENDS).SetMaxSize(count); }

void DiscordLists::Clear() {
    // A queued task that never starts would otherwise leave the flag set and suppress later syncs.
    _isSyncQueued = false;
    _areStored = false;
    _nextSync.End();
    List(LIST_TYPE_INVITES).SetLocked(false);
    for (const auto& [type, list] : _lists) list->Clear();
}

void DiscordLists::SyncRelationships() {
    if (std::exchange(_isSyncQueued, true)) return;
    _manager.RunAsyncTask([this] {
        // Reset at the start, not the end, so that a change during a running sync can queue
        // another; the running one has already taken its snapshot.
        _isSyncQueued = false;
        return SyncRelationshipsAsync();
    });
}

base::Task<> DiscordLists::SyncRelationshipsAsync() {
    const auto hold = _manager.Hold();
    const auto session = _manager.Session();
    if (!session) co_return;
    _nextSync.End();
    const Relationships relationships = session->Client->GetRelationships();
    _manager.Logger().Logf(LogLevel::Info, "relationship count = {0}", relationships.size());

    bool areAllKnown = true;
    const auto unknown = GetDiscordIdsToFetch(*session, relationships);
    // False means that the request failed, not that someone has no player. An answer without a
    // player id still counts as known, so such users don't cause endless repeats.
    if (!unknown.empty()) areAllKnown = co_await FetchPlayerIds(session, unknown);
    if (session->IsOver) co_return;

    std::vector<std::string> playerIds;
    for (const DiscordRelationship& relationship : relationships) {
        if (!ConcernsGame(relationship)) continue;
        std::string id = _manager.Players().PlayerIdByDiscordId(relationship.UserId);
        if (!id.empty()) playerIds.push_back(std::move(id));
    }
    const auto profiles =
        _manager.Root().MustGetManagerOfType<platform::PlayerProfileManager>().LookupPlayers(
            std::move(playerIds));
    // Waits for the end without throwing. A failed lookup doesn't keep the lists from being
    // rebuilt but leads to a repeat below.
    co_await profiles.Ended();
    if (session->IsOver) co_return;
    if (profiles.Error()) {
        _manager.Logger().Logf(LogLevel::Warn, "failed to look up profiles {0}", profiles.Error());
    }

    UpdateLists(session, relationships);
    // Invites from unknown senders can be matched now that the ids are recorded. Subscribers to
    // the invites may log out, hence the second check.
    if (!session->IsOver) _manager.Invites().OnPlayersKnown();
    if (session->IsOver) co_return;
    // Only store a complete list: the server would take missing friends for removed ones.
    if (areAllKnown && !_areStored) co_await StoreGameFriends(session);
    // Done only if the ids, the profiles and the server's copy are complete. If storing fails,
    // _areStored stays false and the next attempt follows after 30 seconds.
    if (session->IsOver || (areAllKnown && _areStored && !profiles.Error())) co_return;
    _nextSync = base::Timer(pause).Subscribe([this] { SyncRelationships(); });
}

std::vector<uint64_t> DiscordLists::GetDiscordIdsToFetch(const DiscordSession& session,
                                                         const Relationships& relationships) {
    std::vector<uint64_t> unknown;
    DiscordPlayers& players = _manager.Players();
    for (const DiscordRelationship& relationship : relationships) {
        if (!ConcernsGame(relationship)) continue;
        const DiscordUserPtr user = session.GetUser(relationship.UserId);
        const std::string playerId = players.GetPlayerIDFromDiscordUser(user.get());
        // The id that a user states takes precedence and refreshes the stored one. Only users with
        // neither go to the server.
        if (!playerId.empty()) {
            players.UpdateDiscordIdByPlayerId(playerId, relationship.UserId, user->IsProvisional);
        } else if (players.PlayerIdByDiscordId(relationship.UserId).empty()) {
            unknown.push_back(relationship.UserId);
        }
    }
    return unknown;
}

base::Task<bool> DiscordLists::FetchPlayerIds(DiscordSessionPtr session,
                                              std::vector<uint64_t> discordIds) {
    const auto hold = _manager.Hold();
    try {
        FetchPlayersRequest request;
        request.mutable_discord_ids()->Add(discordIds.begin(), discordIds.end());
        const auto response = co_await _manager.Service().FetchPlayers(std::move(request));
        for (const DiscordPlayer& player : response.players()) {
            if (session->IsOver) break;
            if (player.player_id().empty()) {
                _manager.Logger().Logf(LogLevel::Warn, "discord id {0} returned with no player id",
                                       player.discord_id());
                continue;
            }
            const auto user = session->GetUser(player.discord_id());
            // A user whom the session doesn't know is recorded as provisional.
            _manager.Players().UpdateDiscordIdByPlayerId(player.player_id(), player.discord_id(),
                                                         !user || user->IsProvisional);
        }
        co_return true;
    } catch (const std::exception& error) {
        _manager.Logger().Logf(LogLevel::Error, "failed to fetch discord ids {0}", error);
        co_return false;
    }
}

void DiscordLists::UpdateLists(const DiscordSessionPtr& session,
                               const Relationships& relationships) {
    DiscordPlayers& players = _manager.Players();
    // Built from scratch, so whoever is missing from the snapshot disappears from the lists
    // without being removed one by one.
    std::map<ListType, MemberList> lists;
    for (const DiscordRelationship& relationship : relationships) {
        const DiscordUserPtr user = session->GetUser(relationship.UserId);
        if (session->IsOver) return;
        if (!user) continue;
        const std::string playerId = players.GetPlayerIDFromDiscordUser(user.get());
        if (!playerId.empty()) {
            players.UpdateDiscordIdByPlayerId(playerId, user->Id, user->IsProvisional);
        } else if (!user->IsProvisional) {
            players.RemovePlayerIdByDiscordId(user->Id);
        }

        // Comes after the ids are updated, as the member's player id decides whether it joins a
        // game list.
        const DiscordMemberPtr member = players.GetMember(*session, user->Id);
        const DiscordRelationshipType type = EffectiveType(relationship);
        const bool hasRelationship = type != DiscordRelationshipType::None ||
                                     relationship.DiscordType != DiscordRelationshipType::None;
        if (member->IsRetired() || !hasRelationship) {
            _manager.Logger().Logf(
                LogLevel::Warn, "removing {0} ({1}) from lists: retired={2} relationship={3}",
                user->Id, user->DisplayName(), member->IsRetired(), hasRelationship);
            // The member isn't filed anywhere from here on, but others may still hold it and would
            // go on seeing its last presence.
            member->SetPresence(PresenceWithout(member->PlayerId()));
            continue;
        }
        if (type > DiscordRelationshipType::PendingOutgoing) {
            _manager.Logger().Logf(LogLevel::Warn, "unknown relationship {0}",
                                   static_cast<int>(type));
        }
        // One member can be in two lists: a friend both in the game and on Discord is filed under
        // LIST_TYPE_FRIENDS and LIST_TYPE_EXTERNAL_FRIENDS. Without a player id, only the external
        // list remains.
        if (!member->PlayerId().empty()) lists[GameListFor(type)].push_back(member);
        lists[ExternalListFor(relationship.DiscordType)].push_back(member);
        if (type == DiscordRelationshipType::Friend ||
            relationship.DiscordType == DiscordRelationshipType::Friend) {
            member->SetPresence(_manager.Presence().PresenceOf(member->PlayerId(), *user));
        }
    }
    for (const auto& [type, list] : std::map(_lists)) {
        // An observer of the previous list may have logged out.
        if (session->IsOver) return;
        // Only these two lists are sent to the server. A change of the external friends alone
        // leaves _areStored true and causes no request.
        if (list->Replace(lists[type]) &&
            (type == LIST_TYPE_FRIENDS || type == LIST_TYPE_BLOCKED)) {
            _areStored = false;
        }
    }
}

base::Task<> DiscordLists::StoreGameFriends(DiscordSessionPtr session) {
    const auto hold = _manager.Hold();
    StoreGameFriendsRequest request;
    // Reads the lists that UpdateLists has published, so it must run after it. The request holds
    // complete lists, not the differences.
    for (const MemberPtr& member : List(LIST_TYPE_FRIENDS).Members()) {
        request.add_player_ids(member->PlayerId());
    }
    for (const MemberPtr& member : List(LIST_TYPE_BLOCKED).Members()) {
        request.add_blocked_player_ids(member->PlayerId());
    }
    try {
        const auto response = co_await _manager.Service().StoreGameFriends(std::move(request));
        if (session->IsOver) co_return;
        _areStored = true;
        // The answer also carries whether invites are locked, which LockInvites relies on when its
        // own request ends with an error.
        List(LIST_TYPE_INVITES).SetLocked(response.incomming_locked());
    } catch (const std::exception& error) {
        _manager.Logger().Logf(LogLevel::Warn, "failed to store game friends {0}", error);
    }
}

}  // namespace social
