#pragma once

#include "game/flow/TrovBehaviour.h"
#include "trov/services/fighting/common/v1/fighting.fwd.h"

/// What a fight's HUD needs around the fight.
namespace game {

using FightSetupPtr = std::shared_ptr<const trov::services::fighting::common::v1::FightSetup>;

/// Tells the interface who will fight, and readies what the HUD works with.
class Behaviour_InitHud : public TrovTimedBehaviour {
public:
    static constexpr const char* HUDImageCacheName = "HUD";

    /// Fighters tell of themselves where no server has set up the fight, and in replays, where
    /// others fight.
    explicit Behaviour_InitHud(FightSetupPtr fightSetup, bool isReplay = false)
        : TrovTimedBehaviour("Behaviour_InitHud"),
          _fightSetup(std::move(fightSetup)),
          _isReplay(isReplay) {}

protected:
    void OnInitialize(GameStateContext& context) override;
    BehaviourStatus OnUpdate(GameStateContext&) override { return BehaviourStatus::Succeeded; }

private:
    const FightSetupPtr _fightSetup;
    const bool _isReplay;
};

/// Loads the pictures of the status effects that the fight's start has found.
class Behaviour_PostLoadSetupHud : public TrovTimedBehaviour {
public:
    Behaviour_PostLoadSetupHud() : TrovTimedBehaviour("Behaviour_PostLoadSetupHud") {}

protected:
    BehaviourStatus OnUpdate(GameStateContext&) override;
};

class Behaviour_DeInitHud : public TrovTimedBehaviour {
public:
    Behaviour_DeInitHud() : TrovTimedBehaviour("Behaviour_DeInitHud") {}

protected:
    BehaviourStatus OnUpdate(GameStateContext&) override;
};

}  // namespace game
