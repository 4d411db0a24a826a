#pragma once

#include <array>
#include <vector>

#include "simulation/core/System.h"
#include "simulation/model/FighterComponents.h"
#include "simulation/model/Signals.h"

namespace simulation {

/// Defines what a fighter does in one kind of state. The asset is shared by all fighters; the data
/// of a single fighter is in its context, whose `Owner` is the fighter.
class FighterState : public AssetObject {
public:
    FightingEntityState StateType{};
    FIELDS_DERIVED(FighterState, AssetObject, StateType)

    void Enter(Frame& f, FighterStateContext& context) const;
    virtual void OnEnter(Frame&, FighterStateContext&) const {}
    virtual void OnExit(Frame&, FighterStateContext&) const {}
    /// Returns false if the state has ended. The fighter then goes idle, unless it has switched to
    /// another state in the meantime.
    virtual bool OnUpdate(Frame&, FighterStateContext&) const { return false; }
};

/// A group of states defined by content.
class FighterStateList : public AssetObject {
public:
    std::vector<AssetRef<FighterState>> States;
    OBJECT_FIELDS(FighterStateList, AssetObject, States)
};

/// All states that a fighter can be in.
class FighterStateMachine : public AssetObject {
public:
    std::vector<AssetRef<FighterState>> States;
    OBJECT_FIELDS(FighterStateMachine, AssetObject, States)

    /// Throws if two states are of the same kind.
    void Loaded(AssetDatabase& assets) override;

    /// Returns null if there is no state of this kind.
    const FighterState* GetState(FightingEntityState state) const;

    /// Switches the state at once, or when the switch in progress has finished.
    void SwitchState(Frame& f, EntityRef fighter, FightingEntityState target,
                     const FighterStateContext& context) const;
    void DoUpdate(Frame& f, EntityRef fighter, FighterStateMachineComponent& machine) const;

private:
    void CarryOut(Frame& f, EntityRef fighter, FightingEntityState target,
                  const FighterStateContext& context) const;

    std::array<const FighterState*, static_cast<size_t>(FightingEntityState::Custom) + 1> _states{};
};

/// The simulation's queue of state switches that wait for the current switch to finish.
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

/// Updates the state machines of all fighters. The machines of frozen fighters are paused.
class FighterStateMachineSystem : public System,
                                  public IOnSwitchState,
                                  public IOnComponentAdded<FighterStateMachineComponent> {
public:
    void Update(Frame& f) override;
    void SwitchState(Frame& f, EntityRef entity, FighterStateMachineComponent& machine,
                     FightingEntityState state, const FighterStateContext& context) override;
    void OnAdded(Frame& f, EntityRef entity, FighterStateMachineComponent& machine) override;
};

/// Reports each fighter's state change in this tick to scripts and statistics, without any states
/// passed through on the way.
class BufferedFighterStateMachineTransitionSystem
    : public FilterSystem<FighterStateMachineBufferedTransitionTempComponent> {
public:
    void Update(Frame& f, EntityRef entity,
                FighterStateMachineBufferedTransitionTempComponent& transition) override;
};

}  // namespace simulation
