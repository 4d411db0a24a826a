/*
 * Plays a whole fight as one coroutine: it finds the fight's config, switches to the gameplay
 * state, waits for an outcome and switches back to the state it came from. PlayFight chooses
 * between a fight of the content and one of the server's, and both go through Play and Return. A
 * server's fight also carries an Ending, which Play fills and Report sends. The name of the state
 * to return to has to be read before the first switch.
 */
#include "game/steps/fight/PlayFight.h"

#include "base/Exception.h"
#include "base/FieldsJson.h"
#include "base/Json.h"
#include "base/WorkerPool.h"
#include "game/fight/FightReport.h"
#include "game/platform/ZEK.h"
#include "game/states/GameStateGameplay.h"
#include "game/states/GameStateManager.h"
#include "modes/fighting/FightResolveFromSetup.h"
#include "modes/fighting/FightingManager.h"
#include "platform/core/Root.h"
#include "simulation/fight/fighters/TeamUtils.h"
#include "simulation/model/Events.h"
#include "simulation/model/FighterComponents.h"
#include "simulation/session/Runners.h"
#include "trov/assets/fighting/common/encounters/encounters.pb.h"
#include "trov/services/fighting/common/v1/fighting.pb.h"
#include "ui/core/strings/CommonStrings.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/modals/ModalUtils.h"

namespace game {
namespace {

using simulation::Runners;

// Looks the manager up at each call, because the game may have ended while a coroutine was
// suspended.
GameStateManager& States() {
    if (auto* const states = GameStateManager::Instance()) return *states;
    throw base::InvalidOperationError("The game has ended");
}

using ConfigPtr = std::shared_ptr<const GameStateGameplay::GameplayGameStateConfig>;

// The time comes from ticks: tick 1800 at 60 updates a second gives 30 seconds. Team IDs start at
// 1 and runtime players at 0, so team 1 belongs to player 0. If the winning team's entity has no
// team component, the winner's name stays empty. The session must have a verified frame.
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

base::Task<ConfigPtr> ContentFight(std::string path) {
    const auto content = co_await SimulationContent::Load();
    const auto* data = content->Assets.FindByPath<simulation::FightData>(path);
    if (!data) throw base::ArgumentError("There is no fight " + path);
    const auto config = std::make_shared<GameStateGameplay::GameplayGameStateConfig>();
    // The config gets its own copy, so changes to it don't reach the loaded content.
    config->Fight = std::make_shared<simulation::FightData>(*data);
    config->Scene = data->Arena;
    co_return config;
}

/// What the server is told of its fight. One that never began is left with everybody unharmed.
struct Ending {
    modes::FightResultState State = modes::FightResultState::Abandon;
    trov::assets::fighting::common::encounters::FightEncounterResolveData Report;
    std::shared_ptr<TrovReplayFile> Replay;

