/*
 * Declares the step that starts a fight from a replay. It has no fight data, so its telemetry
 * carries an empty fight ID.
 */
#pragma once

#include "game/fight/Replay.h"
#include "game/steps/fight/SimulationSteps.h"

namespace game {

class Behaviour_InitLattixReplay : public Behaviour_InitLattixBase {
public:
    explicit Behaviour_InitLattixReplay(ReplayConfig config);

protected:
    base::AnyTask DoTask(GameStateContext& context) override;

private:
    static base::Task<> Start(ReplayConfig config, PreloaderPtr preloader, GameState& state);

    const ReplayConfig _config;
};

}  // namespace game
