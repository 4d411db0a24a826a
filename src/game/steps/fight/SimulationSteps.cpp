/*
 * Prepares and starts the simulation of a fight, shuts it down, and pauses that of the menus. An
 * offline start reads the map from the scene, loads the content, builds the config, preloads the
 * assets of the config and of both players, loads the views and then starts the session. The step
 * and its coroutine share one preloader: the coroutine passes it through the loading calls, and
 * the step reads its timings for telemetry. Steps reach running simulations through the `Runners`
 * singleton and a runner name, not through a stored session.
 */
#include "game/steps/fight/SimulationSteps.h"

#include "base/CompositeFormat.h"
#include "base/Exception.h"
#include "base/Guid.h"
#include "engine/core/World.h"
#include "engine/device/Log.h"
#include "fight/figures/Figure.h"
#include "fight/visuals/GameBehaviour.h"
#include "game/flow/GameState.h"
#include "game/flow/GameStateContext.h"
#include "simulation/core/Log.h"
#include "simulation/session/Runners.h"

namespace game {

using simulation::AssetGuid;
using simulation::AssetRef;
using simulation::RuntimePlayer;

std::shared_ptr<simulation::RuntimeConfig> CreateConfig(SimulationContent& content,
                                                        const std::string& map) {
    auto config = std::make_shared<simulation::RuntimeConfig>();
    config->Map = AssetRef<simulation::Map>(content.Assets.IdOf(map));
    config->SimulationConfig = AssetRef<simulation::SimulationConfigBase>(
        content.Assets.IdOf("Lattix/DB/Configs/SimulationConfig"));
    config->RunnerId = FIGHT_RUNNER;
    return config;
}

void InitLogStream() {
    using simulation::LogLevel;
    // The callback ignores the level it receives and writes each message it gets as an error,
    // which fits the `Error` level requested here.
    simulation::Log::Init(LogLevel::Error,
                          [](LogLevel, std::string_view message) { engine::Log::Error(message); });
}

std::shared_ptr<simulation::RuntimeConfig> LocalConfigOf(const simulation::FightData& fight,
                                                         SimulationContent& content,
                                                         const std::string& map) {
    auto config = CreateConfig(content, map);
    // Seed 0 means that none was chosen, so a hash of a new GUID varies the fight. Another value,
    // such as 42, is used unchanged.
    config->Seed = fight.Seed ? fight.Seed : static_cast<int32_t>(base::HashOf(base::NewGuid()));
    config->PlayerCount = 2;
    config->SkipIntros = fight.SkipIntros;
    config->TimeLimitSeconds = fight.TimeLimitSeconds;
    config->WorldVariables = fight.WorldVariables;
    return config;
}

std::shared_ptr<simulation::Session> StartLocally(
    const simulation::FightData& fight, const std::shared_ptr<SimulationContent>& content,
    std::shared_ptr<const simulation::RuntimeConfig> config) {
    InitLogStream();
    simulation::SessionArguments arguments = SimulationContent::ArgumentsFor(content, FIGHT_RUNNER);
    // Must come before the next line, which moves `config` away and leaves it null.
    arguments.PlayerCount = config->PlayerCount;
    arguments.RuntimeConfig = std::move(config);
    arguments.IsRecorded = true;
    auto session = simulation::Runners::Instance().Start(std::move(arguments));
    // The players join after the start, left in slot 0 and right in slot 1. This matches the
    // player count of 2 from `LocalConfigOf`.
    session->AddPlayer(0, fight.Left);
    session->AddPlayer(1, fight.Right);
    return session;
}

std::map<std::string, std::string> Behaviour_InitLattixBase::BuildTelemetryMetadata() const {
    const auto text = [](base::Ticks time) {
        return base::CompositeFormat("{0:F3}", std::chrono::duration<double>(time).count());
    };
    // What remains after interactive time and preloading is reported as the start of the
    // simulation. With 10 s elapsed, 2 s interactive and 5 s of preloading, that is 3 s. With 6 s
    // elapsed it would be -1 s, which the `max` below raises to 0.
    const base::Ticks rest = ElapsedTime() - InteractiveTime() - _preloader->PreloadElapsed;
    return {{"assets_walked", std::to_string(_preloader->AssetsWalked)},
            {"preload_s", text(_preloader->PreloadElapsed)},
            {"simconfig_preload_s", text(_preloader->SimConfig)},
            {"character_preload_s", text(_preloader->Characters)},
            {"scripts_preload_s", text(_preloader->Scripts)},
            {"sim_init_s", text(std::max(rest, base::Ticks::zero()))}};
}

// Searches the current world, so the arena scene must be loaded before a step that calls this.
std::string Behaviour_InitLattixBase::MapOfScene() {
    const auto* const map = engine::World::Current().Find<fight::MapData>();
    if (!map) throw base::InvalidOperationError("No map data found in scene.");
    return map->Asset;
}

// The member pointer selects the duration in the preloader that belongs to this pass.
// `BuildTelemetryMetadata` reports it separately from those of characters and scripts.
base::Task<> Behaviour_InitLattixBase::PreloadConfig(PreloaderPtr preloader, ContentPtr content,
                                                     AssetGuid config) {
    return LattixAssetsPreloader::PreloadFromRootsAsync(
        std::move(preloader), std::move(content), {config}, &LattixAssetsPreloader::SimConfig);
}

base::Task<> Behaviour_InitLattixBase::PreloadPlayer(PreloaderPtr preloader, ContentPtr content,
                                                     RuntimePlayer player) {
    // The pointers refer to the coroutine's own copy of `player`, so they stay valid while it is
    // suspended.
    for (const auto* character : {&player.MainCharacter, &player.BenchCharacter}) {
        co_await LattixAssetsPreloader::PreloadFromRootsAsync(preloader, content,
                                                              {character->CharacterPrototype.Id},
                                                              &LattixAssetsPreloader::Characters);
        std::vector<AssetGuid> scripts;
        // Scripts hang on the character itself and on both of its specials. They are gathered into
        // one list so that a single pass loads them.
        for (const auto* list :
             {&character->Scripts, &character->Special1.Scripts, &character->Special2.Scripts}) {
            for (const simulation::ServerScript& script : *list) {
                scripts.push_back(script.Script.Id);
            }
        }
        co_await LattixAssetsPreloader::PreloadFromRootsAsync(
            preloader, content, std::move(scripts), &LattixAssetsPreloader::Scripts);
    }
}

// Must run after the preloading passes, because it reads the addresses from `preloader->Views`.
// Assets are loaded one after another, while the preparation of their figures is awaited together
// at the end.
base::Task<> Behaviour_InitLattixBase::LoadViews(PreloaderPtr preloader, GameState& state) {
    std::vector<base::Task<>> figures;  // each one keeps a worker busy for some tenths of a second
    for (const std::string& address : preloader->Views) {
        const auto* const view = co_await state.LoadAssetAsync<engine::NodeAsset>(address);
        // A view that comes back null is skipped, and the fight still starts.
        if (view) figures.push_back(fight::PrepareFigures(view->Tree()));
    }
    co_await base::WhenAll(std::move(figures));
}

Behaviour_InitLattixLocal::Behaviour_InitLattixLocal(FightDataPtr fight, bool isTraining)
    : Behaviour_InitLattixBase("Behaviour_InitLattixLocal", std::move(fight)),
      _isTraining(isTraining) {}

base::AnyTask Behaviour_InitLattixLocal::DoTask(GameStateContext& context) {
    // The coroutine gets its own copies of the shared pointers, but only a reference to the state,
    // which must therefore outlive it.
    return Start(_fight, _isTraining, _preloader, context.CurrentState());
}

base::Task<> Behaviour_InitLattixLocal::Start(FightDataPtr fight, bool isTraining,
                                              PreloaderPtr preloader, GameState& state) {
    const std::string map = MapOfScene();
    const ContentPtr content = co_await SimulationContent::Load();
    const auto config = LocalConfigOf(*fight, *content, map);
    config->IsTraining = isTraining;
    co_await PreloadConfig(preloader, content, config->SimulationConfig.Id);
    for (const RuntimePlayer* player : {&fight->Left, &fight->Right}) {
        co_await PreloadPlayer(preloader, content, *player);
    }
    co_await LoadViews(preloader, state);

    // The returned session isn't kept. `Behaviour_DeInitLattix` ends it later by the name of its
    // runner.
    StartLocally(*fight, content, config);
}

BehaviourStatus Behaviour_DeInitLattix::OnUpdate(GameStateContext&) {
    try {
        simulation::Runners::Instance().Shutdown(FIGHT_RUNNER);
    } catch (const std::exception& error) {
        // A failed shutdown is only logged, so that the steps after this one can still run.
        engine::Log::Warning(std::string("DeInitLattix: exception during runner.Shutdown(): ") +
                             error.what());
    }
    return BehaviourStatus::Succeeded;
}

BehaviourStatus Behaviour_SetLattixFESimPaused::OnUpdate(GameStateContext&) {
    if (const auto menus = simulation::Runners::Instance().Find(MENU_RUNNER)) {
        // The flag is assigned, not toggled, so running the step twice with the same value does no
        // harm.
        menus->IsUpdateDisabled = _paused;
    }
    return BehaviourStatus::Succeeded;
}

}  // namespace game
