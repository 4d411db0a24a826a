/*
 * Runs a batch of fights as a game state. `AddFightSim` provides the configuration file and
 * registers a state that shares the new batch with the caller. Entering the state opens the window
 * first and then starts the batch.
 */
#include "devtools/fightsim/GameStateFightSim.h"

#include "base/Files.h"
#include "devtools/fightsim/FightSimWindow.h"
#include "engine/device/Device.h"
#include "engine/device/Log.h"
#include "game/flow/GameStateManager.h"

namespace devtools {

void GameStateFightSim::OnStateEntered() {
    FightSimWindow::Open(_batch);
    base::FireAndForget(_batch->BeginSim());
}

std::shared_ptr<const FightSim> AddFightSim() {
    const engine::Device& device = engine::Device::Current();
    const std::filesystem::path config = device.DataPath / FightSim::ConfigFile;
    // An existing file is left alone, so edits to it are kept.
    if (!std::filesystem::exists(config)) {
        base::WriteFile(config, base::ReadFile(device.ContentPath / FightSim::ConfigFile));
        engine::Log::Information("FightSim: Wrote a sample configuration: " + config.string());
    }
    auto batch = std::make_shared<FightSim>();
    game::GameStateManager::GetOrCreateInstance().AddState(
        std::make_unique<GameStateFightSim>(batch));
    return batch;
}

}  // namespace devtools
