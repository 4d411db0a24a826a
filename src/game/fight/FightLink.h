#pragma once

#include "engine/core/SceneBehaviourWithSubscriptions.h"
#include "game/fight/PresToUI.h"
#include "game/fight/SimToUI.h"
#include "simulation/model/Enums.h"
#include "simulation/session/Runners.h"

namespace game {

/// Stands beside `fight::GameBehaviour` and tells the rest of the game what happens in the fight:
/// the interface's store, crash reports and the measuring of the device.
class FightLink final : public engine::SceneBehaviourWithSubscriptions {
public:
    OBJECT_FIELDS(FightLink, Component)

    void OnCreate() override;
    void Update() override;
    void LateUpdate() override;
    void Dispose() override;

private:
    void OnReadyingUp();

    std::unique_ptr<PresToUI> _presToUI;
    SimToUI _simToUI;
    simulation::WorldStateType _worldState = simulation::WorldStateType::None;
};

}  // namespace game
