#pragma once

#include <map>
#include <vector>

#include "simulation/core/System.h"
#include "simulation/model/FighterComponents.h"
#include "simulation/model/MessageComponents.h"

namespace simulation {

/// A state of a state machine that any entity may run. To implement one, derive from
/// `FSMStateBase`.
class FSMState : public AssetObject {
public:
    FIELDS_DERIVED(FSMState, AssetObject)
    /// Returns the state's ID in its machine, which must not be 0.
    virtual int32_t State() const = 0;
    virtual bool IsIdle() const = 0;
    virtual void Exit(Frame& f, FSMComponent& fsm) const = 0;
    /// Returns false if the state has ended. The machine then goes idle, unless it has switched to
    /// another state in the meantime.
    virtual bool DoUpdate(Frame& f, FSMComponent& fsm) const = 0;
};

/// A state whose data is the component `T`. The machine's entity has this component as long as the
/// state lasts.
template <class T>
class FSMStateBase : public FSMState {
public:
    FIELDS_DERIVED(FSMStateBase, FSMState)

    void Enter(Frame& f, FSMComponent& fsm, const T& context) const {
        f.Set(fsm.Owner, context);
        OnEnter(f, fsm, f.Get<T>(fsm.Owner));
    }
    void Exit(Frame& f, FSMComponent& fsm) const final {
        OnExit(f, fsm, f.Get<T>(fsm.Owner));
        f.Remove<T>(fsm.Owner);
    }
    bool DoUpdate(Frame& f, FSMComponent& fsm) const final {
        return OnUpdate(f, fsm, f.Get<T>(fsm.Owner));
    }

protected:
    virtual void OnEnter(Frame&, FSMComponent&, T&) const {}
    virtual void OnExit(Frame&, FSMComponent&, T&) const {}
    virtual bool OnUpdate(Frame&, FSMComponent&, T&) const { return false; }
};

/// The states of a machine. This asset is shared by all entities that run the machine. An entity's
/// own data is its `FSMComponent` and the data component of its current state. During a switch, the
/// entity also has an `FSMTransitionTempComponent`.
class FSMStateMachine : public AssetObject {
public:
    std::vector<AssetRef<FSMState>> States;
    FIELDS_DERIVED(FSMStateMachine, AssetObject, States)

    void Loaded(AssetDatabase& assets) override;

    /// Returns null if there is no state with this ID.
    const FSMState* GetState(int32_t id) const;
    const FSMState* IdleState() const { return _idleState; }
    /// Throws if the machine has no idle state.
    bool IsInIdleState(const FSMComponent& fsm) const;

    /// If the state doesn't exist or its data has another type, logs an error and doesn't switch.
    template <class T>
    void SwitchState(Frame& f, EntityRef entity, int32_t toState, const T& context) const {
        const FSMState* found = GetState(toState);
        const auto* state = dynamic_cast<const FSMStateBase<T>*>(found);
        if (!state) return LogNoSwitch(toState, found);
        FSMComponent& fsm = f.Get<FSMComponent>(entity);
        const int32_t previous = fsm.State;
        Leave(f, entity, fsm, toState);
        state->Enter(f, fsm, context);
        Announce(f, entity, toState, previous);
    }
    void DoUpdate(Frame& f, EntityRef entity, FSMComponent& fsm) const;
    virtual void SwitchToIdleState(Frame& f, EntityRef entity) const = 0;

private:
    static void LogNoSwitch(int32_t toState, const FSMState* found);
    void Leave(Frame& f, EntityRef entity, FSMComponent& fsm, int32_t toState) const;
    static void Announce(Frame& f, EntityRef entity, int32_t toState, int32_t previous);

    std::map<int32_t, const FSMState*> _states;
    const FSMState* _idleState = nullptr;
};

/// Runs all state machines, which must be of the class `M`. The machines of frozen entities are
/// paused.
template <class M>
class FSMSystem : public System, public IOnComponentAdded<FSMComponent> {
public:
    void Update(Frame& f) override {
        for (auto [entity, fsm] : f.Filter<FSMComponent>(Without<FreezeComponent>{})) {
            M::Get(f, fsm).DoUpdate(f, entity, fsm);
        }
    }
    void OnAdded(Frame&, EntityRef entity, FSMComponent& fsm) override { fsm.Owner = entity; }
};

}  // namespace simulation
