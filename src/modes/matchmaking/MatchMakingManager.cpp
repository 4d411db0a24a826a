/*
 * Runs the player's search for an opponent on the server and sorts the pushes that answer it. A
 * start or a cancel first ends the previous search locally in GiveUp and then talks to the server
 * under one semaphore. _search numbers the searches: a coroutine keeps its number and compares it
 * after waiting, to notice that it has been replaced. Pushes come through _feed to TakeMatch,
 * which uses _endedTickets and _hasGivenUp to decide whether a match is published or turned down.
 */
#include "modes/matchmaking/MatchMakingManager.h"

#include "modes/lobbies/DuoLobbyManager2.h"
#include "modes/relay/FerroxManager.h"
#include "multiplayer/services/matchmaking/game/matchmaking.pb.h"
#include "platform/core/Errors.h"
#include "platform/core/Root.h"
#include "zek/assets/proto2any/common/any.pb.h"

namespace modes {

using namespace multiplayer::services::matchmaking::game;
using platform::LogLevel;

// After these codes the server may or may not have handled the call. Other RPC codes count as its
// answer.
static bool IsConnectionLost(const base::Exception& error) {
    const auto* const rpc = dynamic_cast<const platform::RpcException*>(&error);
    return rpc && (rpc->Code() == grpc::UNAVAILABLE || rpc->Code() == grpc::DEADLINE_EXCEEDED ||
                   rpc->Code() == grpc::CANCELLED);
}

MatchMakingManager::MatchMakingManager(platform::Root& root)
    : Manager(root, "matchmaking"), _client{root.CallInvoker()} {}

void MatchMakingManager::Init() {
    _gameModes.emplace(*this);
    _feed.Follow<JoinLobbyNotification>([this](const JoinLobbyNotification& push) {
        Logger().Logf(LogLevel::Info,
                      "Received JoinLobbyNotification to lobbyId: {0} for TicketId: {1}",
                      push.lobby_id(), push.ticket_id());
        if (TakeMatch(push.ticket_id())) {
            _matchFound.OnNext(push);
        } else {
            Decline(push);
        }
    });
    _feed.Follow<BotMatchNotification>([this](const BotMatchNotification& push) {
        Logger().Logf(LogLevel::Info, "Received BotMatchNotification for TicketId: {0}",
                      push.ticket_id());
        // A bot match that isn't taken is dropped without telling the server.
        if (TakeMatch(push.ticket_id())) _botMatch.OnNext(push);
    });
}

base::Task<> MatchMakingManager::Shut() {
    const auto hold = Hold();
    // Take the ticket before the feed ends, because the feed's callback empties _ticket and an
    // empty ticket sends no cancel.
    const auto cancelled = CancelTicket(GiveUp());
    _feed.End();
    co_await cancelled.Ended();
}

base::Task<> MatchMakingManager::OnLogin() {
    _feed.Begin();
    co_return;
}

base::Task<> MatchMakingManager::OnLogout() {
    _feed.End();
    co_return;
}

/// The player has only one search at a time, so the match belongs to it whichever ticket the server
/// names, unless that ticket has already ended.
bool MatchMakingManager::TakeMatch(const std::string& ticket) {
    // The insert checks and records in one step, even if the player has given up. An empty ticket
    // can't be looked up, so _hasGivenUp alone decides.
    const bool isNew = ticket.empty() || _endedTickets.insert(ticket).second;
    if (!isNew || _hasGivenUp) return false;
    _ticket.SetValue("");
    return true;
}

/// Ends the match's lobby, so that the opponent doesn't wait for a player who won't come.
void MatchMakingManager::Decline(const JoinLobbyNotification& match) {
    auto* const lobbies = Root().GetManagerOfType<DuoLobbyManager2>();
    if (!lobbies) return;
    base::FireAndForget(lobbies->DestroyLobby(match.lobby_id()),
                        [hold = Hold(), this](const std::exception_ptr& error) {
                            Logger().Logf(LogLevel::Warn, "Failed to decline a match: {0}", error);
                        });
}

// Not a coroutine: the messages are packed before it returns, so the caller's pointers needn't
// outlive the call. A null message leaves its field unset.
base::Task<std::string> MatchMakingManager::Start(
    std::string gameMode, const google::protobuf::Message* playerData,
    const google::protobuf::Message* rating, const google::protobuf::Message* playerPrivateData) {
    using zek::assets::proto2any::common::Pack;
    StartRequest request;
    request.set_game_mode(std::move(gameMode));
    if (playerData) *request.mutable_player_data() = Pack(*playerData);
    if (rating) *request.mutable_custom_mmr() = Pack(*rating);
    if (playerPrivateData) *request.mutable_player_private_data() = Pack(*playerPrivateData);
    return Start(std::move(request));
}

base::Task<std::string> MatchMakingManager::Start(StartRequest request) {
    const auto hold = Hold();
    const std::string lastTicket = GiveUp();
    const int search = _search;
    // Must follow GiveUp, which sets the flag; otherwise this search's own match would be
    // declined.
    _hasGivenUp = false;
    try {
        co_return co_await Search(std::move(request), lastTicket, search);
    } catch (...) {
        // If only the reply was lost, the server may still find a match. It is then declined.
        if (search == _search) _hasGivenUp = true;
        throw;
    }
}

base::Task<std::string> MatchMakingManager::Search(StartRequest request, std::string lastTicket,
                                                   int search) {
    // Held until this search has its reply, so a replaced search can still cancel its own ticket
    // before the next one starts. If cancelling the last ticket fails for lack of a connection, no
    // new search is requested.
    const auto permit = co_await _oneAtATime.Acquire();
    co_await CancelTicket(std::move(lastTicket));
    if (search != _search) throw base::CancelledError();
    const auto* const relay = Root().GetManagerOfType<FerroxManager>();
    const std::string version = relay ? relay->AppVersion() : "";
    request.set_app_version(version.empty() ? "1.0" : version);
    const auto response = _client.Start(std::move(request)).Response();
    // A match can arrive before this reply. TakeMatch has then recorded the ticket, and publishing
    // it now would show a search that is already over.
    co_await _feed.Ask(response, [this, search](const StartMatchMakingResponse& reply) {
        // The search may have ended before this reply.
        const bool isOn = search == _search && !_endedTickets.contains(reply.ticket_id());
        if (isOn) _ticket.SetValue(reply.ticket_id());
    });
    const std::string ticket = response.Get().ticket_id();
    if (search == _search) co_return ticket;
    // Recorded so that a match for this ticket is declined even while a newer search is on.
    _endedTickets.insert(ticket);
    // Ended() doesn't throw if the call fails, so the caller still gets the CancelledError.
    co_await CancelTicket(ticket).Ended();
    throw base::CancelledError();
}

std::string MatchMakingManager::GiveUp() {
    ++_search;
    _hasGivenUp = true;
    const std::string ticket = _ticket.Value();
    // No ticket is known while a start is awaiting its reply. Search then sees the new number and
    // cancels the ticket itself.
    if (ticket.empty()) return "";
    _endedTickets.insert(ticket);
    _ticket.SetValue("");
    return ticket;
}

base::Task<> MatchMakingManager::Cancel() {
    const auto hold = Hold();
    const std::string ticket = GiveUp();
    // Waits for a search that is still starting, so the task doesn't complete before that search
    // has dealt with its ticket.
    const auto permit = co_await _oneAtATime.Acquire();
    const auto cancelled = CancelTicket(ticket);
    co_await cancelled.Ended();
    if (!cancelled.Error()) co_return;
    Logger().Logf(LogLevel::Warn, "Failed to cancel the search: {0}", cancelled.Error());
}

base::Task<> MatchMakingManager::CancelTicket(std::string ticket) {
    const auto hold = Hold();
    if (ticket.empty()) co_return;
    CancelMatchMakingRequest request;
    request.set_ticket_id(ticket);
    try {
        co_await _client.Cancel(std::move(request));
    } catch (const base::Exception& error) {
        // If the server refuses, it no longer knows the ticket.
        if (IsConnectionLost(error)) throw;
        Logger().Logf(LogLevel::Warn, "Failed to cancel ticket {0}: {1}", ticket, error);
    }
}

}  // namespace modes
