#include "base/CompositeFormat.h"
#include "engine/device/Log.h"
#include "game/fight/MultiplayerHandlers.h"
#include "game/operators/ErrorOperator.h"
#include "game/operators/HandlerFamilies.h"
#include "game/operators/Operator.h"
#include "game/platform/ZEK.h"
#include "modes/duels/DuelsManager.h"
#include "modes/lobbies/DuoLobbyManager2.h"
#include "modes/matchmaking/MatchMakingManager.h"
#include "modes/relay/FerroxManager.h"
#include "multiplayer/assets/mmr/common/simple.pb.h"
#include "ui/core/messages/MultiplayerMessages.h"
#include "ui/modals/ModalUtils.h"

namespace game {
namespace {

using modes::DuelsManager, modes::FerroxManager, modes::MatchMakingManager;

double PowerOf(const heroes::ICharacterPtr& hero) { return hero ? hero->PowerLevel() : 0; }

/// The search needs to know how far away the relay's regions are.
void MeasureFirst(const ui::StartMatchMakingMessage& message) {
    ui::GameUIManager::SendUIMessage(ui::MultiplayerMeasurePingMessage([message](bool succeeded) {
        if (succeeded) return ui::GameUIManager::SendUIMessage(message);
        engine::Log::Error("Ping measurement failed, aborting matchmaking");
    }));
}

base::Task<> OnStartMatchMaking(ui::StartMatchMakingMessage message) {
    if (message.Mode.empty()) {
        engine::Log::Error("OnStartMatchMaking: no game mode, ignoring");
        co_return;
    }
    if (!ManagerOf<FerroxManager>().Regions()) co_return MeasureFirst(message);
    const auto player =
        DuelsManager::CreatePlayerDataForMatchMaking(message.MainCharacter, message.BenchCharacter);
    multiplayer::assets::mmr::common::SimpleRating rating;
    rating.set_rating(PowerOf(message.MainCharacter) + PowerOf(message.BenchCharacter));
    const auto pings = ManagerOf<DuelsManager>().GetDuelsPrivateData();
    const std::string ticket = co_await ManagerOf<MatchMakingManager>().Start(
        message.Mode, &player, &rating, pings ? &*pings : nullptr);
    if (ticket.empty()) throw base::InvalidOperationError("The server doesn't search");
    engine::Log::Information("OnStartMatchMaking ticketID " + ticket);
}

base::Task<> OnCancelMatchMaking(ui::CancelMatchMakingMessage) {
    return ManagerOf<MatchMakingManager>().Cancel();
}

base::Task<> OnJoinLobby(ui::JoinLobbyMessage message) {
    co_await ManagerOf<modes::DuoLobbyManager2>().Connect(message.LobbyID);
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

/// Only a measurement that isn't silent tells the player how it goes.
void OnMeasurePing(const ui::MultiplayerMeasurePingMessage& message) {
    const auto isMeasured = [] {
        return ZEK::CurrentRoot() && ManagerOf<FerroxManager>().Regions().has_value();
    };
    if (isMeasured()) {
        if (message.OnComplete) message.OnComplete(true);
        return;
    }
    const bool isSilent = message.Silent;
    const auto notice = isSilent ? ui::ModalUtils::Question()
                                 : ui::ModalUtils::Blocker("ID_COMMON_PVP_BASE_NETWORK_TITLE",
                                                           "ID_COMMON_PVP_BASE_NETWORK_DESC");
    MultiplayerManager::Instance().Connect(std::make_shared<PingMultiplayerHandler>(
        [isSilent, notice, isMeasured, onComplete = message.OnComplete] {
            const bool succeeded = isMeasured();
            notice.Close();
            if (onComplete) onComplete(succeeded);
            if (succeeded || isSilent) return;
            base::FireAndForget(ErrorOperator::Instance().Process(
                std::make_exception_ptr(MultiplayerPingException())));
        }));
}

}  // namespace

void TrovPvPMessageHandlers(Operator& registry) {
    registry.On<ui::StartMatchMakingMessage>(OnStartMatchMaking);
    // The player is free at once, however long it takes until the server knows.
    registry.On<ui::CancelMatchMakingMessage>(OnCancelMatchMaking, {.BesideQueue = true});
    registry.On<ui::JoinLobbyMessage>(OnJoinLobby);
    registry.On<ui::SetDuelReadyMessage>(OnSetDuelReady);
    registry.On<ui::SetDuelTeamMessage>(OnSetDuelTeam);
    // Whoever connects to the relay may do so while another message is being handled.
    registry.On<ui::GetMultiplayerTokenMessage>(OnGetMultiplayerToken, {.BesideQueue = true});
    registry.On<ui::MultiplayerMeasurePingMessage>(OnMeasurePing);
}

}  // namespace game
