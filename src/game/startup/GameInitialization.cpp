/*
 * Starts and stops the game around one set of services. `OnBeforeSceneLoad` registers handlers and
 * components, adds entries to the frame loop, and then gets a config; if there is one,
 * `InitializeGame` validates the version, loads the services and switches to the boot state.
 * `state` records how far this has come, and remains where it was if an exception ends the start
 * early. `Shutdown` removes the loop entries, shuts down the services and resets `state`.
 */
#include "game/startup/GameInitialization.h"

#include "engine/core/Template.h"
#include "engine/core/World.h"
#include "engine/device/Log.h"
#include "fight/Components.h"
#include "fight/input/GameInput.h"
#include "game/config/GameConfig.h"
#include "game/diagnostics/CrashBreadcrumbs.h"
#include "game/diagnostics/CrashReportInitializer.h"
#include "game/diagnostics/ExceptionHandler.h"
#include "game/diagnostics/UIPerformanceManager.h"
#include "game/downloads/DownloadGameService.h"
#include "game/fight/FightControls.h"
#include "game/fight/FightLink.h"
#include "game/flow/GameStateManager.h"
#include "game/flow/SetupConfig.h"
#include "game/frontstage/Components.h"
#include "game/handlers/HandlerFamilies.h"
#include "game/login/keychain/PrefStoreReset.h"
#include "game/scenes/AndroidBackButtonHandler.h"
#include "game/scenes/ClearedDepthPanel.h"
#include "game/scenes/Home.h"
#include "game/scenes/HomeStage.h"
#include "game/scenes/Launch.h"
#include "game/scenes/SettingsStartup.h"
#include "game/services/BootDependencies.h"
#include "game/services/BootServices.h"
#include "game/services/InputService.h"
#include "game/services/LocalStoreLanguageSelection.h"
#include "game/services/LogService.h"
#include "game/states/GameStateBoot.h"
#include "game/states/GameStateFactory.h"
#include "game/wiring/ToastHandlers.h"
#include "render/Renderer.h"
#include "screens/Elements.h"
#include "simulation/session/Runners.h"
#include "ui/Elements.h"
#include "ui/core/lattix/LattixAssetLoader.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/foundation/toasts/ToastService.h"
#include "ui/frontstage/CameraSprites.h"

