/*
 * Takes the player through the language, the platform login and the first downloads, then leaves
 * for home or for a tutorial's fight. The steps that may wait for the player are created ahead of
 * the tree, since the telemetry at the end asks each how long it was interactive. Tutorials are
 * initialized just before the last decision, because GoOn asks their manager where to go.
 */
#include "game/states/GameStateLaunch.h"

#include "game/downloads/Behaviour_AskForDownload.h"
#include "game/downloads/LattixContentHashService.h"
#include "game/flow/GameStateManager.h"
#include "game/flow/SceneAddresses.h"
#include "game/flow/SetupConfig.h"
#include "game/states/GameStateHome.h"
#include "game/steps/flow/LoadTimeSteps.h"
#include "game/steps/flow/LoadingSteps.h"
#include "game/steps/flow/PlatformSteps.h"
#include "game/steps/flow/SceneSteps.h"
#include "game/steps/flow/ScreenSteps.h"
#include "game/tutorials/GameTutorialsManager.h"
#include "game/tutorials/TutorialSteps.h"

namespace game {

/// Switches to home, unless a tutorial begins with a fight, which returns there afterwards. Waits
/// up to 5 seconds until that is known.
static BehaviourStatus GoOn(GameStateManager& states, const GameStateConfigPtr& home,
                            base::Ticks waited) {
    const auto* const tutorials = GameTutorialsManager::Instance();
    // Has three outcomes: true, false, or empty while the tutorials don't know yet. Without a
    // manager the answer is false at once, so there is no wait.
    const auto fights = tutorials ? tutorials->LeadsIntoFight() : false;
    // Tests whether there is an answer, not whether it is true. No answer after 3 seconds keeps
    // waiting; none after 5 seconds goes on to home.
    if (!fights && waited < std::chrono::seconds(5)) return BehaviourStatus::Running;
    // With a true answer nothing is switched here and the step still succeeds, as the tutorial
    // starts its fight itself.
    if (!fights.value_or(false)) states.SwitchState(GameStateHome::StateName, home);
    return BehaviourStatus::Succeeded;
}

BehaviourNodePtr GameStateLaunch::BuildEnterTree(GameStateContext& context) {
    const auto config = ConfigAs<LoginGameStateConfig>();
    if (!config) throw base::InvalidOperationError("The launch has no config");
    // Set ahead of time because a tutorial's fight may come first. GoOn then never passes the
    // config on, and home would fall back to its default when the fight returns there.
    context.StateManager.GetState(GameStateHome::StateName).SetConfig(config);
    auto& languages = *engine::ServiceLocator::Resolve<LocalStoreLanguageSelection>();
    const auto stopwatch = std::make_shared<base::Stopwatch>();
    const auto language =
        std::make_shared<Behaviour_SelectLanguage>(languages, config->ZekConfig, false);
    const auto login = std::make_shared<Behaviour_LoginZEK>(config->Authenticator, false);

    // Shared with the download question below, so the sweep must run before it in the tree.
    const auto statusSweep = std::make_shared<Behaviour_RunStatusSweep>();
    const auto askForDownload = std::make_shared<Behaviour_AskForDownload>(statusSweep);
    const auto simulation =
        std::make_shared<Behaviour_EnsureDownload>("Sim", std::vector<std::string>{"DownloadSim"});

    // The content hash is loaded without waiting for it, so later steps can't count on it being
    // there. The steps up to the simulation download do hold up the sequence, and so the choice of
    // the next state.
    return BehaviourTreeBuilder()
        .Sequence("enter_launch")
        // A tutorial may start a fight before home is entered, so clear this here too.
        .Do("come_home_after_fights", [] { SetupConfig::BackToUIState.clear(); })
        .Add<Behaviour_StartStopwatch>(stopwatch, "enter_launch")
        .Add<Behaviour_LoadScreen>()
        .Add<Behaviour_SetRendererWorldSubStateId>(render::MxRendererWorldSubStateId::FrontEnd)
        .Add<Behaviour_LoadAddressableScene>(SceneAddresses::Launch)
        .Sequence("language_selection")
        .Add(language)
        .End()
        .Add<Behaviour_LoadScreen>()
        .Sequence("ZEK")
        .Add<Behaviour_SetupZEK>(config->ZekConfig)
        .Add(login)
        .End()
        .Add(statusSweep)
        .Add(askForDownload)
        .Add(simulation)
        .Do("load_lattix_content_hash",
            [] { base::FireAndForget(LattixContentHashService::LoadAsync()); })
        .Add<Behaviour_InitFrontEndScriptingManager>()
        .Add<Behaviour_InitGameTutorialsManager>(config->TutorialConfig)
        .Do("next_state",
            [config, waiting = std::make_shared<base::Stopwatch>()](GameStateContext& context) {
                // Called on each update, so the time passed to GoOn counts from the first one, as
                // long as a repeated Start doesn't reset the stopwatch.
                waiting->Start();
                return GoOn(context.StateManager, config, waiting->Elapsed());
            })
        .Add<Behaviour_StopStopwatch>(stopwatch, "enter_launch")
        .Add<Behaviour_SendLoadTimeTelemetry>(
            "launch",
            [=] {
                // Leaves only the time the game itself needed. With 60 seconds in total, 10 for
                // the language, 15 for the login, 5 for the download question and none for the
                // simulation, 30 are reported.
                return stopwatch->Elapsed() - language->InteractiveTime() -
                       login->InteractiveTime() - askForDownload->InteractiveTime() -
                       simulation->InteractiveTime();
            })
        .End()
        .Build();
}

}  // namespace game
