#include "modes/matchmaking/MatchMakingManager.h"

#include "modes/relay/FerroxManager.h"
#include "multiplayer/services/matchmaking/game/matchmaking.pb.h"
#include "platform/core/Errors.h"
#include "platform/core/Root.h"
#include "zek/assets/proto2any/common/any.pb.h"

namespace modes {

using namespace multiplayer::services::matchmaking::game;
using platform::LogLevel;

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
        OnTicketEnded(push.ticket_id());
        _matchFound.OnNext(push);
    });
    _feed.Follow<BotMatchNotification>([this](const BotMatchNotification& push) {
        Logger().Logf(LogLevel::Info, "Received BotMatchNotification for TicketId: {0}",
                      push.ticket_id());
        OnTicketEnded(push.ticket_id());
        _botMatch.OnNext(push);
    });
}

base::Task<> MatchMakingManager::Shut() {
    const auto hold = Hold();
    const auto cancelled = CancelTicket();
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

/// The server means the player's one search, whichever ticket it names.
void MatchMakingManager::OnTicketEnded(const std::string& ticket) {
    _endedTickets.insert(ticket);
    _ticket.SetValue("");
}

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
    const auto permit = co_await _oneAtATime.Acquire();
    co_await CancelTicket();
    const auto* const relay = Root().GetManagerOfType<FerroxManager>();
    const std::string version = relay ? relay->AppVersion() : "";
    request.set_app_version(version.empty() ? "1.0" : version);
    _endedTickets.clear();
    const auto response = _client.Start(std::move(request)).Response();
    co_await _feed.Ask(response, [this](const StartMatchMakingResponse& reply) {
        // Its end may have come first.
        if (!_endedTickets.contains(reply.ticket_id())) _ticket.SetValue(reply.ticket_id());
    });
    co_return response.Get().ticket_id();
}

base::Task<> MatchMakingManager::Cancel() {
    const auto hold = Hold();
    const auto permit = co_await _oneAtATime.Acquire();
    co_await CancelTicket();
}

base::Task<> MatchMakingManager::CancelTicket() {
    const auto hold = Hold();
    const std::string ticket = _ticket.Value();
    if (ticket.empty()) co_return;
    CancelMatchMakingRequest request;
    request.set_ticket_id(ticket);
    try {
        co_await _client.Cancel(std::move(request));
    } catch (const base::Exception& error) {
        // A server that refuses has forgotten the ticket.
        if (IsConnectionLost(error)) throw;
        Logger().Logf(LogLevel::Warn, "Failed to cancel ticket {0}: {1}", ticket, error);
    }
    if (_ticket.Value() == ticket) _ticket.SetValue("");
}

}  // namespace modes
