/*
 * Sets up the fight's scene and runs a session for two players in step with the application. The
 * constructor registers the components and builds the root node, Start picks the fight's data and
 * creates the session, and Step advances both by ticks of 1/60 s. Fight, Energy, IsTraining and
 * Buttons are read when a fight starts, so set them before Begin or Start.
 */
#include "fight/session/FightTesting.h"

#include "base/testing/Waiting.h"
#include "engine/Components.h"
#include "engine/cameras/CameraBrain.h"
#include "engine/core/World.h"
#include "engine/graphics/Camera.h"
#include "fight/Components.h"
#include "fight/arenas/Arena.h"
#include "fight/camera/GameplayCameraExtension.h"
#include "fight/input/GameInput.h"
#include "fight/session/FightingViewUpdater.h"
#include "fight/timelines/TimelineController.h"
#include "fight/visuals/GameBehaviour.h"
#include "fight/visuals/VisualEntityManager.h"
#include "fight/visuals/VisualTeamManager.h"
#include "simulation/fight/commands/FightCommands.h"
#include "simulation/session/Runners.h"
#include "simulation/setup/FightData.h"
#include "simulation/variables/VariableConstants.h"

namespace fight {

FightScreen::FightScreen(const engine::ApplicationSettings& settings,
                         const std::filesystem::path& content)
    : Application(settings), _content(content) {
    engine::RegisterComponents();
    render::RegisterComponents();
    fight::RegisterComponents();
    // The assets must be ready before Load fetches the timeline events below.
    base::Await(_assets.Initialize());
    engine::Node& root = engine::Node::Create("Fight");
    // FightingViewUpdater looks for the VisualEntityManager on its own node, so the root is
    // activated only when its components are complete.
    root.SetActive(false);
    root.AddComponent<VisualTeamManager>();
    root.AddComponent<VisualEntityManager>();
    root.AddComponent<TimelineController>().VfxEvents =
        dynamic_cast<VfxTimelineEvents*>(Load<engine::DataAsset>("timelines/Common"));
    root.AddComponent<GameInput>();
    root.AddComponent<GameBehaviour>();
    root.AddComponent<FightingViewUpdater>();
    root.SetActive(true);
}
// Runs before the members are destroyed, so the sessions end while the content and the application
// still exist. It ends all sessions of Runners, not just this one's.
FightScreen::~FightScreen() { simulation::Runners::Instance().ShutdownAll(); }

void FightScreen::Begin(bool skipIntros) {
    Start(skipIntros);
    Step(3);
    if (Buttons) Game->PollInput = Buttons;
    for (const int player : {0, 1}) {
        Game->SendCommand(player, std::make_shared<simulation::CommandPlayerReady>());
    }
}

void FightScreen::Start(bool skipIntros) {
    simulation::AssetDatabase& assets = _simulation->Assets;
    const auto& data = *assets.FindByPath<simulation::FightData>("Lattix/DB/Fights/" + Fight);
    auto config = std::make_shared<simulation::RuntimeConfig>();
    config->Map.Id = assets.IdOf("Lattix/DB/Maps/Courtyard");
    config->SimulationConfig.Id = assets.IdOf("Lattix/DB/Configs/SimulationConfig");
    config->PlayerCount = 2;
    // Fixed, so that the seed is no source of differences between test runs.
    config->Seed = 7;
    config->SkipIntros = skipIntros;
    config->IsTraining = IsTraining;
    // Rules and Assets are members of _simulation, so each is passed along with the shared pointer
    // that owns it.
    Game = simulation::Runners::Instance().Start({.Id = simulation::FIGHT_RUNNER,
                                                  .Rules = {_simulation, &_simulation->Rules},
                                                  .Assets = {_simulation, &_simulation->Assets},
                                                  .RuntimeConfig = config,
                                                  .PlayerCount = 2});
    for (const int player : {0, 1}) {
        // A copy, so the changes below don't reach the fight's data in the database.
        simulation::RuntimePlayer team = player == 0 ? data.Left : data.Right;
        // With 0, the team keeps the variables from the fight's data.
        if (Energy) {
            team.TeamVariables.push_back({simulation::VariableConstants::energy, Energy});
        }
        if (Buttons) {
            team.MainCharacter.AISettings.HasAI = team.BenchCharacter.AISettings.HasAI = false;
        }
        Game->AddPlayer(player, team);
    }
}

void FightScreen::Step(int ticks) {
    // The simulation goes first, so the application frame after it can show the new tick. Step(60)
    // covers one second; 0 or less does nothing.
    for (; ticks > 0; --ticks) {
        simulation::Runners::Instance().Update(1.0 / 60);
        Application.Run(1);
    }
}

void FightScreen::AddArena() {
    engine::Node& place = engine::Node::Create("Arena");
    place.SetActive(false);
    auto& arena = place.AddComponent<Arena>();
    arena.Text = Load<engine::BytesAsset>("arenas/courtyard");
    arena.Solid = Load<engine::Shader>("shaders/ArenaSolid");
    arena.Sky = Load<engine::Shader>("shaders/ArenaSky");
    arena.Motes = Load<engine::Shader>("shaders/ArenaMotes");
    place.SetActive(true);
}

engine::Node& FightScreen::AddCamera() {
    engine::Node& camera = engine::Node::Create("Camera");
    camera.AddComponent<engine::Camera>();
    camera.AddComponent<engine::CameraBrain>();
    // The virtual camera sits on a node of its own; the caller gets the node with the real camera.
    engine::Node& place = engine::Node::Create("Gameplay");
    place.SetActive(false);
    place.AddComponent<engine::VirtualCamera>().FieldOfView = 38;
    place.AddComponent<GameplayCameraExtension>().Settings =
        dynamic_cast<GameplayCameraSettings*>(Load<engine::DataAsset>("arenas/GameplayCamera"));
    place.SetActive(true);
    return camera;
}

}  // namespace fight
