/*
 * Keeps the lists of each player in that player's own state and pushes every entry added or
 * removed to the owner's client. A friendship is stored with both players. A request is stored in
 * the sender's LIST_TYPE_INVITE_REQUESTS and in the recipient's LIST_TYPE_INVITES, unless the
 * recipient ignores the sender. The handlers therefore look up the other player first and then
 * change both sides through Add and Remove, which skip what is already done. Blocking and ignoring
 * are stored only with the player who does it.
 */
#include "localserver/ListsService.h"

#include <algorithm>

#include "base/Guid.h"
#include "localserver/LoginService.h"
#include "localserver/ProfileService.h"
#include "localserver/Server.h"
#include "social/assets/lists/common/lists.pb.h"
#include "social/services/lists/diagnostic/lists.methods.h"
#include "social/services/lists/game/v1/lists.methods.h"

namespace localserver {

using namespace social::assets::lists::common;
using namespace social::services::lists::game::v1;

namespace {

// Creates the list on first use, so callers never have to deal with a missing one. Only the list
// of friends gets a maximum size, which CheckRoom reads.
List& ListOf(Player& player, ListType type) {
    auto& lists = *player.State<GetListsResponse>().mutable_lists();
    const auto found = std::ranges::find(lists, type, &List::id);
    if (found != lists.end()) return *found;
    List& list = *lists.Add();
    list.set_id(type);
    if (type == LIST_TYPE_FRIENDS) list.set_max_size(ListsService::MaxFriends);
    return list;
}

}  // namespace

// All refusals have the same status code, so the details are what tells the client the reason.
Error ListRefusal(ListsErrorType type, const std::string& whoId, const std::string& message) {
    ListsError details;
    details.set_error(type);
    details.set_who_id(whoId);
    return Error(grpc::FAILED_PRECONDITION, message).With(details);
}

ListsService::ListsService(Server& server)
    : _server(server), _profiles(server.Get<ProfileService>()) {
    server.Handle(ListsServiceMethods::GetLists,
                  [](const GetListsRequest& request, Player& player) {
                      GetListsResponse response;
                      // Lists that don't exist yet are created, so the response has one list for
                      // each requested type, in the order of the request.
                      for (const int type : request.list_ids()) {
                          *response.add_lists() = ListOf(player, static_cast<ListType>(type));
                      }
                      return response;
                  });
    server.Handle(ListsServiceMethods::LockInvites, [](const LockRequest& request, Player& player) {
        // Invite reads this flag from the recipient's list. Requests that are already there stay
        // and can still be accepted.
        ListOf(player, LIST_TYPE_INVITES).set_locked(request.locked());
        ListLockUpdated push;
        push.set_list_id(LIST_TYPE_INVITES);
        push.set_locked(request.locked());
        player.Push(push);
        return Empty();
    });

    using social::services::lists::game::v1::Request;
    // Registers a method that concerns another player. `change` is copied into the handler, which
    // outlives this constructor.
    const auto handle = [&](const auto& method, auto change) {
        server.Handle(method, [this, change](const Request& request, Player& player) {
            Player* const other = _profiles.Find(request.player_id());
            // The changes below can rely on two different, existing players.
            if (!other || other == &player) {
                throw ListRefusal(LISTS_ERROR_TYPE_INVALID, request.player_id(),
                                  "there is no such player");
            }
            change(player, *other);
            return Empty();
        });
    };
    handle(ListsServiceMethods::InviteFriend,
           [this](Player& player, Player& other) { Invite(player, other); });
    handle(ListsServiceMethods::AcceptFriend,
           [this](Player& player, Player& other) { Accept(player, other); });
    handle(ListsServiceMethods::RejectFriend,
           [this](Player& player, Player& other) { Reject(player, other); });
    handle(ListsServiceMethods::RemoveFriend, [this](Player& player, Player& other) {
        // Unfriend does nothing for somebody who isn't a friend, so the error must come from here.
        if (!Has(player, LIST_TYPE_FRIENDS, other)) {
            throw ListRefusal(LISTS_ERROR_TYPE_NOT_MEMBER, other.Id(), "the player isn't a friend");
        }
        Unfriend(player, other);
    });
    handle(ListsServiceMethods::BlockPlayer,
           [this](Player& player, Player& other) { Block(player, other); });
    handle(ListsServiceMethods::UnblockPlayer, [this](Player& player, Player& other) {
        Remove(player, LIST_TYPE_BLOCKED, other.Id());
    });
    // Ignoring doesn't end a friendship or a request. It only keeps later requests out of the
    // player's list.
    handle(ListsServiceMethods::IgnorePlayer,
           [this](Player& player, Player& other) { Add(player, LIST_TYPE_IGNORED, other.Id()); });
    handle(ListsServiceMethods::UnignorePlayer, [this](Player& player, Player& other) {
        Remove(player, LIST_TYPE_IGNORED, other.Id());
    });

    using social::services::lists::diagnostic::DebugMakeFakeFriendsRequest;
    server.Handle(
        social::services::lists::diagnostic::DebugListsServiceMethods::DebugMakeFakeFriends,
        [this, &server](const DebugMakeFakeFriendsRequest& request, Player& player) {
            // A number of zero or less makes nobody. CheckRoom also counts the friends that the
            // player already has: with 48 of 50, the third new one is refused.
            for (int i = 0; i < std::min(request.num_friends(), MaxFriends); ++i) {
                server.Players.Run(base::NewGuid(), [&](Player& made) {
                    _profiles.Set(made, "name", "Friend " + std::to_string(i + 1));
                    CheckRoom(player, made);
                    Add(player, LIST_TYPE_FRIENDS, made.Id());
                    Add(made, LIST_TYPE_FRIENDS, player.Id());
                });
            }
            return social::services::lists::diagnostic::Empty();
        });
}

// Returns a copy, so that callers such as Leave can change the list while they go through the ids.
std::vector<std::string> ListsService::Members(Player& player, ListType type) const {
    const auto& ids = ListOf(player, type).player_ids();
    return {ids.begin(), ids.end()};
}

void ListsService::Add(Player& player, ListType type, const std::string& id) {
    if (type == LIST_TYPE_RECENT_PLAYERS) {
        // An id without a player here passes this check and is added.
        Player* const other = _server.Players.Find(id);
        // Players who are too young can't be befriended.
        if (other && LoginService::IsTooYoung(*other, _server.Now())) return;
    }
    auto& ids = *ListOf(player, type).mutable_player_ids();
    const auto present = std::ranges::find(ids, id);
    // Other lists keep a known player in place and push nothing. Among the recent players, the id
    // is taken out here and added again at the end, without a push for the removal.
    if (present != ids.end()) {
        if (type != LIST_TYPE_RECENT_PLAYERS) return;
        ids.erase(present);
    }
    if (type == LIST_TYPE_RECENT_PLAYERS && ids.size() >= MaxRecentPlayers) {
        // The first id is the oldest, since new ones go to the end. Remove needs a copy: it takes
        // a reference and still uses the id after erasing it from the list. With 20 players, 19
        // remain before the new one is added.
        Remove(player, type, std::string(ids[0]));
    }
    *ids.Add() = id;
    PlayerAddedToList push;
    push.set_list_id(type);
    push.set_player_id(id);
    player.Push(push);
}

void ListsService::Remove(Player& player, ListType type, const std::string& id) {
    auto& ids = *ListOf(player, type).mutable_player_ids();
    const auto found = std::ranges::find(ids, id);
    // Callers such as Reject and Block rely on this: they remove entries without knowing whether
    // they exist, and the client hears only of real changes.
    if (found == ids.end()) return;
    ids.erase(found);
    PlayerRemovedFromList push;
    push.set_list_id(type);
    push.set_player_id(id);
    player.Push(push);
}

// Goes through the player's own lists to find the others whose lists need a change. Ids without a
// player are skipped. The player's own recent, blocked and ignored players stay as they are.
void ListsService::Leave(Player& player) {
    for (const std::string& id : Members(player, LIST_TYPE_FRIENDS)) {
        if (Player* const other = _profiles.Find(id)) Unfriend(player, *other);
    }
    for (const std::string& id : Members(player, LIST_TYPE_INVITES)) {
        if (Player* const other = _profiles.Find(id)) Reject(player, *other);
    }
    for (const std::string& id : Members(player, LIST_TYPE_INVITE_REQUESTS)) {
        // The roles are swapped here: the other player is the recipient of these requests.
        if (Player* const other = _profiles.Find(id)) Reject(*other, player);
    }
    for (const std::string& id : Members(player, LIST_TYPE_RECENT_PLAYERS)) {
        if (Player* const other = _profiles.Find(id)) {
            Remove(*other, LIST_TYPE_RECENT_PLAYERS, player.Id());
        }
    }
}

bool ListsService::Has(Player& player, ListType type, const Player& other) const {
    return std::ranges::count(ListOf(player, type).player_ids(), other.Id()) > 0;
}

// `other` is only named in the error; the room is that of `player`.
void ListsService::CheckRoom(Player& player, const Player& other) const {
    const List& friends = ListOf(player, LIST_TYPE_FRIENDS);
    if (friends.player_ids_size() < friends.max_size()) return;
    throw ListRefusal(LISTS_ERROR_TYPE_LIST_FULL, other.Id(),
                      "there is no room for another friend");
}

void ListsService::Invite(Player& player, Player& other) {
    if (Has(player, LIST_TYPE_FRIENDS, other)) {
        throw ListRefusal(LISTS_ERROR_TYPE_ALREADY_MEMBER, other.Id(),
                          "the player is already a friend");
    }
    if (Has(other, LIST_TYPE_BLOCKED, player) || Has(player, LIST_TYPE_BLOCKED, other)) {
        throw ListRefusal(LISTS_ERROR_TYPE_BLOCKED, other.Id(),
                          "one of the players has blocked the other");
    }
    // If both want to be friends, the second request accepts the first. This comes before the
    // check of the lock, so a locked list doesn't prevent it.
    if (Has(player, LIST_TYPE_INVITES, other)) return Accept(player, other);
    if (ListOf(other, LIST_TYPE_INVITES).locked()) {
        throw ListRefusal(LISTS_ERROR_TYPE_LIST_LOCKED, other.Id(),
                          "the player doesn't accept requests");
    }
    // Only the sender's room matters yet. Accept checks both lists, which may have filled up in
    // the meantime.
    CheckRoom(player, other);
    Add(player, LIST_TYPE_INVITE_REQUESTS, other.Id());
    // Players aren't notified of requests from somebody whom they ignore.
    if (!Has(other, LIST_TYPE_IGNORED, player)) Add(other, LIST_TYPE_INVITES, player.Id());
}

// Makes all checks before the first change, so that a refusal leaves the lists of both players and
// the request as they were.
void ListsService::Accept(Player& player, Player& other) {
    if (!Has(player, LIST_TYPE_INVITES, other)) {
        throw ListRefusal(LISTS_ERROR_TYPE_INVALID_INVITE, other.Id(),
                          "the player hasn't sent a request");
    }
    CheckRoom(player, other);
    // The list is the other player's, and the error names the other player, too.
    CheckRoom(other, other);
    // Removes the request from both sides, since it has been answered.
    Reject(player, other);
    Add(player, LIST_TYPE_FRIENDS, other.Id());
    Add(other, LIST_TYPE_FRIENDS, player.Id());
}

// `player` is the recipient of the request and `other` its sender. Swapping them withdraws a
// request that the player has sent.
void ListsService::Reject(Player& player, Player& other) {
    Remove(player, LIST_TYPE_INVITES, other.Id());
    Remove(other, LIST_TYPE_INVITE_REQUESTS, player.Id());
}

void ListsService::Unfriend(Player& player, Player& other) {
    Remove(player, LIST_TYPE_FRIENDS, other.Id());
    Remove(other, LIST_TYPE_FRIENDS, player.Id());
}

void ListsService::Block(Player& player, Player& other) {
    Unfriend(player, other);
    // A request can have gone in either direction, so both are removed. Unblocking doesn't bring
    // back the friendship or the requests.
    Reject(player, other);
    Reject(other, player);
    Add(player, LIST_TYPE_BLOCKED, other.Id());
}

}  // namespace localserver
