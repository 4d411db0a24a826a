#pragma once

#include "game/flow/GameStateManager.h"
#include "game/flow/TrovBehaviour.h"

namespace game {

/// Requests a switch to another game state. It takes place once the current switch has ended. An
/// empty name requests nothing.
class Behaviour_SwitchState : public TrovTimedBehaviour {
public:
    Behaviour_SwitchState(std::string stateName, GameStateConfigPtr stateConfig)
        : TrovTimedBehaviour("Behaviour_SwitchState"),
          _stateName(std::move(stateName)),
          _stateConfig(std::move(stateConfig)) {}

protected:
    void OnInitialize(GameStateContext& context) override {
        TrovTimedBehaviour::OnInitialize(context);
        if (!_stateName.empty()) context.StateManager.SwitchState(_stateName, _stateConfig);
    }
    BehaviourStatus OnUpdate(GameStateContext&) override { return BehaviourStatus::Succeeded; }

private:
    const std::string _stateName;
    const GameStateConfigPtr _stateConfig;
};

}  // namespace game