namespace game::GameInitialization {
namespace {

using engine::Log::Information;

/// Names of the entries in the frame loop.
constexpr const char *FightInputEntry = "FightInput", *SimulationEntry = "Simulation",
                     *CameraSpritesEntry = "CameraSprites";

// Changed only by `InitializeGame` and `Shutdown`. If validating the version throws, it is still
// `UnInitialized`; if loading a service throws, it stays at `Initializing`.
States state = States::UnInitialized;

// Adds the services first and initializes them together afterwards. The service locator is set
// only when that has succeeded, so a service that needs another one in its `Initialize` must use
// the provider it is given, not the locator.
void LoadGameServices(const std::shared_ptr<const GameConfig>& config) {
    engine::GameServices& services = Services();
    GameStateManager& states = GameStateManager::GetOrCreateInstance();
    // The manager needs its states before `EnterBootGameState` asks it to switch to one of them.
    for (const auto& entry : GameStateFactory().Registered()) states.AddState(entry.Create());
    services.AddService(states);
    services.AddService(std::make_shared<AddressableService>());
    services.AddService(std::make_shared<UiMaterialResidencyService>());
    services.AddService(std::make_shared<AudioService>());
    services.AddService(std::make_shared<ClientStringsService>());
    services.AddService(std::make_shared<LocalStoreLanguageSelection>());
    services.AddService(MemoryMonitorService::Create());
    services.AddService(DownloadGameService::Create());
    services.AddService(ui::ToastService::Get());
    // Undone by `EndToasts` in `Shutdown`.
    ConsumeToasts(ui::ToastService::Instance());
    services.AddService(std::make_shared<LogService>());
    services.AddService(std::make_shared<CrashReportInitializer>());
    services.AddService(std::make_shared<InputService>());
    services.AddService(AndroidGameModeService::Create());
    services.Initialize(config);
    Information("Game services initialized.");
    engine::ServiceLocator::Initialize(&services);
    Information("Service locator initialized.");
    Information("Game services loaded.");
}

// Requires `LoadGameServices` to have run, as that adds the state manager to the services.
void EnterBootGameState(const std::shared_ptr<const GameConfig>& config) {
    Services().GetService<GameStateManager>().SwitchState<GameStateBoot>(
        std::make_shared<GameStateBoot::BootConfig>(config));
    Information("Entered boot game state.");
}

void InitializeGame(const std::shared_ptr<GameConfig>& config) {
    Information("Validating version.");
    // Comes before `state` changes, so that a version that is refused leaves the game
    // uninitialized.
    config->ValidateAndSaveVersion();
    Information("Initializing game with config: " + config->ID + " (" + config->Version + ")");
    state = States::Initializing;
    LoadGameServices(config);
    EnterBootGameState(config);
    state = States::Initialized;
    Information("Game initialized successfully.");
}

}  // namespace

// Created on the first call and kept until the program ends. `Shutdown` shuts down the services in
// it but not the object itself, so the next start uses the same one.
engine::GameServices& Services() {
    static engine::GameServices services;
    return services;
}

States State() { return state; }
// Also true after a start that failed while loading the services, until `Shutdown` resets the
// state.
bool IsGameInitializedOrInitializing() { return state != States::UnInitialized; }

// Registrations and loop entries come before the config and outside the `try`: they are made even
// if no config is found, and an exception from them reaches the caller.
void OnBeforeSceneLoad(std::shared_ptr<GameConfig> config) {
    Information("Initializing game...");
    UseHandlerFamilies();
    render::RegisterComponents();
    fight::RegisterComponents();
    ui::RegisterComponents();
    ui::RegisterScreenComponents();
    engine::ComponentClasses::Add<AndroidBackButtonHandler, BootDependencies, ClearedDepthPanel,
                                  FightControls, FightLink, Home, HomeStage, Launch,
                                  SettingsStartup, UIPerformanceManager>();
    RegisterFrontStageComponents();
    // Must be inserted before `FightInputEntry`, which is placed relative to it. The order within
    // a frame becomes `FightInput`, `Simulation`, `Update`.
    engine::World::Current().Loop.InsertBefore(
        engine::FrameLoop::Update,
        {SimulationEntry,
         [] { simulation::Runners::Instance().Update(engine::Time().delta); },
         {}});
    engine::World::Current().Loop.InsertAfter(
        engine::FrameLoop::VirtualCameras, {CameraSpritesEntry, &ui::CameraSprite::PlaceAll, {}});
    // Sample the input after the interface has handled its events, but before the simulation ticks
    // of the same frame.
    engine::World::Current().Loop.InsertBefore(
        SimulationEntry, {FightInputEntry,
                          [] {
                              // The loop entry exists from the start of the game, but the input
                              // may not; without an instance the frame has nothing to sample.
                              if (auto* const input = fight::GameInput::Instance()) {
                                  input->Sample();
                              }
                          },
                          {}});
    CrashBreadcrumbs::TrackScreens();
    ExceptionHandler::Init();
    try {
        Information("Loading game config...");
        // Reads the file only if the caller passed no config. If the loader returns null as well,
        // `state` remains `UnInitialized`.
        if (!config) config = GameConfigLoader::LoadConfig(GameConfigPaths::ConfigFilePathRelease);
        if (config) InitializeGame(config);
    } catch (const std::exception& error) {
        engine::Log::Error(std::string("Failed to initialize game: ") + error.what());
    }
}

void ApplyDebugConfig(const DebugConfig& config) {
    // The reset isn't awaited, so it may still be running when this method returns.
    if (config.ResetPlayer) base::FireAndForget(PrefStoreReset::ResetPlayer());
}

// Stops what runs per frame before taking away what it uses. The locator is cleared before the
// services shut down, so they can't be resolved through it while they are going away.
void Shutdown() {
    // The start may have failed before the toast service was created.
    if (ui::ToastService::IsInitialized()) EndToasts();
    simulation::Runners::Instance().ShutdownAll();
    engine::World::Current().Loop.Remove(FightInputEntry);
    engine::World::Current().Loop.Remove(SimulationEntry);
    engine::World::Current().Loop.Remove(CameraSpritesEntry);
    engine::ServiceLocator::Initialize(nullptr);
    Services().Shutdown();
    // These settings are static and outlive the services, so without clearing them the next start
    // in the same process would find the old ones.
    SetupConfig::Clear();
    SetupConfig::BackToUIState.clear();
    ui::LattixAssetLoader::SetLoader(nullptr);
    ui::GameUIManager::Destroy();
    // Set last, so the game counts as initialized until the whole shutdown is done.
    state = States::UnInitialized;
}

}  // namespace game::GameInitialization
