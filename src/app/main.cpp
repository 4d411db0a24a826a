#include <malloc.h>

#include <chrono>
#include <cstdlib>
#include <cstring>
#include <iostream>
#include <thread>

#include "base/Exception.h"
#include "base/Files.h"
#include "base/ScopeGuard.h"
#include "base/Text.h"
#include "base/Url.h"
#include "devtools/Developer.h"
#include "devtools/fightsim/FightSimTable.h"
#include "devtools/fightsim/GameStateFightSim.h"
#include "devtools/launcher/LauncherStates.h"
#include "devtools/scenario/ScenarioLauncher.h"
#include "engine/Application.h"
#include "engine/Components.h"
#include "engine/assets/AddressableManager.h"
#include "engine/assets/AssetSystem.h"
#include "engine/device/Device.h"
#include "engine/device/Preferences.h"
#include "game/client/ZEK.h"
#include "game/config/GameConfig.h"
#include "game/config/ZEKConfig.h"
#include "game/fight/FightScript.h"
#include "game/fight/MultiplayerManager.h"
#include "game/flow/GameStateManager.h"
#include "game/startup/GameInitialization.h"
#include "game/startup/PlayFight.h"
#include "game/states/GameStateHome.h"
#include "game/states/GameStateLaunch.h"
#include "platform/core/Root.h"
#include "platform/login/LoginManager.h"
#include "render/Renderer.h"
#include "screens/Elements.h"
#include "simulation/session/NetworkRelay.h"
#include "simulation/session/Runners.h"
#include "social/discordclient/LocalDiscordClient.h"
#include "ui/Elements.h"
#include "ui/foundation/InputScript.h"
#include "ui/foundation/UserInterface.h"

