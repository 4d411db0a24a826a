#pragma once

#include "game/flow/TrovBehaviour.h"
#include "trov/services/fighting/common/v1/fighting.fwd.h"

/// Steps that prepare the HUD of a fight and clean up after it.
namespace game {

using FightSetupPtr = std::shared_ptr<const trov::services::fighting::common::v1::FightSetup>;

/// Describes the fighters to the interface and creates the objects that the HUD needs.
class Behaviour_InitHud : public TrovTimedBehaviour {
public:
    static constexpr const char* HUDImageCacheName = "HUD";

    /// The fighters describe themselves later if the server hasn't set up the fight, and in
    /// replays, whose fighters differ from the setup.
    Behaviour_InitHud(FightSetupPtr fightSetup, bool isReplay, bool hideHud)
        : TrovTimedBehaviour("Behaviour_InitHud"),
          _fightSetup(std::move(fightSetup)),
          _isReplay(isReplay),
          _hideHud(hideHud) {}

protected:
    void OnInitialize(GameStateContext& context) override;
    BehaviourStatus OnUpdate(GameStateContext&) override { return BehaviourStatus::Succeeded; }

private:
    const FightSetupPtr _fightSetup;
    const bool _isReplay, _hideHud;
};

/// Loads the badges of the status effects that were found while the fight was loading.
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