    // Each early return keeps what is already there: without a frame or a left team the earlier
    // report stands, and without a record the new report goes out with no replay. The state is
    // left to the caller.
    void Take(const simulation::Session& session, const simulation::FightData& fight) {
        const simulation::Frame* const frame = session.VerifiedFrame();
        if (!frame) return;
        const simulation::EntityRef left = simulation::TeamUtils::GetTeamByID(*frame, 1);
        if (!left) return;
        Report = FightReport::ExtractGameOverStats(*frame, static_cast<std::uint32_t>(left.Index));
        const auto record = session.CreateReplay();
        if (!record) return;
        Replay = std::make_shared<TrovReplayFile>();
        Replay->LattixReplay = *record;
        Replay->LeftMain = fight.Left.MainCharacter.CharacterPrototype.Id;
        Replay->LeftBench = fight.Left.BenchCharacter.CharacterPrototype.Id;
        Replay->RightMain = fight.Right.MainCharacter.CharacterPrototype.Id;
        Replay->RightBench = fight.Right.BenchCharacter.CharacterPrototype.Id;
    }
};

base::Task<> Report(std::shared_ptr<platform::Root> root, std::shared_ptr<const Ending> ending) {
    auto& fighting = root->MustGetManagerOfType<modes::FightingManager>();
    const auto end = co_await fighting.EndActiveFight(ending->State, ending->Report);
    std::string replay;
    // The replay is written only if the answer to EndActiveFight asks for it and a record was
    // taken. The worker's lambda holds its own reference to the ending. Otherwise FinalizeFight
    // gets an empty string.
    if (end && end->UploadReplay && ending->Replay) {
        replay = co_await base::RunOnWorker([ending] {
            return base::WriteJson(
                base::ToJson(*base::TypeOf<TrovReplayFile>, ending->Replay.get()));
        });
    }
    co_await fighting.FinalizeFight(std::move(replay), "");
}

/// Plays the fight until it is decided or left. `ending` is there for a fight of the server's.
base::Task<FightResult> Play(ConfigPtr config, std::string back, std::shared_ptr<Ending> ending) {
    const base::TaskCompletionSource<FightResult> result;
    // Both subscriptions are made before the switch, so no event of the fight is missed, and they
    // are locals of the coroutine, so they last until it has its outcome.
    const auto over = Runners::Instance().OnEvent<simulation::EventGameOver>(
        [=](const auto& event, const auto& session) {
            const FightResult decided = ResultOf(event, session);
            if (ending) {
                ending->State = decided.Winner == config->Fight->Left.NickName
                                    ? modes::FightResultState::Win
                                    : modes::FightResultState::Loss;
                ending->Take(session, *config->Fight);
            }
            // The first outcome counts. When the runner is destroyed after a decided fight, the
            // later attempts to set a result change nothing.
            result.TrySetResult(decided);
        },
        FIGHT_RUNNER);
    const auto fail = [result](const char* message) {
        result.TrySetError(std::make_exception_ptr(base::InvalidOperationError(message)));
    };
    // Tells a fight that was left from one whose runner closed normally before gameplay began. In
    // the latter case nothing is set here, and the switch's own callbacks settle the outcome.
    const auto hasBegun = std::make_shared<bool>(false);
    const auto ended = Runners::Instance().GameDestroyed().Subscribe([=](const auto& runner) {
        if (runner.Of->Id() != FIGHT_RUNNER) return;
        // An undecided fight is recorded from its last verified frame, with its state still
        // Abandon. This has to come before the result is set below, because the check asks whether
        // there is one yet.
        if (ending && !result.Task().IsDone()) ending->Take(*runner.Of, *config->Fight);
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
    co_return result.Task().Get();
}

// Goes back with the config that the state had last. The task ends when the switch does, with an
// error if the switch fails.
base::Task<> Return(std::string back) {
    const base::TaskCompletionSource<> returned;
    States().SwitchState(
        back, States().GetLastConfigForState(back), {}, [returned] { returned.SetResult(); },
        [returned] {
            returned.SetError(std::make_exception_ptr(
                base::InvalidOperationError("There is no way back from the fight")));
        });
    return returned.Task();
}

base::Task<FightResult> PlayContentFight(std::string path) {
    const std::string back = States().CurrentStateName();
    const auto config = co_await ContentFight(std::move(path));
    const auto result = Play(config, back, nullptr);
    // Ended() waits without throwing, so the game returns even after a broken fight; Get() then
    // rethrows the error.
    co_await result.Ended();
    co_await Return(back);
    co_return result.Get();
}

base::Task<FightResult> PlayServerFight(std::string encounterID) {
    const std::string back = States().CurrentStateName();
    const auto root = ZEK::Instance().Root();
    const auto setup =
        co_await root->MustGetManagerOfType<modes::FightingManager>().StartStandaloneFight(
            "", std::move(encounterID), 0);
    const auto ending = std::make_shared<Ending>();
    // The report starts from the setup, so there is something to send even if no frame of the
    // fight is ever simulated.
    ending->Report = modes::FightResolveFromSetup(*setup);
    const auto config = GameStateGameplay::ConfigFor(setup);
    co_await config.Ended();
    if (config.Error()) {
        // The server has already begun this fight, so it is told of the ending before Get()
        // rethrows. No switch has happened yet, so there is nothing to return from.
        co_await Report(root, ending);
        config.Get();
    }
    const auto result = Play(config.Get(), back, ending);
    co_await result.Ended();
    // Reporting starts before the way back and is awaited after it, so the switch needn't wait for
    // the server, yet the result comes only once the report is through.
    const auto reported = Report(root, ending);
    co_await Return(back);
    co_await reported;
    co_return result.Get();
}

}  // namespace

base::Task<FightResult> PlayFight(std::string name) {
    try {
        // A server's name is passed on whole, prefix included, as the encounter's ID. Another name
        // is completed to an asset path: "Computers" becomes "Lattix/DB/Fights/Computers".
        const bool isServers = name.starts_with("standalonefight/");
        co_return co_await (isServers ? PlayServerFight(std::move(name))
                                      : PlayContentFight("Lattix/DB/Fights/" + name));
    } catch (const std::exception&) {
        // The game may be ending.
        if (ui::ScreenManager::Instance()) {
            ui::ModalUtils::Inform(ui::ErrorStrings::UnexpectedErrorTitle,
                                   ui::ErrorStrings::UnexpectedErrorDescription);
        }
        // The caller gets the error too, besides the message on the screen.
        throw;
    }
}

}  // namespace game
