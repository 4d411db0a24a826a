#include "engine/device/Log.h"
#include "game/fight/FightSetupUtils.h"
#include "game/fight/FightStart.h"
#include "game/fight/MultiplayerHandlers.h"
#include "game/handlers/FightEndHandlers.h"
#include "game/handlers/Redirections.h"
#include "game/operators/HandlerFamilies.h"
#include "game/operators/Operator.h"
#include "game/platform/ZEK.h"
#include "game/states/GameStateHome.h"
#include "game/states/GameStateLaunch.h"
#include "game/states/GameStateManager.h"
#include "game/states/SetupConfig.h"
#include "modes/fighting/FightingManager.h"
#include "modes/lobbies/DuoLobbyManager2.h"
#include "trov/services/duels/game/v1/duels.pb.h"
#include "ui/core/messages/MultiplayerMessages.h"
#include "ui/core/strings/SocialStrings.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/modals/ModalUtils.h"

namespace game {
namespace {

constexpr base::Ticks DuelStartTimeout = std::chrono::seconds(60);

base::Task<> OnStartFightEncounter(ui::TrovStartFightEncounter message) {
    ExpectNoFight();
    const auto [setup, reply] = co_await ManagerOf<modes::FightingManager>().MoveToAndStartFight(
        message.MissionID, message.EncounterID, message.Characters);
    if (setup) {
        co_await StartFight(setup, message.ScreenOnReturn);
    } else if (!reply || !TellOfRedirection(*reply, true)) {
        throw base::InvalidOperationError("There is no fight at " + message.EncounterID);
    }
}

base::Task<> StartStandaloneFight(ui::TrovStartStandaloneFightMessage message) {
    ExpectNoFight();
    const auto setup = co_await ManagerOf<modes::FightingManager>().StartStandaloneFight(
        message.TutorialStageID, message.StandaloneFightEncounterID, message.Attempt);
    co_await StartFight(setup);
}

/// The launch leaves the player to this. Without a fight he comes home.
base::Task<> OnStartStandaloneFight(ui::TrovStartStandaloneFightMessage message) {
    const auto started = StartStandaloneFight(message);
    co_await started.Ended();
    auto* const states = GameStateManager::Instance();
    if (started.Error() && states && states->CurrentStateName() == GameStateLaunch::StateName) {
        states->SwitchState<GameStateHome>(states->GetLastConfigForState<GameStateHome>());
    }
    started.Get();
}

/// The players haven't met. Back to where the duel was arranged.
void OnDuelFailed(const std::string& screenOnReturn) {
    const auto* const states = GameStateManager::Instance();
    if (!states || states->IsTransitioning() ||
        states->CurrentStateName() != GameStateHome::StateName) {
        return;
    }
    auto* const screens = ui::ScreenManager::Instance();
    if (screens && !screens->ApplySnapshot(screenOnReturn, false, true)) {
        engine::Log::Error("Multiplayer: Failed to return to snapshot " + screenOnReturn +
                           " after duel start failure, returning to home screen");
        screens->ClearToScreen("HomeMenuScreen");
    }
    ui::ModalUtils::Inform(ui::DuelsStrings::ConnectionFailedTitle,
                           ui::DuelsStrings::ConnectionFailedDescription);
}

base::Task<> OnStartDuel(ui::TrovStartDuelMessage message) {
    ExpectNoFight();
    const auto& room = message.DuelSetup->room_setup();
    if (room.is_bot_match()) {
        const GameStateGameplay::FightSetupPtr setup(message.DuelSetup,
                                                     &message.DuelSetup->fight_setup());
        ManagerOf<modes::FightingManager>().OnDuelStarted(setup->fight_i_d());
        co_return co_await StartFight(setup, message.ScreenSnapshotIDOnReturn, true);
    }
    const auto setup = FightSetupUtils::ForRelay(message.DuelSetup->fight_setup());
    const FightConfigPtr config = co_await GameStateGameplay::ConfigFor(setup, true);
    SetupConfig::BackToUIScreenStack = message.ScreenSnapshotIDOnReturn;
    const auto duel = std::make_shared<DuelMultiplayerHandler>(
        DuelSetup{room.room_i_d(), room.region(), room.host_i_d(), room.guest_i_d(), *config->Fight,
                  setup},
        [back = message.ScreenSnapshotIDOnReturn] { OnDuelFailed(back); });
    MultiplayerManager::Instance().Connect(duel);
    DuelMultiplayerHandler::GiveUpAfter(DuelStartTimeout, duel);
    co_await ManagerOf<modes::DuoLobbyManager2>().AckStartMatch();
}

}  // namespace

void TrovFightHandlers(Operator& registry) {
    registry.On<ui::TrovStartFightEncounter>(OnStartFightEncounter);
    registry.On<ui::TrovStartDuelMessage>(OnStartDuel);
    registry.On<ui::TrovStartStandaloneFightMessage>(OnStartStandaloneFight);
    registry.On<ui::TrovFightOverMessage>(OnGameOver);
    registry.On<ui::TrovFinalizeFightMessage>(OnFinalizeFight);
    registry.On<ui::TrovFightForfeitedMessage>(OnGameForfeited);
}

}  // namespace game
