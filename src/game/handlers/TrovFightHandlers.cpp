/*
 * Turns the UI's requests for a fight into a started one and registers the handlers for this,
 * along with those for the end of a fight. Encounters, standalone fights, debug fights and bot
 * duels get a setup from the fighting manager or the message itself and pass it straight to a
 * start function. A duel between two players loads the fight's config first, then hands a handler
 * to the multiplayer manager and sets a time limit. Standalone and debug starts are wrapped, so
 * that a failure during launch or login leads to the home state.
 */
#include "engine/device/Log.h"
#include "game/client/ZEK.h"
#include "game/fight/FightSetupUtils.h"
#include "game/fight/FightStart.h"
#include "game/fight/MultiplayerHandlers.h"
#include "game/flow/GameStateManager.h"
#include "game/flow/SetupConfig.h"
#include "game/handlers/FightEndHandlers.h"
#include "game/handlers/HandlerFamilies.h"
#include "game/handlers/Redirections.h"
#include "game/operators/Operator.h"
#include "game/states/GameStateGameplayLogin.h"
#include "game/states/GameStateHome.h"
#include "game/states/GameStateLaunch.h"
#include "modes/fighting/FightingManager.h"
#include "modes/lobbies/DuoLobbyManager2.h"
#include "trov/services/duels/game/v1/duels.pb.h"
#include "trov/services/fighting/diagnostic/fighting.pb.h"
#include "ui/core/messages/MultiplayerMessages.h"
#include "ui/core/messages/SocialMessages.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/SocialStrings.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/modals/ModalUtils.h"

