#include "game/fight/FightStart.h"

#include "engine/device/Log.h"
#include "game/client/ZEK.h"
#include "game/flow/GameStateManager.h"
#include "game/flow/SetupConfig.h"
#include "game/flow/StateNames.h"
#include "modes/fighting/FightResolveFromSetup.h"
#include "modes/fighting/FightingManager.h"
#include "trov/assets/fighting/common/encounters/encounters.pb.h"
#include "trov/services/fighting/common/v1/fighting.pb.h"
#include "ui/core/store/Actions.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/SocialStrings.h"
#include "ui/modals/ModalUtils.h"

namespace game {
namespace {

/// Returns true if the server is still waiting for the result of this fight.
bool IsActive(const trov::services::fighting::common::v1::FightSetup& setup) {
    const auto* const fighting = FindManager<modes::FightingManager>();
    const auto fight = fighting ? fighting->ActiveFight() : nullptr;
    return fight && fight->FightID == setup.fight_i_d();
}

/// Reports a fight that never began as abandoned, with all fighters at their initial health.
base::Task<> GiveUp(FightSetupPtr setup) {
    if (!IsActive(*setup)) co_return;
    const auto root = ZEK::CurrentRoot();  // keeps the client alive until the end of the coroutine
    auto& fighting = ManagerOf<modes::FightingManager>();
    modes::FightingManager::FightEncounterResolveData report;
    if (setup->left().has_main() && setup->right().has_main()) {
        report = modes::FightResolveFromSetup(*setup);
    }
    co_await fighting.EndActiveFight(modes::FightResultState::Abandon, std::move(report));
    co_await fighting.FinalizeFight("", "");
}

/// Returns to the menus. The error is shown only after the return, because the switch closes all
/// dialogs.
void OnFailed(const GameplayGameStateConfig& config) {
    ReturnFromFight([isDuel = config.Client != nullptr] {
        using namespace ui::DuelsStrings;
        if (isDuel) {
            ui::ModalUtils::Inform(ConnectionFailedTitle, ConnectionFailedDescription);
        } else {
            ui::ModalUtils::InformOfUnexpected();
        }
    });
    if (!config.Setup) return;
    if (config.Client) {  // a duel that never began has no loser
        ManagerOf<modes::FightingManager>().DropFight(config.Setup->fight_i_d());
    } else {
        base::FireAndForget(GiveUp(config.Setup));
    }
}

}  // namespace

bool IsFighting() {
    const auto* const fighting = FindManager<modes::FightingManager>();
    return IsInServersFight() && fighting && fighting->ActiveFight();
}

void ExpectNoFight() {
    if (IsFighting()) throw base::CancelledError("another fight is already running");
}

namespace {

std::string StateAfterFight() {
    const std::string& state = SetupConfig::BackToUIState;
    return state.empty() ? StateNames::Home : state;
}

/// Creates the config of a fight. If that fails, the fight is reported to the server as abandoned.
base::Task<FightConfigPtr> Prepare(FightSetupPtr setup, bool isDuel) {
    const auto config = FightConfigFor(setup, isDuel);
    co_await config.Ended();
    if (config.Error()) {
        const auto givenUp = GiveUp(setup);
        co_await givenUp.Ended();
        if (givenUp.Error()) engine::Log::Exception(givenUp.Error(), "Failed to give up a fight");
    }
    const FightConfigPtr ready = config.Get();
    if (!IsActive(*setup)) throw base::CancelledError("the player has logged out");
    co_return ready;
}

}  // namespace

base::Task<> StartFight(FightSetupPtr setup, std::string screenOnReturn, bool isDuel) {
    const FightConfigPtr ready = co_await Prepare(std::move(setup), isDuel);
    SetupConfig::BackToUIScreenStack = std::move(screenOnReturn);
    EnterFight(ready);
}

base::Task<> StartDebugFight(FightSetupPtr setup, bool isTraining, std::string replay) {
    const FightConfigPtr ready = co_await Prepare(std::move(setup), false);
    auto config = std::make_shared<GameplayGameStateConfig>(*ready);
    config->IsTraining = isTraining;
    if (!replay.empty()) config->ReplayConfig = ReplayConfig{std::move(replay)};
    EnterFight(config);
}

void EnterFight(FightConfigPtr config) {
    auto* const states = GameStateManager::Instance();
    if (!states) return;
    states->SwitchState(StateNames::Gameplay, config, {}, {}, [config] { OnFailed(*config); });
}

void ReturnFromFight(std::function<void()> onArrival) {
    auto* const states = GameStateManager::Instance();
    if (!states) return;
    // The HUD would be in front of the loading screen.
    ui::GameUIManager::Instance().Store.Dispatch(ui::SetHudVisibility(false));
    const std::string back = StateAfterFight();
    states->SwitchState(back, states->GetLastConfigForState(back), {}, std::move(onArrival));
}

bool IsInServersFight() {
    const auto* const states = GameStateManager::Instance();
    const auto config =
        states ? states->CurrentState().ConfigAs<GameplayGameStateConfig>() : nullptr;
    return config && config->Setup;
}

}  // namespace game
