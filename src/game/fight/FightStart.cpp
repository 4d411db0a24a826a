#include "game/fight/FightStart.h"

#include "engine/device/Log.h"
#include "game/platform/ZEK.h"
#include "game/states/GameStateHome.h"
#include "game/states/GameStateManager.h"
#include "game/states/SetupConfig.h"
#include "modes/fighting/FightResolveFromSetup.h"
#include "modes/fighting/FightingManager.h"
#include "trov/assets/fighting/common/encounters/encounters.pb.h"
#include "trov/services/fighting/common/v1/fighting.pb.h"
#include "ui/modals/ModalUtils.h"

namespace game {
namespace {

/// Nobody has been hurt in a fight that hasn't begun.
base::Task<> GiveUp(GameStateGameplay::FightSetupPtr setup) {
    const auto root = ZEK::CurrentRoot();  // for all that follows
    auto& fighting = ManagerOf<modes::FightingManager>();
    modes::FightingManager::FightEncounterResolveData report;
    if (setup->left().has_main() && setup->right().has_main()) {
        report = modes::FightResolveFromSetup(*setup);
    }
    co_await fighting.EndActiveFight(modes::FightResultState::Abandon, std::move(report));
    co_await fighting.FinalizeFight("", "");
}

void OnFailed(const GameStateGameplay::FightSetupPtr& setup) {
    ui::ModalUtils::InformOfUnexpected();
    if (setup && ZEK::CurrentRoot()) base::FireAndForget(GiveUp(setup));
}

}  // namespace

base::Task<> StartFight(GameStateGameplay::FightSetupPtr setup, std::string screenOnReturn,
                        bool isDuel) {
    const auto config = GameStateGameplay::ConfigFor(setup, isDuel);
    co_await config.Ended();
    if (config.Error()) {
        const auto givenUp = GiveUp(setup);
        co_await givenUp.Ended();
        if (givenUp.Error()) engine::Log::Exception(givenUp.Error(), "A fight wasn't given up");
    }
    const FightConfigPtr ready = config.Get();
    SetupConfig::BackToUIScreenStack = std::move(screenOnReturn);
    EnterFight(ready);
}

void EnterFight(FightConfigPtr config) {
    auto* const states = GameStateManager::Instance();
    if (!states) return;
    states->SwitchState<GameStateGameplay, GameStateHome>(
        config, {}, [setup = config->Setup] { OnFailed(setup); });
}

bool IsInServersFight() {
    const auto* const states = GameStateManager::Instance();
    const auto config =
        states ? states->CurrentState().ConfigAs<GameStateGameplay::GameplayGameStateConfig>()
               : nullptr;
    return config && config->Setup;
}

}  // namespace game
