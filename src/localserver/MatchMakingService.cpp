/*
 * Keeps the open searches as tickets and turns each one into a lobby with another player, a lobby
 * with the computer or a bot match. A search lives both in the ticket map and in the player's
 * saved state; the map serves the running server and the saved copy lets the constructor pick the
 * search up again after a restart. Timers carry only a ticket id and look the ticket up when they
 * fire, so a search that was canceled, replaced or matched in the meantime simply isn't found. The
 * constructor also starts the yearly renewal of game modes, which then reschedules itself.
 */
#include "localserver/MatchMakingService.h"

#include <algorithm>

#include "base/Guid.h"
#include "events/assets/leaderboards/client/leaderboards.pb.h"
#include "localserver/AssetsService.h"
#include "localserver/DuelSetups.h"
#include "localserver/LeaderboardsService.h"
#include "localserver/ListsService.h"
#include "localserver/LobbiesService.h"
#include "localserver/MissionMessages.h"
#include "localserver/NotificationsService.h"
#include "localserver/Server.h"
#include "localserver/matches.pb.h"
#include "multiplayer/assets/matchmaking/common/matchmaking.pb.h"
#include "multiplayer/services/matchmaking/diagnostic/matchmaking_diagnostic.methods.h"
#include "multiplayer/services/matchmaking/game/matchmaking.methods.h"
#include "social/assets/lists/common/lists.pb.h"
#include "zek/assets/profile/common/playerprofile.pb.h"

