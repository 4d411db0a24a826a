/*
 * Starts a two-player fight from test content in the shared `Runners` instance, adds both players,
 * runs three ticks and then reports the players ready. After that, the owner advances the fight
 * through `Step`, and the destructor shuts its runner down.
 */
#include "devtools/testing/RunningFight.h"

#include "simulation/fight/commands/FightCommands.h"
#include "simulation/session/Runners.h"
#include "simulation/setup/FightData.h"

namespace devtools {

using simulation::Runners;

RunningFight::RunningFight(bool isTraining, std::shared_ptr<simulation::RelayClient> relay) {
    simulation::AssetDatabase& assets = _content->Assets;
    const auto& data = *assets.FindByPath<simulation::FightData>("Lattix/DB/Fights/Computers");
    const auto config = std::make_shared<simulation::RuntimeConfig>();
    config->Map.Id = assets.IdOf("Lattix/DB/Maps/Courtyard");
    config->SimulationConfig.Id = assets.IdOf("Lattix/DB/Configs/SimulationConfig");
    config->PlayerCount = 2;
    config->Seed = 7;
    config->SkipIntros = true;
    config->IsTraining = isTraining;
    // The pointers to `Rules` and `Assets` share ownership of the whole `_content`, which thus
    // stays alive for as long as either is held.
    Game = Runners::Instance().Start({.Id = simulation::FIGHT_RUNNER,
                                      .Rules = {_content, &_content->Rules},
                                      .Assets = {_content, &_content->Assets},
                                      .RuntimeConfig = config,
                                      .PlayerCount = 2,
                                      .Relay = std::move(relay)});
    Game->AddPlayer(0, data.Left);
    Game->AddPlayer(1, data.Right);
    Step(3);
    for (const int player : {0, 1}) {
        Game->SendCommand(player, std::make_shared<simulation::CommandPlayerReady>());
    }
}

// The runner is found by its id and not through `Game`, so only one of these objects should exist
// at a time.
RunningFight::~RunningFight() { Runners::Instance().Shutdown(simulation::FIGHT_RUNNER); }

void RunningFight::Step(int ticks) {
    // A tick is 1/60 of a second, so `Step(3)` simulates 0.05 seconds. Zero or a negative count
    // does nothing.
    for (; ticks > 0; --ticks) Runners::Instance().Update(1.0 / 60);
}

}  // namespace devtools
