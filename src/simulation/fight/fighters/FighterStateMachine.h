#pragma once

#include <array>
#include <vector>

#include "simulation/core/System.h"
#include "simulation/model/FighterComponents.h"
#include "simulation/model/Signals.h"

namespace simulation {

/// What a fighter does while it is in one kind of state. The asset is shared by all fighters; what
/// one of them knows stands in its context, which names it as `Owner`.
class FighterState : public AssetObject {
public:
    FightingEntityState StateType{};
    FIELDS_DERIVED(FighterState, AssetObject, StateType)

    void Enter(Frame& f, FighterStateContext& context) const;
    virtual void OnEnter(Frame&, FighterStateContext&) const {}
    virtual void OnExit(Frame&, FighterStateContext&) const {}
    /// False ends the state: the fighter goes idle, unless it was switched meanwhile.
    virtual bool OnUpdate(Frame&, FighterStateContext&) const { return false; }
};

/// States that content keeps together.
class FighterStateList : public AssetObject {
public:
    std::vector<AssetRef<FighterState>> States;
    OBJECT_FIELDS(FighterStateList, AssetObject, States)
};

/// The states that a fighter may be in.
class FighterStateMachine : public AssetObject {
public:
    std::vector<AssetRef<FighterState>> States;
    OBJECT_FIELDS(FighterStateMachine, AssetObject, States)

    /// An error for two states of one kind.
    void Loaded(AssetDatabase& assets) override;

    /// Null if it has none of that kind.
    const FighterState* GetState(FightingEntityState state) const;

    /// Switches the state at once, or after the switch that is being carried out.
    void SwitchState(Frame& f, EntityRef fighter, FightingEntityState target,
                     const FighterStateContext& context) const;
    void DoUpdate(Frame& f, EntityRef fighter, FighterStateMachineComponent& machine) const;

private:
    void CarryOut(Frame& f, EntityRef fighter, FightingEntityState target,
                  const FighterStateContext& context) const;

    std::array<const FighterState*, static_cast<size_t>(FightingEntityState::Custom) + 1> _states{};
};

/// The switches of a simulation that wait for the present one to end.
class FighterStateSwitches {
public:
    struct Switch {
        EntityRef Fighter;
        FightingEntityState Target;
        FighterStateContext Context;
    };
    std::vector<Switch> Waiting;
    bool IsSwitching = false;
};

/// Runs the fighters' machines. A frozen fighter stays as it is.
class FighterStateMachineSystem : public System,
                                  public IOnSwitchState,
                                  public IOnComponentAdded<FighterStateMachineComponent> {
public:
    void Update(Frame& f) override;
    void SwitchState(Frame& f, EntityRef entity, FighterStateMachineComponent& machine,
                     FightingEntityState state, const FighterStateContext& context) override;
    void OnAdded(Frame& f, EntityRef entity, FighterStateMachineComponent& machine) override;
};

/// Tells scripts and statistics where each fighter went in this tick, leaving out what lay between.
class BufferedFighterStateMachineTransitionSystem
    : public FilterSystem<FighterStateMachineBufferedTransitionTempComponent> {
public:
    void Update(Frame& f, EntityRef entity,
                FighterStateMachineBufferedTransitionTempComponent& transition) override;
};

}  // namespace simulation
