#pragma once

#include <functional>
#include <optional>

#include "game/flow/GameState.h"

namespace game {

/// Performs a switch between two states: runs the exit tree of the old state, then the enter tree
/// of the new one. If entering fails, it runs the new state's exit tree to roll back.
class GameStateTransition {
public:
    enum class TransitionTypes { None, Loading, Unloading, RollingBack };

    struct TransitionData {
        GameState& ExitState;
        GameState& EnterState;
        GameStateConfigPtr EnterStateConfig;
        std::function<void()> OnTransitionComplete;
        std::function<void()> OnTransitionFailed;
    };

    bool IsTransitioning() const { return _type != TransitionTypes::None; }
    void Start(TransitionData data, GameStateContext& context);
    void Tick(GameStateContext& context);

private:
    void CompleteUnload();
    void CompleteLoad(GameStateContext& context);
    void StartRollback(GameStateContext& context);
    void CompleteRollback();

    TransitionTypes _type = TransitionTypes::None;
    std::optional<TransitionData> _data;
    BehaviourNodePtr _exitTree;
    BehaviourNodePtr _enterTree;
};

}  // namespace game
