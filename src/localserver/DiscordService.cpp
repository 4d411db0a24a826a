/*
 * Ties each player to an account in the Discord network and answers the game's requests for
 * tokens, friend invites and chat filtering. The id of the current account is kept in the player's
 * Link state, where 0 means that there is none yet. GetToken and Unlink go through AccountOf,
 * which creates the account on first use, may then move the player to another account, and end in
 * TokenOf. The invite checks work on the friend and block lists that the client has stored in
 * Link.
 */
#include "localserver/DiscordService.h"

#include <algorithm>

#include "base/Guid.h"
#include "localserver/DiscordNetwork.h"
#include "localserver/LeaderboardsService.h"
#include "localserver/ListsService.h"
#include "localserver/LoginService.h"
#include "localserver/ProfileService.h"
#include "localserver/Server.h"
#include "social/assets/lists/common/lists.pb.h"
#include "social/services/discord/diagnostic/discord.methods.h"
#include "social/services/discord/game/v1/discord.methods.h"
#include "zek/assets/profile/common/playerprofile.pb.h"

namespace localserver {

using namespace social::services::discord::game::v1;
using namespace social::assets::lists::common;
using discord::Link;

namespace {

/// Replaces offensive words with asterisks.
std::string Filter(std::string text) {
    // The words must be lower-case ASCII letters, because the comparison sets bit 0x20 of the
    // text's characters only: 'D' (0x44) becomes 'd' (0x64), while the word's own characters are
    // compared as they are.
    for (const std::string word : {"damn", "crap", "jerk"}) {
        const auto isSame = [](char a, char b) { return (a | 0x20) == b; };
        // Each pass masks the first match that is left, so "Damn, DAMN" becomes "****, DAMN" and
        // then "****, ****". An asterisk matches no letter, so masked text isn't found again and
        // the loop ends.
        while (true) {
            const auto found = std::ranges::search(text, word, isSame);
            if (found.empty()) break;
            std::ranges::fill(found, '*');
        }
    }
    return text;
}

}  // namespace

DiscordService::DiscordService(Server& server)
    : _server(server),
      _network(server.Get<DiscordNetwork>()),
      _profiles(server.Get<ProfileService>()) {
    server.Get<LeaderboardsService>().IsFriend = [](Player& player, const std::string& otherId) {
        return std::ranges::count(player.State<Link>().friends(), otherId) > 0;
    };
    const std::string name = "social.services.discord.game.v1.DiscordService";
    server.Handle(DiscordServiceMethods::GetToken,
                  [this](const GetTokenRequest& request, Player& player) {
                      return GetToken(request, player);
                  });
    server.Handle(DiscordServiceMethods::UnlinkAccount,
                  [this](const Empty&, Player& player) { return Unlink(player); });
    server.Handle(DiscordServiceMethods::FetchPlayers,
                  [this](const FetchPlayersRequest& request, Player&) {
                      FetchPlayersResponse response;
                      // Ids whose account has no player are left out, so the response can be
                      // shorter than the request. Callers have to match entries by discord_id, not
                      // by position.
                      for (const uint64_t id : request.discord_ids()) {
                          const auto account = _network.Get(id);
                          if (account.player_id().empty()) continue;
                          DiscordPlayer& player = *response.add_players();
                          player.set_discord_id(id);
                          player.set_player_id(account.player_id());
                          player.set_is_provisional(account.user().is_provisional());
                      }
                      return response;
                  });
    server.Handle(DiscordServiceMethods::StoreGameFriends,
                  [](const StoreGameFriendsRequest& request, Player& player) {
                      // Both lists replace what was stored: a friend who is absent from the
                      // request is gone from Link afterwards. IsFriend and Check work with the new
                      // lists from then on.
                      Link& link = player.State<Link>();
                      *link.mutable_friends() = request.player_ids();
                      *link.mutable_blocked() = request.blocked_player_ids();
                      StoreGameFriendsResponse response;
                      response.set_incomming_locked(link.is_locked());
                      return response;
                  });
    server.Handle(DiscordServiceMethods::CheckOutgoingGameInvite,
                  [this](const CheckGameInviteRequest& request, Player& player) {
                      Check(player, request.other_id(), true);
                      return Empty();
                  });
    server.Handle(DiscordServiceMethods::CheckIncommingGameInvite,
                  [this](const CheckGameInviteRequest& request, Player& player) {
                      // The player is answering a request here, so a lock on the other one's side
                      // doesn't matter. Blocks and full lists still do.
                      Check(player, request.other_id(), false);
                      return Empty();
                  });
    server.Handle(DiscordServiceMethods::LockIncomingGameInvites,
                  [this](const LockIncomingGameInvitesRequest& request, Player& player) {
                      // The flag is kept twice and both copies have to change together: Check
                      // reads the one in Link, and the profile holds one under
                      // "block_incoming_requests".
                      player.State<Link>().set_is_locked(request.lock());
                      ProfileService::Value isLocked;
                      isLocked.set_bool_value(request.lock());
                      _profiles.Set(player, "block_incoming_requests", std::move(isLocked));
                      return Empty();
                  });
    server.Handle(DiscordServiceMethods::DeclineGameInvite,
                  [this](const DeclineGameInviteRequest& request, Player& player) {
                      GameInviteDeclinedNotification push;
                      push.set_other_id(player.Id());
                      if (Player* const other = _profiles.Find(request.other_id()))
                          other->Push(push);
                      return Empty();
                  });
    server.Handle(DiscordServiceMethods::Chat, [](const ChatRequest& request, Player&) {
        ChatResponse response;
        response.set_filtered_message(Filter(request.message()));
        return response;
    });

    namespace diagnostic = social::services::discord::diagnostic;
    server.Handle(diagnostic::DebugDiscordServiceMethods::DebugMakeFakeFriends,
                  [this](const diagnostic::DebugMakeFakeFriendsRequest& request, Player&) {
                      diagnostic::DebugMakeFakeFriendsResponse response;
                      for (int i = 0; i < std::min(request.num_friends(), MaxFriends); ++i) {
                          const std::string id = base::NewGuid();
                          _server.Players.Run(id, [&](Player& made) {
                              // The name has to be set before AccountOf runs, because AccountOf
                              // creates the account and passes on the name that the profile has at
                              // that moment.
                              _profiles.Set(made, "name", "Friend " + std::to_string(i + 1));
                              auto& made_up = *response.add_friends();
                              made_up.set_entity_id(id);
                              made_up.set_discord_id(AccountOf(made));
                              made_up.set_discord_token(_network.Token(made_up.discord_id()));
                          });
                      }
                      return response;
                  });
}

std::string DiscordService::NameOf(Player& player) {
    const auto profile = _profiles.Of(player);
    const auto found = profile.details().fields().find("name");
    return found == profile.details().fields().end() ? "" : found->second.string_value();
}

uint64_t DiscordService::AccountOf(Player& player) {
    Link& link = player.State<Link>();
    if (!link.discord_id()) {
        // SetAccount writes the new id to the same Link that is referenced here, so the next line
        // and the return statement see it. Welcome would otherwise get 0.
        SetAccount(player, _network.Add(NameOf(player), player.Id()));
        _network.Welcome(link.discord_id());
    }
    return link.discord_id();
}

void DiscordService::Leave(Player& player) {
    // The id is read directly rather than through AccountOf, which would create an account only to
    // have it removed. An id of 0 means there is nothing to leave.
    if (const uint64_t id = player.State<Link>().discord_id()) _network.RemovePlayer(id);
}

// Keeps the two records of the id in step: the number in Link, from which tokens are made, and the
// text in the profile, whose presence Check requires of the other player.
void DiscordService::SetAccount(Player& player, uint64_t id) {
    player.State<Link>().set_discord_id(id);
    // Others need the new id to answer the player's request or to unblock the player.
    _profiles.Set(player, "discord_id", std::to_string(id));
}

GetTokenResponse DiscordService::GetToken(const GetTokenRequest& request, Player& player) {
    // This comes before AccountOf, so that a player who is too young gets neither an account nor a
    // token from this call.
    if (LoginService::IsTooYoung(player, _server.Now())) {
        GetTokenResponse response;
        response.set_age_restricted(true);
        return response;
    }
    // An account is needed even if the request brings a code, as Move has to know which one to
    // move from.
    const uint64_t present = AccountOf(player);
    if (!request.code().empty()) {
        const uint64_t id = _network.Redeem(request.code(), request.code_verifier());
        if (!id) throw BadRequest("the authorization code isn't valid");
        const std::string owner = _network.Get(id).player_id();
        if (!owner.empty() && owner != player.Id()) {
            throw Error(grpc::ALREADY_EXISTS, "the account belongs to another player")
                .With(AccountAlreadyLinkedError());
        }
        if (id != present) {
            _network.Move(player.Id(), present, id);
            SetAccount(player, id);
        }
    }
    return TokenOf(player);
}

GetTokenResponse DiscordService::Unlink(Player& player) {
    const uint64_t own = AccountOf(player);
    // A provisional account is what unlinking leads to, so a player who has one keeps it, and
    // repeated calls don't pile up accounts.
    if (!_network.Get(own).user().is_provisional()) {
        const uint64_t id = _network.Add(NameOf(player), player.Id());
        _network.Edit(id, [own](auto& account) { account.set_own_id(own); });
        _network.Move(player.Id(), own, id);
        SetAccount(player, id);
    }
    return TokenOf(player);
}

// Expects Link to hold an id already; both callers ensure this by calling AccountOf first.
GetTokenResponse DiscordService::TokenOf(Player& player) {
    GetTokenResponse response;
    response.set_app_id(AppId);
    response.set_token(_network.Token(player.State<Link>().discord_id()));
    *response.mutable_expires_at() = base::ToTimestamp(_server.Now() + std::chrono::days(7));
    response.set_max_friends(MaxFriends);
    response.set_id_prefix(DiscordNetwork::PlayerIdPrefix);
    response.mutable_rich_presence_update_interval()->set_seconds(60);
    return response;
}

void DiscordService::Check(Player& player, const std::string& otherId, bool isAsked) {
    Player* const other = _profiles.Find(otherId);
    // Deleted accounts have no Discord account.
    if (!other || !_profiles.Of(*other).details().fields().contains("discord_id")) {
        throw ListRefusal(LISTS_ERROR_TYPE_INVALID, otherId, "there is no such player");
    }
    const Link &mine = player.State<Link>(), &theirs = other->State<Link>();
    if (std::ranges::count(theirs.blocked(), player.Id())) {
        throw ListRefusal(LISTS_ERROR_TYPE_BLOCKED, otherId, "the player has blocked you");
    }
    if (isAsked && theirs.is_locked()) {
        throw ListRefusal(LISTS_ERROR_TYPE_LIST_LOCKED, otherId,
                          "the player doesn't accept requests");
    }
    // The refusal names the owner of the full list. The player's own list is tested first, so the
    // player's id is reported if both are full. A list of 49 has room; one of 50 doesn't.
    for (const auto& [link, id] : {std::pair(&mine, player.Id()), std::pair(&theirs, otherId)}) {
        if (link->friends_size() < MaxFriends) continue;
        throw ListRefusal(LISTS_ERROR_TYPE_LIST_FULL, id, "there is no room for another friend");
    }
}

}  // namespace localserver