namespace localserver {

using namespace std::chrono_literals;
using events::assets::leaderboards::client::Leaderboard;
using namespace multiplayer::assets::matchmaking::common;
using namespace multiplayer::services::matchmaking::diagnostic;
using namespace multiplayer::services::matchmaking::game;
using namespace trov::services::duels::game::v1;

// The wait before the first attempt to find an opponent. If others are connected but none fits,
// the computer steps in after 3 + 15 = 18 seconds.
static constexpr base::Ticks SearchTime = 3s;
/// How much longer players wait for a human opponent if others are connected, before they get the
/// computer.
static constexpr base::Ticks TimeForOthers = 15s;
/// A search that started longer ago than this when the server restarts isn't continued, because the
/// player has probably quit since.
static constexpr base::Ticks LongestRestart = 1min;
/// How long a game mode that has ended shows its final ranking, before it gets its next dates.
static constexpr base::Ticks TimeForResults = std::chrono::weeks(4);

// Data that is absent or of another type becomes an empty PlayerData, so callers need no case for
// it.
static PlayerData DataOf(const StartMatchMakingRequest& search) {
    return UnpackAny<PlayerData>(search.player_data()).value_or(PlayerData());
}

/// Returns the data of a lobby with this host.
static LobbiesService::Lobby LobbyFor(const std::string& hostID,
                                      const StartMatchMakingRequest& search, const GameMode& mode) {
    // Only the host's side is filled in here; the callers add the guest before they open the
    // lobby.
    LobbiesService::Lobby lobby;
    lobby.mutable_info()->set_app_version(search.app_version());
    lobby.mutable_info()->set_game_mode(mode.id());
    *lobby.mutable_info()->mutable_game_mode_data() = PackAny(mode);
    lobby.mutable_host()->set_player_i_d(hostID);
    *lobby.mutable_host()->mutable_player_data() = search.player_data();
    *lobby.mutable_host_private_data() = search.player_private_data();
    return lobby;
}

MatchMakingService::MatchMakingService(Server& server)
    : _server(server),
      _assets(server.Get<AssetsService>()),
      _notifications(server.Get<NotificationsService>()),
      _lobbies(server.Get<LobbiesService>()),
      _duels(server.Get<DuelSetups>()),
      _lists(server.Get<ListsService>()) {
    server.Handle(MatchMakingServiceMethods::Start,
                  [this](const StartMatchMakingRequest& request, Player& player) {
                      StartMatchMakingResponse response;
                      response.set_ticket_id(Start(player, request));
                      return response;
                  });
    server.Handle(MatchMakingServiceMethods::Cancel,
                  [this](const CancelMatchMakingRequest& request, Player& player) {
                      const auto ticket = _tickets.find(request.ticket_id());
                      // A ticket of another player gets the same answer as an unknown one, so
                      // players can cancel only their own searches.
                      if (ticket == _tickets.end() || ticket->second.PlayerID != player.Id()) {
                          throw BadRequest("there is no such ticket");
                      }
                      // This also clears the saved search, so a restart doesn't bring it back.
                      // Timers that are still pending find no ticket and do nothing.
                      End(ticket);
                      CancelMatchMakingResponse response;
                      response.set_success(true);
                      return response;
                  });
    server.Handle(MatchMakingDiagnosticServiceMethods::InvokeMatchMaker,
                  [this](const InvokeMatchMakerRequest& request, Player&) {
                      InvokeMatchMakerResponse response;
                      response.set_number_of_matches(MatchAll(request.game_mode()));
                      return response;
                  });
    for (const auto& [id, mode] : _assets.All<GameMode>()) {
        // SetDates calculates from the end time, so modes without one are left out.
        if (mode->has_end_time()) SetDates(id);
    }
    for (const std::string& id : server.Players.Ids()) {
        server.Players.Run(id, [this](Player& player) { Resume(player); });
    }
}

// Runs once for each mode with an end at startup, and then again whenever the renewal time that it
// scheduled itself is reached.
void MatchMakingService::SetDates(const std::string& modeID) {
    const auto mode = _assets.Find<GameMode>(modeID);
    const base::UtcTime now = _server.Now();
    base::UtcTime renewal = base::ToUtcTime(mode->end_time()) + TimeForResults;
    if (renewal <= now) {
        // The division drops the started year and the 1 adds it back, so the new renewal is always
        // later than now. For a year of 52 weeks and a mode that ended 60 weeks ago, renewal was
        // 56 weeks ago: 56 / 52 + 1 = 2 years, which puts the next renewal 108 weeks after the
        // original end.
        const base::Ticks shift =
            ((now - renewal) / LeaderboardsService::Year + 1) * LeaderboardsService::Year;
        const auto move = [shift](google::protobuf::Timestamp& time) {
            time = base::ToTimestamp(base::ToUtcTime(time) + shift);
        };
        _assets.Change<GameMode>(modeID, [&move](GameMode& moved) {
            if (moved.has_start_time()) move(*moved.mutable_start_time());
            move(*moved.mutable_end_time());
        });
        _assets.Change<Leaderboard>(mode->leaderboard_id(), [&](Leaderboard& moved) {
            // A leaderboard whose end still lies ahead keeps its date.
            if (moved.has_end_date() && base::ToUtcTime(moved.end_date()) <= now) {
                move(*moved.mutable_end_date());
            }
        });
        // Without this, the next call would be scheduled for a time that has already passed.
        renewal += shift;
    }
    _assets.ChangeAt(renewal, [this, modeID] { SetDates(modeID); });
}

// The map is ordered by ticket id, so finding a player takes a scan. The result is the end
// iterator if the player isn't searching.
MatchMakingService::Tickets::iterator MatchMakingService::TicketOf(const std::string& playerID) {
    return std::ranges::find_if(_tickets,
                                [&](const auto& each) { return each.second.PlayerID == playerID; });
}

std::string MatchMakingService::Start(Player& player, const StartRequest& request) {
    // Checked before the earlier search ends, so a request for an unknown mode leaves that search
    // running.
    if (!_assets.Find<GameMode>(request.game_mode())) throw BadRequest("there is no such mode");
    _duels.Check({player.Id(), DataOf(request).lobby_setup()});
    const auto last = TicketOf(player.Id());
    // Keeps it at one ticket per player. It has to come before the new search is saved, because
    // End clears the player's saved search.
    if (last != _tickets.end()) End(last);

    const std::string id = base::NewGuid();
    _tickets[id] = {player.Id(), request};
    auto& saved = player.State<SavedSearch>();
    saved.set_ticket_id(id);
    *saved.mutable_request() = request;
    *saved.mutable_started_at() = base::ToTimestamp(_server.Now());
    // MeetSomebody also returns false if the ticket is gone or the player is disconnected. The
    // steps after it cope with that, because MeetComputer checks for the ticket again.
    _server.Players.After(SearchTime, player.Id(), [this, id](Player& searching) {
        if (MeetSomebody(id)) return;
        if (!_notifications.IsOtherConnected(searching.Id())) return MeetComputer(id);
        FinishLater(id, searching.Id());
    });
    return id;
}

void MatchMakingService::Resume(Player& player) {
    const auto& saved = player.State<SavedSearch>();
    // A player without a saved search has an empty start time, which reads as 1970, so this check
    // turns them away too.
    if (_server.Now() > base::ToUtcTime(saved.started_at()) + LongestRestart) return;
    if (!_assets.Find<GameMode>(saved.request().game_mode())) return;
    // The ticket keeps its id, so the client can still cancel with it and recognize it in the
    // notification. The start time isn't renewed, so a further restart still counts from the
    // original start.
    _tickets[saved.ticket_id()] = {player.Id(), saved.request()};
    FinishLater(saved.ticket_id(), player.Id());
}

void MatchMakingService::FinishLater(const std::string& ticketID, const std::string& playerID) {
    _server.Players.After(TimeForOthers, playerID, [this, ticketID](Player&) {
        if (!MeetSomebody(ticketID)) MeetComputer(ticketID);
    });
}

// The iterator must point to a ticket. Extracting it leaves iterators to other tickets valid,
// which MeetSomebody relies on when it ends two in a row.
MatchMakingService::Ticket MatchMakingService::End(Tickets::iterator ticket) {
    _server.Players.Find(ticket->second.PlayerID)->State<SavedSearch>().Clear();
    return std::move(_tickets.extract(ticket).mapped());
}

bool MatchMakingService::MeetSomebody(const std::string& ticketID) {
    const auto mine = _tickets.find(ticketID);
    if (mine == _tickets.end()) return false;
    const Ticket& ticket = mine->second;
    // A disconnected player isn't paired with a human, but the search stays open and can still end
    // with the computer.
    if (!_notifications.IsConnected(ticket.PlayerID)) return false;
    // Takes the first fit in the order of ticket ids, which are random, so a longer wait gives no
    // priority.
    const auto found = std::ranges::find_if(_tickets, [&](const auto& each) {
        const Ticket& other = each.second;
        return each.first != ticketID && other.Search.game_mode() == ticket.Search.game_mode() &&
               other.Search.app_version() == ticket.Search.app_version() &&
               _notifications.IsConnected(other.PlayerID);
    });
    if (found == _tickets.end()) return false;
    // Meet gets references into the map, so both tickets may end only after it.
    Meet(ticketID, ticket, found->first, found->second);
    End(found);
    End(mine);
    return true;
}

int32_t MatchMakingService::MatchAll(const std::string& mode) {
    // The ids are copied first because MeetSomebody removes tickets. The partner's id then finds
    // no ticket and isn't counted, so four connected players with the same app version give 2
    // matches.
    std::vector<std::string> ids;
    for (const auto& [id, ticket] : _tickets) {
        if (ticket.Search.game_mode() == mode) ids.push_back(id);
    }
    return static_cast<int32_t>(
        std::ranges::count_if(ids, [this](const std::string& id) { return MeetSomebody(id); }));
}

// The first ticket's player becomes the host and the other one the guest.
void MatchMakingService::Meet(const std::string& ticketID, const Ticket& one,
                              const std::string& otherID, const Ticket& other) {
    LobbiesService::Lobby lobby =
        LobbyFor(one.PlayerID, one.Search, *_assets.Find<GameMode>(one.Search.game_mode()));
    lobby.mutable_guest()->set_player_i_d(other.PlayerID);
    *lobby.mutable_guest()->mutable_player_data() = other.Search.player_data();
    *lobby.mutable_guest_private_data() = other.Search.player_private_data();

    JoinLobbyNotification found;
    found.set_lobby_id(_lobbies.Open(std::move(lobby)));
    // Both players get the same lobby id, but each with their own ticket id, so that is replaced
    // before each push.
    const auto tell = [&](const std::string& ticket, const std::string& id,
                          const std::string& opponent) {
        Player& player = *_server.Players.Find(id);
        found.set_ticket_id(ticket);
        player.Push(found);
        _lists.Add(player, social::assets::lists::common::LIST_TYPE_RECENT_PLAYERS, opponent);
    };
    tell(ticketID, one.PlayerID, other.PlayerID);
    tell(otherID, other.PlayerID, one.PlayerID);
}

/// Returns one of the fictional players in the config data, if there are any.
std::string MatchMakingService::SomebodyToPlay() {
    const auto others = _assets.All<zek::assets::profile::common::PlayerProfile>();
    // This also protects the range below, whose upper bound is inclusive: with no profiles, size()
    // - 1 would wrap around to a huge number.
    if (others.empty()) return "computer";
    std::uniform_int_distribution<size_t> any(0, others.size() - 1);
    return std::next(others.begin(), any(_random))->first;
}

void MatchMakingService::MeetComputer(const std::string& ticketID) {
    const auto search = _tickets.find(ticketID);
    if (search == _tickets.end()) return;  // the player has canceled the search
    // The ticket is moved out of the map, so it stays usable below although the search is over.
    const Ticket ticket = End(search);
    const auto mode = _assets.Find<GameMode>(ticket.Search.game_mode());
    Player& player = *_server.Players.Find(ticket.PlayerID);
    const std::string opponent = SomebodyToPlay();
    // The fallback name "computer" has no profile, so it doesn't get into the list of recent
    // players.
    if (_assets.Find<zek::assets::profile::common::PlayerProfile>(opponent)) {
        _lists.Add(player, social::assets::lists::common::LIST_TYPE_RECENT_PLAYERS, opponent);
    }
    // In this mode the opponent joins a lobby as its guest. In the others there is no lobby, and
    // the player gets the complete setup of the match in one notification.
    if (mode->team_select_mode() == TEAM_SELECT_MODE_FREE) {
        LobbiesService::Lobby lobby = LobbyFor(ticket.PlayerID, ticket.Search, *mode);
        lobby.mutable_guest()->set_player_i_d(opponent);
        JoinLobbyNotification found;
        found.set_ticket_id(ticketID);
        found.set_lobby_id(_lobbies.Open(std::move(lobby)));
        _lobbies.PlayGuest(found.lobby_id());
        return player.Push(found);
    }
    const PlayerData data = DataOf(ticket.Search);
    const auto pings = UnpackAny<PlayerPrivateData>(ticket.Search.player_private_data())
                           .value_or(PlayerPrivateData());
    // The order matters: the duel setup is made from the two setups and the opponent's id, which
    // are read back from this message.
    BotSetup match;
    *match.mutable_player_setup() = data.lobby_setup();
    *match.mutable_bot_setup() = _duels.HeroesAgainst(data.lobby_setup(), mode.get());
    match.set_bot_entity_i_d(opponent);
    *match.mutable_duel_setup() = _duels.Make({ticket.PlayerID, match.player_setup()},
                                              {match.bot_entity_i_d(), match.bot_setup(), true},
                                              DuelSetups::PickRegion(pings, pings), mode.get());
    BotMatchNotification found;
    found.set_ticket_id(ticketID);
    *found.mutable_game_setup() = PackAny(match);
    player.Push(found);
}

}  // namespace localserver
