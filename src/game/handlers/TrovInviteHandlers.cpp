#include "base/Clock.h"
#include "base/MainThread.h"
#include "base/Operators.h"
#include "game/client/ZEK.h"
#include "game/handlers/HandlerFamilies.h"
#include "game/operators/UIMessageOperator.h"
#include "modes/invites/IInvite.h"
#include "modes/lobbies/DuoLobbyManager2.h"
#include "modes/matchmaking/MatchMakingManager.h"
#include "platform/core/Errors.h"
#include "trov/services/duels/game/v1/duels.pb.h"
#include "ui/core/messages/MultiplayerMessages.h"
#include "ui/core/messages/SocialMessages.h"
#include "ui/core/strings/SocialStrings.h"

namespace game {
namespace {

using modes::DuoLobbyManager2, modes::IInvitesManager;

constexpr base::Ticks LeaveTimeout = std::chrono::seconds(3);

/// Returns the lobby's id, which is either in the response itself or in its data.
std::string LobbyOf(const modes::InviteResponse& reply) {
    if (!reply.LobbyID.empty() || !reply.Data) return reply.LobbyID;
    using Accepted = trov::services::duels::game::v1::DuelInviteAcceptedData;
    const auto data = zek::assets::proto2any::common::TryUnpack<Accepted>(*reply.Data);
    return data ? data->lobby_i_d() : "";
}

/// Leaves the lobby and waits until the client has noticed it, but no longer than `LeaveTimeout`.
base::Task<> LeaveLobby(std::string lobbyId) {
    auto& lobbies = ManagerOf<DuoLobbyManager2>();
    co_await lobbies.LeaveLobby(lobbyId);
    const base::Ticks end = base::Clock::Uptime() + LeaveTimeout;
    co_await base::WaitUntil([&lobbies, lobbyId, end] {
        const auto lobby = lobbies.CurrentLobby();
        return !lobby || lobby->LobbyID() != lobbyId || base::Clock::Uptime() >= end;
    });
}

base::Task<> OnRespondToInvite(ui::TrovRespondToInvite message) {
    const auto root = ZEK::CurrentRoot();  // keeps the client alive until the end of the coroutine
    auto& invites = ManagerOf<IInvitesManager>();
    if (!message.Accept) co_return co_await invites.RejectInvite(message.Invite);
    co_await ManagerOf<modes::MatchMakingManager>().Cancel();
    const std::string lobbyId = LobbyOf(co_await invites.AcceptInvite(message.Invite));
    if (lobbyId.empty()) {
        throw modes::InviteException("accepted duel invite carried no lobby");
    }
    auto& lobbies = ManagerOf<DuoLobbyManager2>();
    const auto current = lobbies.CurrentLobby();
    if (current && current->LobbyID() != lobbyId) co_await LeaveLobby(current->LobbyID());
    try {
        co_await lobbies.Connect(lobbyId);
    } catch (const platform::RpcException& error) {
        if (error.Code() == grpc::NOT_FOUND) {
            // The sender left the lobby before the player responded.
            throw modes::InviteExpiredException("the lobby of the duel invite no longer exists");
        }
        // The client converts only the errors of unary calls by itself.
        std::rethrow_exception(root->ConvertException(std::current_exception()));
    }
}

/// Creates a lobby and invites a player to a duel. If the invite can't be sent, leaves the lobby
/// again. If that player is already waiting for this one, accepts their invite instead. Otherwise
/// both would wait, each in their own lobby.
base::Task<> OnSendDuelInvite(ui::TrovSendDuelInvite message) {
    const auto root = ZEK::CurrentRoot();
    const modes::Invites received =
        co_await base::FirstAsync(ManagerOf<IInvitesManager>().ReceivedInvitesAsObservable());
    for (const modes::InvitePtr& invite : received) {
        if (invite->From() != message.ToPlayerID || invite->State() != modes::InviteState::Pending)
            continue;
        co_return co_await OnRespondToInvite({invite, true});
    }
    auto& lobbies = ManagerOf<DuoLobbyManager2>();
    const auto lobby = co_await lobbies.CreateOrJoinLobby(message.ToPlayerID, "");
    if (!lobby) throw modes::InviteException("failed to create a lobby for the duel invite");
    // The new lobby changes the presence status, too. Wait for that, so that it doesn't replace
    // ours.
    co_await base::NextFrame();
    co_await base::NextFrame();
    co_await UIMessageOperator::Process(
        ui::TrovSetPresenceMessage(ui::PresenceStrings::DuelPresenceText));
    const auto sent = ManagerOf<IInvitesManager>().SendInvite(message.ToPlayerID, message.Message);
    co_await sent.Ended();
    const bool isSent = !sent.Error() && sent.Get();
    if (!isSent) co_await LeaveLobby(lobby->LobbyID());
    if (!sent.Get()) throw modes::InviteException("the player can't be invited");
}

}  // namespace

void TrovInviteHandlers(Operator& registry) {
    registry.On<ui::TrovRespondToInvite>(OnRespondToInvite);
    registry.On<ui::TrovSendDuelInvite>(OnSendDuelInvite);
}

}  // namespace game
