#pragma once

#include "game/steps/fight/ReadinessSteps.h"
#include "game/steps/fight/SimulationSteps.h"

namespace game {

/// A fight against another player. The client is in a room with the opponent; each device brings
/// its own team, the left one.
class Behaviour_InitLattixMultiplayer : public Behaviour_InitLattixBase {
public:
    /// In ticks; a fight can't ask for less.
    static constexpr int32_t MinChecksumInterval = 60;

    Behaviour_InitLattixMultiplayer(FightDataPtr fight, RelayClientPtr client);

protected:
    base::AnyTask DoTask(GameStateContext& context) override;

private:
    static base::Task<> Start(FightDataPtr fight, RelayClientPtr client, PreloaderPtr preloader,
                              GameState& state);

    const RelayClientPtr _client;
};

}  // namespace game