namespace game {
namespace {

// Counts from the connection attempt and not from the arrival of the message, because the config
// is loaded before that.
constexpr base::Ticks DuelStartTimeout = std::chrono::seconds(60);

// Takes the message by value, as the other coroutines here do. It then lives in the coroutine's
// frame and stays valid after each suspension, which a reference wouldn't guarantee.
base::Task<> OnStartFightEncounter(ui::TrovStartFightEncounter message) {
    ExpectNoFight();
    const auto [setup, reply] = co_await ManagerOf<modes::FightingManager>().MoveToAndStartFight(
        message.MissionID, message.EncounterID, message.Characters);
    // A missing setup isn't always an error. If the reply holds a redirection that
    // `TellOfRedirection` accepts, the handler ends normally without a fight. Otherwise the
    // exception reaches the sender through the task.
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

/// Some states stay current until the requested fight begins. If it can't start, this function
/// switches to home instead.
base::Task<> ComeHomeWithout(base::Task<> started) {
    // `Ended` only waits, whereas awaiting the task itself would throw here and skip the switch to
    // home.
    co_await started.Ended();
    auto* const states = GameStateManager::Instance();
    // Read after the wait, because the state in which the failed start left the game is what
    // counts. An empty name stands for a missing state manager. The branch below uses the pointer
    // without another check, so neither `StateName` may be empty.
    const std::string state = states ? states->CurrentStateName() : "";
    if (started.Error() &&
        (state == GameStateLaunch::StateName || state == GameStateGameplayLogin::StateName)) {
        states->SwitchState<GameStateHome>(states->GetLastConfigForState<GameStateHome>());
    }
    // Rethrows the error of the start, so the sender learns of it even after the switch to home.
    started.Get();
}

base::Task<> OnStartStandaloneFight(ui::TrovStartStandaloneFightMessage message) {
    return ComeHomeWithout(StartStandaloneFight(std::move(message)));
}

using DebugFight = ui::TrovStartDebugFightMessage;
namespace diagnostic = trov::services::fighting::diagnostic;

diagnostic::FightCharacter CreateFightCharacter(const DebugFight::DebugFightCharacter& fighter) {
    diagnostic::FightCharacter character;
    character.set_template_i_d(fighter.TemplateID);
    character.set_cosmetic(fighter.Cosmetic);
    character.set_level(fighter.Level);
    character.set_sig_ability_level(fighter.SigAbilityLevel);
    // The mutable accessor creates the submessage, so both super moves are present in the request
    // even if their ids and levels have default values.
    character.mutable_super_move1()->set_i_d(fighter.SuperMove1);
    character.mutable_super_move1()->set_level(fighter.SuperMove1Level);
    character.mutable_super_move2()->set_i_d(fighter.SuperMove2);
    character.mutable_super_move2()->set_level(fighter.SuperMove2Level);
    character.mutable_buff_template_i_ds()->Assign(fighter.BuffTemplateIDs.begin(),
                                                   fighter.BuffTemplateIDs.end());
    return character;
}

diagnostic::FightTeam CreateFightTeam(const DebugFight::DebugFightTeam& fighters) {
    diagnostic::FightTeam team;
    team.set_a_i_profile_id(fighters.AIProfileID);
    // A missing fighter leaves the field unset. Calling `mutable_main` without the check would put
    // an empty character into the team.
    if (fighters.Main) *team.mutable_main() = CreateFightCharacter(*fighters.Main);
    if (fighters.Bench) *team.mutable_bench() = CreateFightCharacter(*fighters.Bench);
    return team;
}

base::Task<> StartDebugFight(DebugFight message) {
    ExpectNoFight();
    // Refers to the coroutine's own copy of the message, so it can still be read after the
    // `co_await` below.
    const auto& fight = message.FightConfig;
    diagnostic::DebugStartFightRequest request;
    request.set_environment(fight.EnvironmentID);
    *request.mutable_left_team() = CreateFightTeam(fight.LeftTeam);
    *request.mutable_right_team() = CreateFightTeam(fight.RightTeam);
    request.set_skip_intros(fight.SkipIntros);
    request.set_hide_h_u_d(fight.HideHUD);
    const auto setup =
        co_await ManagerOf<modes::FightingManager>().StartDebugFight(std::move(request));
    // The qualifier is needed to get the function declared directly in `game`. The plain name
    // would first find the coroutine defined here.
    co_await game::StartDebugFight(setup, fight.IsTraining, message.ReplayFilePath);
}

base::Task<> OnStartDebugFight(DebugFight message) {
    return ComeHomeWithout(StartDebugFight(std::move(message)));
}

/// Called when the players of a duel couldn't connect. Returns to the screen where the duel was
/// arranged.
void OnDuelFailed(const std::string& screenOnReturn) {
    // The failure may be reported long after the request. If the player has left the home state by
    // then, or is about to, the screens and the presence status are no longer this duel's to
    // change.
    const auto* const states = GameStateManager::Instance();
    if (!states || states->IsTransitioning() ||
        states->CurrentStateName() != GameStateHome::StateName) {
        return;
    }
    // Replaces the duel status that `OnStartDuel` set before the connection was attempted.
    ui::GameUIManager::SendUIMessage(
        ui::TrovSetPresenceMessage(ui::PresenceStrings::HomePresenceText));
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
    ui::GameUIManager::SendUIMessage(
        ui::TrovSetPresenceMessage(ui::PresenceStrings::DuelActivityStateText));
    const auto& room = message.DuelSetup->room_setup();
    if (room.is_bot_match()) {
        // Points to the nested fight setup but shares ownership of the whole duel setup, so
        // nothing is copied and the setup lives as long as the fight holds it.
        const FightSetupPtr setup(message.DuelSetup, &message.DuelSetup->fight_setup());
        ManagerOf<modes::FightingManager>().OnDuelStarted(setup->fight_i_d());
        co_return co_await StartFight(setup, message.ScreenSnapshotIDOnReturn, true);
    }
    const auto setup = FightSetupUtils::ForRelay(message.DuelSetup->fight_setup());
    // Loading the config suspends the coroutine, and the account may change in the meantime. The
    // id is remembered to keep the duel from being connected for someone else.
    const std::string player = LocalPlayerId();
    const FightConfigPtr config = co_await FightConfigFor(setup, true);
    if (LocalPlayerId() != player) throw base::CancelledError("the player has logged out");
    // Has to be set before `Connect`, because no call to `StartFight` here carries the return
    // screen of this duel. The failure callback below gets its own copy, since it may run after
    // this coroutine has ended.
    SetupConfig::BackToUIScreenStack = message.ScreenSnapshotIDOnReturn;
    const auto duel = std::make_shared<DuelMultiplayerHandler>(
        DuelSetup{room.room_i_d(), room.region(), room.host_i_d(), room.guest_i_d(), *config->Fight,
                  setup},
        [back = message.ScreenSnapshotIDOnReturn] { OnDuelFailed(back); });
    MultiplayerManager::Instance().Connect(duel);
    // Set before the acknowledgement is awaited, so that a slow or failing answer from the lobby
    // can't leave the attempt without a time limit.
    DuelMultiplayerHandler::GiveUpAfter(DuelStartTimeout, duel);
    co_await ManagerOf<modes::DuoLobbyManager2>().AckStartMatch();
}

}  // namespace

void TrovFightHandlers(Operator& registry) {
    registry.On<ui::TrovStartFightEncounter>(OnStartFightEncounter);
    registry.On<ui::TrovStartDuelMessage>(OnStartDuel);
    registry.On<ui::TrovStartStandaloneFightMessage>(OnStartStandaloneFight);
    registry.On<ui::TrovStartDebugFightMessage>(OnStartDebugFight);
    registry.On<ui::TrovFightOverMessage>(OnGameOver);
    registry.On<ui::TrovFinalizeFightMessage>(OnFinalizeFight);
    registry.On<ui::TrovFightForfeitedMessage>(OnGameForfeited);
}

}  // namespace game
