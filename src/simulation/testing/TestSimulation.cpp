/*
 * Builds a running simulation from the content directory and, for TestFight, brings it to the
 * point where the fight begins. TestContent loads the assets, TestSimulation creates the
 * simulation and its frame from them, and Run advances that frame with whatever `_input` holds.
 * TestFight fills `_input` for one tick to add both players and then clears it. The order of the
 * members in the class matters: content, simulation, frame and the reference `F` are initialized
 * one after the other, each from those before it.
 */
#include "simulation/testing/TestSimulation.h"

#include "base/Files.h"
#include "simulation/core/Prototypes.h"
#include "simulation/fight/commands/FightCommands.h"
#include "simulation/fight/fighters/TeamUtils.h"
#include "simulation/fight/fighters/WorldStateMachine.h"
#include "simulation/model/MatchComponents.h"
#include "simulation/variables/VariableConstants.h"

namespace simulation {

TestContent::TestContent() {
    // The path is relative, so tests must be started from the directory that contains `content`;
    // otherwise the iterator throws.
    for (const auto& file : std::filesystem::directory_iterator("content/simulation")) {
        Assets.AddContent(base::ReadFile(file.path()));
    }
}

TestSimulation::TestSimulation(std::string_view content, std::string_view config)
    : _simulation([&] {
          // Added before the simulation is constructed, so that `config` can name an object from
          // the additional content.
          if (!content.empty()) Content.Assets.AddContent(content);
          auto settings = std::make_shared<RuntimeConfig>();
          // A fixed seed keeps the results of tests repeatable.
          settings->Seed = 1;
          settings->PlayerCount = 2;
          settings->SkipIntros = true;
          settings->Map = AssetRef<Map>(Content.Assets.IdOf("Lattix/DB/Maps/Courtyard"));
          settings->SimulationConfig = AssetRef<SimulationConfigBase>(Content.Assets.IdOf(config));
          return std::make_unique<Simulation>(Content.Rules, Content.Assets, settings, 60);
      }()),
      _frame(std::make_unique<Frame>(_simulation->Context())),
      F(*_frame) {
    _simulation->Start(F);
}

// Each tick gets the same `_input`, so anything a derived class puts there is sent again until it
// is cleared.
void TestSimulation::Run(int ticks) {
    for (int i = 0; i < ticks; ++i) _simulation->Tick(F, _input, true);
}

EntityRef TestSimulation::World() const { return F.SingletonEntity<WorldComponent>(); }

RuntimePlayer TestPlayer(const AssetDatabase& assets) {
    const auto character = [&assets](const std::string& prototype, const char* special1,
                                     const char* special2) {
        const auto special = [&](const char* name) {
            // Special attacks are found below the path of their fighter, such as
            // "Lattix/DB/Fighters/Aska/Specials/RisingTide".
            return SpecialSetupData{.SpecialAttackId = AssetRef<SpecialAttack>(
                                        assets.IdOf(prototype + "/Specials/" + name))};
        };
        return CharacterSetupData{
            .CharacterPrototype = AssetRef<EntityPrototype>(assets.IdOf(prototype)),
            .Identifier = prototype,
            .Special1 = special(special1),
            .Special2 = special(special2),
            .HealthModifiers = {.StartingHealthPercent = 1, .MaxHPMultiplier = 1},
            // As for heroes from the server, who block much better than the simulation's default.
            .InitialVariables = {{VariableConstants::block_defense, 150}}};
    };
    RuntimePlayer player;
    player.MainCharacter = character("Lattix/DB/Fighters/Aska", "RisingTide", "Undertow");
    player.BenchCharacter = character("Lattix/DB/Fighters/Borin", "Landslide", "Avalanche");
    return player;
}

TestFight::TestFight(const std::function<void(RuntimePlayer&)>& left, std::string_view content,
                     std::string_view config)
    : TestSimulation(content, config) {
    for (int i = 0; i < PLAYER_COUNT; ++i) {
        // Each player gets separate data, so changes by `left` don't reach the second player. They
        // are made before the data goes into the input.
        auto player = std::make_shared<RuntimePlayer>(TestPlayer(Content.Assets));
        if (i == 0 && left) left(*player);
        _input.Players[i].Added = player;
        // Joining and reporting ready happen in the same tick.
        _input.Players[i].Command = std::make_shared<CommandPlayerReady>();
    }
    Run();
    // Without this, the ticks below would add the players and send the ready command again. The
    // loop that follows has no limit, so the content and settings must let the world reach the
    // Fight state.
    _input = {};
    while (WorldStateMachine::GetWorldState(F) != WorldStateType::Fight) Run();
}

EntityRef TestFight::Team(int id) const { return TeamUtils::GetTeamByID(F, id); }

// Looked up in the frame on each call, not remembered from the start of the fight.
EntityRef TestFight::Main(int id) const { return TeamUtils::GetMainFighter(F, Team(id)); }

EntityRef TestFight::Bench(int id) const { return TeamUtils::GetBenchFighter(F, Team(id)); }

}  // namespace simulation