namespace {

struct Arguments {
    bool Headless = false;
    int Frames = -1;
    std::string Screenshot;
    std::string Server;
    std::string Content;
    std::string Fight;
    std::string Input;
    bool Developer = false;
    bool FightSim = false;
    int HarnessIterations = 0;
    int Width = 1280, Height = 720;
};

Arguments Parse(int count, char** values) {
    Arguments arguments;
    for (int i = 1; i < count; ++i) {
        const std::string name = values[i];
        const auto value = [&]() -> std::string {
            if (i + 1 == count) throw base::ArgumentError(name + " needs a value");
            return values[++i];
        };
        if (name == "--headless") {
            arguments.Headless = true;
        } else if (name == "--developer") {
            arguments.Developer = true;
        } else if (name == "--fightsim") {
            arguments.FightSim = true;
        } else if (constexpr std::string_view harness = "--harness-iterations=";
                   name.starts_with(harness)) {
            const std::string text = name.substr(harness.size());
            const auto rounds = base::ParseNumber<int>(base::Trim(text));
            if (!rounds || *rounds <= 0)
                throw base::ArgumentError("Not a valid number of rounds: " + text);
            arguments.HarnessIterations = *rounds;
        } else if (name == "--frames") {
            const std::string text = value();
            const auto frames = base::ParseNumber<int>(text);
            if (!frames || *frames < 0)
                throw base::ArgumentError("Not a valid number of frames: " + text);
            arguments.Frames = *frames;
        } else if (name == "--screenshot") {
            arguments.Screenshot = value();
        } else if (name == "--server") {
            arguments.Server = value();
        } else if (name == "--content") {
            arguments.Content = value();
        } else if (name == "--fight") {
            arguments.Fight = value();
        } else if (name == "--input") {
            arguments.Input = value();
        } else if (name == "--size") {
            const std::string text = value();
            const auto sides = base::Split(text, 'x');
            const auto width = base::ParseNumber<int>(sides.front());
            const auto height = base::ParseNumber<int>(sides.back());
            if (sides.size() != 2 || !width || !height || *width <= 0 || *height <= 0)
                throw base::ArgumentError("Not a valid size (WIDTHxHEIGHT): " + text);
            arguments.Width = *width;
            arguments.Height = *height;
        } else {
            throw base::ArgumentError(
                "Unknown option " + name +
                "\nUsage: trov [--headless] [--frames N] [--screenshot FILE.png] [--server URL] "
                "[--content URL] [--fight NAME] [--input FILE] [--size WIDTHxHEIGHT] "
                "[--developer] [--fightsim] [--harness-iterations=N]");
        }
    }
    if (!arguments.Screenshot.empty() && !arguments.Headless) {
        throw base::ArgumentError("--screenshot needs --headless");
    }
    return arguments;
}

constexpr int FrameRate = 60;

/// Returns the latest tick of the current fight, or −1 if there is none.
int TickOfFight() {
    const auto fight = simulation::Runners::Instance().Find(simulation::FIGHT_RUNNER);
    return fight && fight->IsStarted() ? fight->VerifiedFrame()->Number() : -1;
}

/// Runs a frame of 1/60 s. Local fights run as fast as possible. Everything else runs in real time,
/// since the server and other players take time to answer.
void RunFrame(engine::Application& application) {
    const auto due =
        std::chrono::steady_clock::now() + std::chrono::microseconds(1'000'000 / FrameRate);
    application.Run(1);
    const auto* const manager = game::GameStateManager::Instance();
    const auto fight = simulation::Runners::Instance().Find(simulation::FIGHT_RUNNER);
    const bool isAlone = fight && fight->IsStarted() && !fight->IsOnline();
    if (!isAlone || manager->IsTransitioning()) std::this_thread::sleep_until(due);
}

/// Runs the game until it has reached a stable state, and prints the states that it passed.
void RunHeadless(engine::Application& application, ui::InputScript player,
                 game::FightScript fighter, int frames) {
    const auto* const manager = game::GameStateManager::Instance();
    const int limit = frames >= 0 ? frames : 60 * FrameRate;
    std::vector<std::string> states;
    int passed = 0;
    for (; passed < limit && (frames >= 0 || manager->IsTransitioning()); ++passed) {
        player.Play(application.World().Input);
        fighter.Play(application.World().Input, TickOfFight());
        RunFrame(application);
        const std::string& state = manager->CurrentStateName();
        if (states.empty() || states.back() != state) states.push_back(state);
    }
    std::cout << "Passed the states " << base::Join(states, ", ") << " in " << passed
              << " frames.\n";
    if (const auto root = game::ZEK::CurrentRoot()) {
        const auto& login = root->MustGetManagerOfType<platform::LoginManager>();
        if (login.IsLoggedIn()) std::cout << "Logged in as " << login.LocalPlayerID() << ".\n";
    }
    if (!player.Next().empty()) std::cout << "Next tap, not done yet: " << player.Next() << "\n";
    if (manager->IsTransitioning() && frames < 0)
        throw base::TimeoutError("The game didn't finish loading in time; see the log");
    if (manager->CurrentStateName() == game::GameStateNull::StateName) {
        throw base::InvalidOperationError("The game failed while loading; see the log");
    }
}

/// Plays a fight from the content as fast as possible, and prints who has won. If `ticks` isn't
/// negative, stops after that many ticks. Frames in which the fight stands still, for example
/// because the script has paused it, count as ticks.
void RunFight(engine::Application& application, const std::string& name, bool isTraining,
              game::FightScript player, int ticks) {
    const auto* const manager = game::GameStateManager::Instance();
    const auto result = game::PlayFight(name, isTraining);
    int still = 0;  // frames
    for (int last = -1; !result.IsDone();) {
        const int tick = TickOfFight();
        still = tick >= 0 && tick == last ? still + 1 : 0;
        last = tick;
        const bool isOver = tick >= ticks || tick + still > ticks;
        if (ticks >= 0 && !manager->IsTransitioning() && isOver) {
            std::cout << "Stopped the fight after " << tick << " ticks.\n";
            return;
        }
        player.Play(application.World().Input, tick);
        RunFrame(application);
    }
    const auto& [winner, wasLeft, seconds] = result.Get();
    if (wasLeft) {
        std::cout << "The player left the fight.";
    } else {
        std::cout << (winner.empty() ? "Nobody" : winner) << " won after "
                  << static_cast<int>(seconds) << " seconds.";
    }
    std::cout << " Back in " << manager->CurrentStateName() << ".\n";
}

/// Runs a batch of fights between computer players to its end, or for `frames` frames, and prints
/// the progress and the results.
void RunFightSim(engine::Application& application, const devtools::FightSim& batch, int frames) {
    const auto status = batch.StatusAsObservable().Subscribe(
        [](const std::string& line) { std::cout << line << std::endl; });
    for (; !batch.IsOver() && frames != 0; --frames) RunFrame(application);
    std::cout << devtools::FightSimTable::ToText(batch.Results());
}

/// Starts the mission loop at the home screen. In developer mode, it takes a memory snapshot after
/// each round.
base::Task<> PlayMissions(const Arguments& arguments) {
    return devtools::ScenarioLauncher::Start(
        arguments.HarnessIterations, arguments.Developer
                                         ? devtools::ScenarioLauncher::TakingMemorySnapshots()
                                         : devtools::MissionLoopScenario::Options());
}

/// Runs until all rounds are played. Throws if the game can't go on.
void RunMissions(engine::Application& application, const Arguments& arguments) {
    const auto played = PlayMissions(arguments);
    while (!played.IsDone()) {
        if (application.World().HasQuit()) throw base::CancelledError("The game was quit");
        RunFrame(application);
    }
    played.Get();
    std::cout << "Rounds played: " << arguments.HarnessIterations << ".\n";
}

/// Runs until the player closes the window, or for a given number of frames. If a fight or the
/// mission loop was requested, it begins once the player is logged in. In developer mode, the fight
/// is a training fight.
void RunWindow(engine::Application& application, const Arguments& arguments) {
    const auto* const manager = game::GameStateManager::Instance();
    const bool plays = arguments.HarnessIterations > 0;
    const bool isInLauncher = arguments.Developer && !plays;
    const auto hasArrived = [&] {
        const char* const start =
            isInLauncher ? devtools::GameStateSelector::StateName : game::GameStateHome::StateName;
        return manager->CurrentStateName() == start && !manager->IsTransitioning();
    };
    const bool begins = plays || !arguments.Fight.empty();
    int frames = arguments.Frames;
    while (begins && !hasArrived() && !application.World().HasQuit() && frames != 0) {
        application.Run(1);
        if (frames > 0) --frames;
    }
    if (begins && hasArrived()) {
        if (plays) {
            base::FireAndForget(PlayMissions(arguments));
        } else {
            base::FireAndForget(game::PlayFight(arguments.Fight, isInLauncher));
        }
    }
    if (!application.World().HasQuit()) application.Run(frames);
}

/// Returns null if `GameInitialization` should use the release configuration.
std::shared_ptr<game::GameConfig> ConfigFor(const Arguments& arguments) {
    using namespace game;
    std::shared_ptr<GameConfig> config;
    if (arguments.Developer || arguments.FightSim) config = devtools::LoadDeveloperConfig();
    if (arguments.FightSim) config->FirstGameState = devtools::GameStateFightSim::StateName;
    const bool playsMissions = arguments.HarnessIterations > 0;
    if (!playsMissions && arguments.Input.empty()) return config;
    if (!config) config = GameConfigLoader::LoadConfig(GameConfigPaths::ConfigFilePathRelease);
    if (!config) return nullptr;
    config->Debug.SkipTutorials = true;  // tutorials would get in the way of scripted input
    if (playsMissions)
        config->FirstGameState = GameStateLaunch::StateName;  // skips the developers' launcher
    return config;
}

void Run(const Arguments& arguments) {
    using Outputs = engine::ApplicationSettings::Outputs;
    const engine::Device& device = engine::Device::Current();
    engine::Preferences::Open(device.DataPath / "preferences.json");
    engine::RegisterComponents();
    engine::Application application(
        {.Title = "ZAVO",
         .Width = arguments.Width,
         .Height = arguments.Height,
         .Output = arguments.Headless ? Outputs::Offscreen : Outputs::Window});
    const engine::AssetSystem assets(
        {device.ContentPath, arguments.Content, device.CachePath / "content"});
    const ui::UserInterface interface(application, {ui::RegisterElements, ui::RegisterScreens});
    render::Renderer renderer(application);
    renderer.LoadResources();
    if (!arguments.Headless && device.GraphicsName.starts_with("llvmpipe")) {
        // With software rendering, the game is fast enough only without shadows, glow and
        // reflections.
        render::MxRenderingConfig::Instance.desiredScreenWorkload = {
            .enabled = true, .msaa = 1, .shaderLod = 0.5f, .staticRenderScale = 1};
    }

    base::Subscription discord;
    if (!arguments.Server.empty()) {
        game::ZEKConfig::DefaultDevUrl = arguments.Server;
        platform::Config server;
        server.URL = arguments.Server;
        discord = social::LocalDiscordClient::Install(server);
    }
    game::GameInitialization::OnBeforeSceneLoad(ConfigFor(arguments));
    const auto batch = arguments.FightSim ? devtools::AddFightSim() : nullptr;
    if (arguments.Developer) devtools::OpenTools();
    game::MultiplayerManager::Instance().CreateClient = [] {
        // The platform's server also hosts the relay.
        const auto root = game::ZEK::CurrentRoot();
        const auto server = base::Url::Parse(root ? root->Config().URL : "");
        if (!server) throw base::InvalidOperationError("There is no platform server");
        return std::make_shared<simulation::NetworkRelayClient>(server->Host, server->Port);
    };
    const base::ScopeGuard end([] {
        game::ZEK::DestoryIfInitialized();
        game::GameInitialization::Shutdown();
        engine::Preferences::Save();  // also saves developers' switches, which were only set
    });
    if (game::GameInitialization::State() != game::GameInitialization::States::Initialized) {
        throw base::InvalidOperationError("The game failed to start; see the log");
    }
    if (arguments.Headless) {
        application.Scenes().DrawsCameras = false;  // only the last picture is needed
        const std::filesystem::path input = arguments.Input.empty()
                                                ? device.ContentPath / "input/NewPlayer.taps"
                                                : std::filesystem::path(arguments.Input);
        const std::string player = base::ReadFile(input);
        const bool fights = !arguments.Fight.empty();
        const bool plays = arguments.HarnessIterations > 0;
        RunHeadless(application, ui::InputScript(player), game::FightScript(player),
                    fights || batch || plays ? -1 : arguments.Frames);
        if (plays) {
            RunMissions(application, arguments);
        } else if (batch) {
            RunFightSim(application, *batch, arguments.Frames);
        } else if (fights) {
            RunFight(application, arguments.Fight, arguments.Developer, game::FightScript(player),
                     arguments.Frames);
        }
    } else {
        RunWindow(application, arguments);
    }
    if (!arguments.Screenshot.empty()) {
        application.Scenes().DrawsCameras = true;
        application.Scenes().RenderFrame();
        base::WriteFile(arguments.Screenshot, engine::EncodePng(application.ReadScreen()));
    }
    if (batch && batch->HasFailed())
        throw base::InvalidOperationError("Some fights of the batch failed");
}

}  // namespace

int main(int count, char** values) {
    // Use only two memory arenas. With one for each of the many threads, most of the program's
    // memory would be gaps in them.
    mallopt(M_ARENA_MAX, 2);
    // Return the memory of images and sounds to the system as soon as it is freed. It would leave
    // gaps, too.
    mallopt(M_MMAP_THRESHOLD, 1 << 20);
    // Keep the memory that each frame needs again. Software rendering would otherwise return it and
    // request it anew hundreds of times per frame.
    mallopt(M_TRIM_THRESHOLD, 32 << 20);
    int result = 0;
    try {
        Run(Parse(count, values));
    } catch (const std::exception& error) {
        std::cerr << "trov: " << error.what() << "\n";
        result = 1;
    }
    // Don't destroy static objects: other threads may still be using them, for example to generate
    // a fighter or to establish a connection.
    std::cout.flush();
    std::_Exit(result);
}
