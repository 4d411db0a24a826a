#include "game/steps/fight/PlayFight.h"

#include "base/Exception.h"
#include "game/states/GameStateGameplay.h"
#include "game/states/GameStateManager.h"
#include "simulation/model/Events.h"
#include "simulation/model/FighterComponents.h"
#include "simulation/session/Runners.h"
#include "ui/core/strings/CommonStrings.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/modals/ModalUtils.h"

namespace game {
namespace {

using simulation::Runners;

GameStateManager& States() {
    if (auto* const states = GameStateManager::Instance()) return *states;
    throw base::InvalidOperationError("The game has ended");
}

FightResult ResultOf(const simulation::EventGameOver& event, const simulation::Session& session) {
    const simulation::Frame& frame = *session.VerifiedFrame();
    FightResult result{.Seconds = static_cast<double>(event.Tick) / frame.UpdateRate()};
    if (const auto* team = frame.TryGet<simulation::TeamComponent>(event.WinningTeam)) {
        const auto* player =
            frame.Context().RuntimePlayer<simulation::RuntimePlayer>(team->TeamID - 1);
        result.Winner = player->NickName;
    }
    return result;
}

base::Task<FightResult> PlayAndReturn(std::string fight) {
    const std::string back = States().CurrentStateName();
    const auto config = std::make_shared<GameStateGameplay::GameplayGameStateConfig>();
    {
        const auto content = co_await SimulationContent::Load();
        const auto* data = content->Assets.FindByPath<simulation::FightData>(fight);
        if (!data) throw base::ArgumentError("There is no fight " + fight);
        config->Fight = std::make_shared<simulation::FightData>(*data);
        config->Scene = data->Arena;
    }

    const base::TaskCompletionSource<FightResult> result;
    const auto over = Runners::Instance().OnEvent<simulation::EventGameOver>(
        [result](const auto& event, const auto& session) {
            result.TrySetResult(ResultOf(event, session));
        },
        FIGHT_RUNNER);
    const auto fail = [result](const char* message) {
        result.TrySetError(std::make_exception_ptr(base::InvalidOperationError(message)));
    };
    const auto hasBegun = std::make_shared<bool>(false);
    const auto ended = Runners::Instance().GameDestroyed().Subscribe([=](const auto& runner) {
        if (runner.Of->Id() != FIGHT_RUNNER) return;
        if (runner.Cause != simulation::ShutdownCause::Ok) {
            fail("The fight broke off");
        } else if (*hasBegun) {
            result.TrySetResult({.WasLeft = true});
        }
    });
    States().SwitchState(
        GameStateGameplay::StateName, config, back, [hasBegun] { *hasBegun = true; },
        [fail] { fail("The fight couldn't start"); });
    co_await result.Task().Ended();

    const base::TaskCompletionSource<> returned;
    States().SwitchState(
        back, States().GetLastConfigForState(back), {}, [returned] { returned.SetResult(); },
        [returned] {
            returned.SetError(std::make_exception_ptr(
                base::InvalidOperationError("There is no way back from the fight")));
        });
    co_await returned.Task();
    co_return result.Task().Get();
}

}  // namespace

base::Task<FightResult> PlayFight(std::string name) {
    try {
        co_return co_await PlayAndReturn("Lattix/DB/Fights/" + name);
    } catch (const std::exception&) {
        // The game may be ending.
        if (ui::ScreenManager::Instance()) {
            ui::ModalUtils::Inform(ui::ErrorStrings::UnexpectedErrorTitle,
                                   ui::ErrorStrings::UnexpectedErrorDescription);
        }
        throw;
    }
}

}  // namespace game
