#pragma once

#include <memory>
#include <span>
#include <string>
#include <typeinfo>
#include <vector>

#include "base/ClassName.h"
#include "engine/device/Log.h"

namespace fight {

/// A visual state of an owner. Each owner has one object for each class of state, which is entered
/// again and again.
template <class Owner, class Context>
class BehaviourState {
public:
    explicit BehaviourState(Owner& owner) : _owner(owner) {}
    BehaviourState(const BehaviourState&) = delete;
    virtual ~BehaviourState() = default;

    virtual void OnEnter(const Context&) {}
    virtual void OnExit() {}
    /// Called when another state is pushed on top of this one. `OnResume` follows once that state
    /// has been popped.
    virtual void OnSuspend() {}
    virtual void OnResume() {}
    /// Returns false when the state has ended.
    virtual bool OnUpdate() { return true; }
    virtual void OnLateUpdate() {}

protected:
    Owner& GetOwner() const { return _owner; }

private:
    Owner& _owner;
};

/// The states of one owner, who chooses the current one. They form a stack, whose top is the
/// current state.
template <class Owner, class Context>
class BehaviourStateMachine {
public:
    using State = BehaviourState<Owner, Context>;
    /// Creates a state. The machine is constructed from a table with one such function for each
    /// state.
    using Factory = std::unique_ptr<State> (*)(Owner&);
    template <class S>
    static std::unique_ptr<State> Create(Owner& owner) {
        return std::make_unique<S>(owner);
    }

    BehaviourStateMachine(Owner& owner, std::span<const Factory> states) {
        for (const Factory create : states) _states.push_back(create(owner));
    }

    /// Sets and enters the state that is active when there is no other.
    template <class S>
    void RegisterIdleState() {
        _idle = GetState<S>();
        SwitchTo(*_idle, {});
    }

    /// Returns null if the class isn't in the table.
    template <class S>
    S* GetState() const {
        for (const auto& state : _states) {
            if (typeid(*state) == typeid(S)) return static_cast<S*>(state.get());
        }
        return nullptr;
    }

    /// Replaces the current state. If it is the same one, it exits and enters again.
    template <class S>
    void SwitchState(const Context& context = {}) {
        if (S* const state = Demand<S>("SwitchState")) SwitchTo(*state, context);
    }
    /// Enters a state on top of the current one.
    template <class S>
    void PushState(const Context& context = {}) {
        S* const state = Demand<S>("PushState");
        if (!state) return;
        if (State* const top = Top()) top->OnSuspend();
        _stack.push_back(state);
        state->OnEnter(context);
    }
    void PopState() {
        Leave();
        if (State* const top = Top()) {
            top->OnResume();
        } else if (_idle) {
            SwitchTo(*_idle, {});
        }
    }
    void PopToIdle() {
        while (!_stack.empty() && !IsInIdleState()) PopState();
    }

    void Update() {
        State* const top = Top();
        if (top && !top->OnUpdate() && top == Top()) PopState();
    }
    void LateUpdate() {
        if (State* const top = Top()) top->OnLateUpdate();
    }

    bool IsInIdleState() const { return _idle && Top() == _idle; }
    /// These return an empty string if there is no such state.
    std::string CurrentStateName() const { return NameOf(Top()); }
    std::string PreviousStateName() const { return NameOf(_previous); }

private:
    State* Top() const { return _stack.empty() ? nullptr : _stack.back(); }
    static std::string NameOf(const State* state) {
        return state ? base::ClassName(typeid(*state)) : "";
    }
    template <class S>
    S* Demand(const char* operation) const {
        S* const state = GetState<S>();
        if (!state) {
            engine::Log::Error(std::string("BehaviourStateMachine.") + operation + "() - state " +
                               base::ClassName(typeid(S)) + " not found!");
        }
        return state;
    }
    void Leave() {
        if (_stack.empty()) return;
        _previous = _stack.back();
        _stack.pop_back();
        _previous->OnExit();
    }
    void SwitchTo(State& state, const Context& context) {
        Leave();
        _stack.push_back(&state);
        state.OnEnter(context);
    }

    std::vector<std::unique_ptr<State>> _states;
    std::vector<State*> _stack;
    State* _idle = nullptr;
    State* _previous = nullptr;
};

}  // namespace fight
