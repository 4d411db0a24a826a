/*
 * Plays one fight from start to end as a coroutine and brings the player back to the state where
 * it began. PlayFight picks the local or the server path by the name; both hand their way of
 * entering the fight to Play, which settles a single result from whichever comes first: the
 * decision, the end of the session or a failed start. The callers wait for that result without
 * reading it, go back, and read it last, so that an error surfaces after the return.
 */
#include "game/startup/PlayFight.h"

#include "base/Exception.h"
#include "base/MainThread.h"
#include "game/client/ZEK.h"
#include "game/fight/FightStart.h"
#include "game/flow/GameStateManager.h"
#include "game/handlers/FightEndHandlers.h"
#include "game/states/GameStateGameplay.h"
#include "game/steps/fight/SimulationSteps.h"
#include "modes/fighting/FightingManager.h"
#include "platform/core/Root.h"
#include "simulation/model/Events.h"
#include "simulation/model/FighterComponents.h"
#include "simulation/session/Runners.h"
#include "simulation/setup/FightData.h"
#include "trov/services/fighting/common/v1/fighting.pb.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/modals/ModalUtils.h"

namespace game {
namespace {

using simulation::Runners;

// Throws instead of returning null, so that a fight still waiting while the game shuts down fails
// rather than using a dead manager.
GameStateManager& States() {
    if (auto* const states = GameStateManager::Instance()) return *states;
    throw base::InvalidOperationError("The game has ended");
}

base::Task<> Arrival() {
    return base::WaitUntil([] { return !States().IsTransitioning(); });
}

using ConfigPtr = std::shared_ptr<const GameStateGameplay::GameplayGameStateConfig>;

FightResult ResultOf(const simulation::EventGameOver& event, const simulation::Session& session) {
    const simulation::Frame& frame = *session.VerifiedFrame();
    // The tick is converted before the division to keep fractions: 1830 ticks at 60 per second are
    // 30.5 s.
    FightResult result{.Seconds = static_cast<double>(event.Tick) / frame.UpdateRate()};
    // Without a winning team the name stays empty. Team IDs begin at 1 and player indices at 0, so
    // team 2 belongs to player 1.
    if (const auto* team = frame.TryGet<simulation::TeamComponent>(event.WinningTeam)) {
        const auto* player =
            frame.Context().RuntimePlayer<simulation::RuntimePlayer>(team->TeamID - 1);
        result.Winner = player->NickName;
    }
    return result;
}

base::Task<ConfigPtr> ContentFight(std::string path, bool isTraining) {
    const auto content = co_await SimulationContent::Load();
    const auto* data = content->Assets.FindByPath<simulation::FightData>(path);
    if (!data) {
        throw base::ArgumentError("content/simulation/Fights.json has no fight \"" + path + "\"");
    }
    const auto config = std::make_shared<GameStateGameplay::GameplayGameStateConfig>();
    // The fight gets its own copy, so changes to it don't reach the loaded content.
    config->Fight = std::make_shared<simulation::FightData>(*data);
    config->Scene = data->Arena;
    config->IsTraining = isTraining;
    co_return config;
}

/// Enters a fight and waits until it is decided or the player leaves it.
base::Task<FightResult> Play(std::function<base::Task<>()> enter) {
    const base::TaskCompletionSource<FightResult> result;
    // Both subscriptions are made before the fight is entered, so no early event is missed. They
    // last until this coroutine ends.
    const auto over = Runners::Instance().OnEvent<simulation::EventGameOver>(
        [=](const auto& event, const auto& session) {
            result.TrySetResult(ResultOf(event, session));
        },
        FIGHT_RUNNER);
    const auto fail = [result](const char* message) {
        result.TrySetError(std::make_exception_ptr(base::InvalidOperationError(message)));
    };
    // Tells a player's exit from a start that fell through: a session that closes normally before
    // the arrival doesn't count as left, and the state check below reports it.
    const auto hasBegun = std::make_shared<bool>(false);
    const auto ended = Runners::Instance().GameDestroyed().Subscribe([=](const auto& runner) {
        if (runner.Of->Id() != FIGHT_RUNNER) return;
        if (runner.Cause != simulation::ShutdownCause::Ok) {
            fail("The fight ended with an error");
        } else if (*hasBegun) {
            // After a decided fight this has no effect, because the result is already set.
            result.TrySetResult({.WasLeft = true});
        }
    });
    co_await enter();
    co_await Arrival();
    *hasBegun = true;
    if (States().CurrentStateName() != GameStateGameplay::StateName) {
        fail("The fight couldn't start; the log tells why");
    }
    co_await result.Task().Ended();
    co_return result.Task().Get();
}

// Turns the two callbacks of the state switch into a task. They hold copies of the source, because
// this function returns before the switch is over.
base::Task<> Return(std::string back) {
    const base::TaskCompletionSource<> returned;
    States().SwitchState(
        back, States().GetLastConfigForState(back), {}, [returned] { returned.SetResult(); },
        [returned] {
            returned.SetError(std::make_exception_ptr(
                base::InvalidOperationError("No state to return to after the fight")));
        });
    return returned.Task();
}

base::Task<FightResult> PlayContentFight(std::string path, bool isTraining) {
    const std::string back = States().CurrentStateName();
    // An unknown fight throws here, before any switch, so there is nothing to return from.
    const auto config = co_await ContentFight(std::move(path), isTraining);
    const auto result = Play([config, back] {
        // The switch only begins here, so the task is already finished; Play waits for the arrival
        // itself.
        States().SwitchState(GameStateGameplay::StateName, config, back);
        return base::Task<>::FromResult();
    });
    co_await result.Ended();
    co_await Return(back);
    co_return result.Get();
}

base::Task<FightResult> PlayServerFight(std::string encounterID) {
    const std::string back = States().CurrentStateName();
    const auto setup = co_await ManagerOf<modes::FightingManager>().StartStandaloneFight(
        "", std::move(encounterID), 0);
    const auto result = Play([setup] { return StartFight(setup); });
    co_await result.Ended();
    // A fight that was left or broke off returns to the menus by itself.
    co_await base::WaitUntil([] {
        return CompleteResult() || States().CurrentStateName() != GameStateGameplay::StateName;
    });
    co_await Arrival();
    // Returning twice would enter the same state again, hence the check of where the game has
    // arrived.
    if (States().CurrentStateName() != back) co_await Return(back);
    co_return result.Get();
}

}  // namespace

base::Task<FightResult> PlayFight(std::string name, bool isTraining) {
    try {
        // "FirstFight" becomes "Lattix/DB/Fights/FirstFight", while a server's name is passed on
        // with its prefix.
        const bool isServers = name.starts_with("standalonefight/");
        // Awaiting inside the try block matters: a failure of the inner task is thrown here and
        // reaches the handler.
        co_return co_await (isServers ? PlayServerFight(std::move(name))
                                      : PlayContentFight("Lattix/DB/Fights/" + name, isTraining));
    } catch (const std::exception&) {
        // The game may be shutting down.
        if (ui::ScreenManager::Instance()) {
            ui::ModalUtils::InformOfUnexpected();
        }
        throw;
    }
}

}  // namespace game
