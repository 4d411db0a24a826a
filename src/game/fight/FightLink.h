#pragma once

#include "engine/core/SceneBehaviourWithSubscriptions.h"
#include "game/fight/PresToUI.h"
#include "game/fight/SimToUI.h"
#include "simulation/model/Enums.h"
#include "simulation/session/Runners.h"

namespace game {

/// Component beside `fight::GameBehaviour` that reports the events of a fight to the rest of the
/// game: the interface's store, crash reports and performance monitoring.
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
