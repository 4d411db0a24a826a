#pragma once

#include "game/steps/fight/ReadinessSteps.h"
#include "game/steps/fight/SimulationSteps.h"

namespace game {

/// Starts a fight against another player. The client must be in a room with the opponent. Each
/// device adds its own team, which is the left one there.
class Behaviour_InitLattixMultiplayer : public Behaviour_InitLattixBase {
public:
    /// In ticks. Smaller positive values in a fight's setup are raised to this minimum.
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
