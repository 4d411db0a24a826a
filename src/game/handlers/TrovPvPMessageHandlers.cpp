#include "base/CompositeFormat.h"
#include "engine/device/Log.h"
#include "game/client/ZEK.h"
#include "game/fight/MultiplayerHandlers.h"
#include "game/handlers/HandlerFamilies.h"
#include "game/operators/Operator.h"
#include "modes/duels/DuelsManager.h"
#include "modes/lobbies/DuoLobbyManager2.h"
#include "modes/matchmaking/MatchMakingManager.h"
#include "modes/relay/FerroxManager.h"
#include "multiplayer/assets/mmr/common/simple.pb.h"
#include "platform/core/Errors.h"
#include "ui/core/messages/MultiplayerMessages.h"
#include "ui/core/strings/SocialStrings.h"
#include "ui/modals/ModalUtils.h"

namespace game {
namespace {

using modes::DuelsManager, modes::FerroxManager, modes::MatchMakingManager;

double PowerOf(const heroes::ICharacterPtr& hero) { return hero ? hero->PowerLevel() : 0; }

/// Measures the latencies of the relay's regions. The task ends when that is done or has been given
/// up.
base::Task<> AskRelay() {
    const base::TaskCompletionSource<> told;
    MultiplayerManager::Instance().Connect(
        std::make_shared<PingMultiplayerHandler>([told] { told.SetResult(); }));
    return told.Task();
}

/// Returns true if the latencies of the relay's regions are known. If necessary, measures them
/// first, with a notice for the player unless `silent` is true.
base::Task<bool> MeasurePing(bool silent) {
    const auto isMeasured = [] {
        return ZEK::CurrentRoot() && ManagerOf<FerroxManager>().Regions().has_value();
    };
    if (isMeasured()) co_return true;
    const std::string player = LocalPlayerId();
    const base::Task<> measured = AskRelay();
    ui::ModalUtils::Question notice;
    if (!silent) {
        // Wait a moment, so that the notice doesn't only flash.
        co_await base::WhenAny(measured, base::Delay(std::chrono::milliseconds(300)));
        if (!measured.IsDone()) {
            notice = ui::ModalUtils::Blocker("ID_COMMON_PVP_BASE_NETWORK_TITLE",
                                             "ID_COMMON_PVP_BASE_NETWORK_DESC");
        }
    }
    co_await measured.Ended();
    notice.Close();
    if (LocalPlayerId() != player) throw base::CancelledError("the player has logged out");
    co_return isMeasured();
}

base::Task<> OnStartMatchMaking(ui::StartMatchMakingMessage message) {
    if (message.Mode.empty()) {
        engine::Log::Error("OnStartMatchMaking: no game mode, ignoring");
        co_return;
    }
    if (!co_await MeasurePing(false)) throw MultiplayerPingException();
    const auto data =
        DuelsManager::CreatePlayerDataForMatchMaking(message.MainCharacter, message.BenchCharacter);
    multiplayer::assets::mmr::common::SimpleRating rating;
    rating.set_rating(PowerOf(message.MainCharacter) + PowerOf(message.BenchCharacter));
    const auto pings = ManagerOf<DuelsManager>().GetDuelsPrivateData();
    const std::string ticket = co_await ManagerOf<MatchMakingManager>().Start(
        message.Mode, &data, &rating, pings ? &*pings : nullptr);
    if (ticket.empty()) throw base::InvalidOperationError("The server didn't start the search");
    engine::Log::Information("OnStartMatchMaking ticketID " + ticket);
}

/// Doesn't wait for the server, so that the player can continue immediately.
void OnCancelMatchMaking(const ui::CancelMatchMakingMessage&) {
    base::FireAndForget(ManagerOf<MatchMakingManager>().Cancel());
}

base::Task<> OnJoinLobby(ui::JoinLobbyMessage message) {
    try {
        co_await ManagerOf<modes::DuoLobbyManager2>().Connect(message.LobbyID);
    } catch (const platform::RpcException& error) {
        if (error.Code() != grpc::NOT_FOUND) throw;
        // The device was suspended during the search, and the lobby has expired in the meantime.
        using namespace ui::DuelsStrings;
        ui::ModalUtils::Inform(ConnectionLostTitle, ConnectionLostTimeoutDescription);
    }
}

base::Task<> OnSetDuelReady(ui::SetDuelReadyMessage message) {
    return ManagerOf<DuelsManager>().SetLobbyPlayerReady(message.Ready);
}

base::Task<> OnSetDuelTeam(ui::SetDuelTeamMessage message) {
    return ManagerOf<DuelsManager>().SetLobbyPlayerTeam(message.MainCharacter,
                                                        message.BenchCharacter);
}

base::Task<> OnGetMultiplayerToken(ui::GetMultiplayerTokenMessage message) {
    const std::string token = co_await ManagerOf<FerroxManager>().GetMultiplayerToken();
    if (message.OnSuccess) message.OnSuccess(token);
}

base::Task<> OnMeasurePing(ui::MultiplayerMeasurePingMessage message) {
    const bool succeeded = co_await MeasurePing(message.Silent);
    if (message.OnComplete) message.OnComplete(succeeded);
    if (!succeeded && !message.Silent) throw MultiplayerPingException();
}

}  // namespace

void TrovPvPMessageHandlers(Operator& registry) {
    registry.On<ui::StartMatchMakingMessage>(OnStartMatchMaking);
    registry.On<ui::CancelMatchMakingMessage>(OnCancelMatchMaking);
    registry.On<ui::JoinLobbyMessage>(OnJoinLobby);
    registry.On<ui::SetDuelReadyMessage>(OnSetDuelReady);
    registry.On<ui::SetDuelTeamMessage>(OnSetDuelTeam);
    // The relay connection may need these while another message is being handled.
    registry.On<ui::GetMultiplayerTokenMessage>(OnGetMultiplayerToken, {.BesideQueue = true});
    registry.On<ui::MultiplayerMeasurePingMessage>(OnMeasurePing, {.BesideQueue = true});
}

}  // namespace game
