#pragma once

#include <functional>
#include <memory>
#include <typeindex>
#include <vector>

#include "platform/statestore/ReduxAction.h"

namespace platform {

/// States are immutable: a reducer changes a copy. Copies share only the members that are held by
/// `shared_ptr`, so large parts of a state should be held that way.
template <class TState>
using StatePtr = std::shared_ptr<const TState>;

/// Reduces the actions of some classes to the next state. Returns the same state if nothing
/// changes.
template <class TState>
struct On {
    std::function<StatePtr<TState>(const StatePtr<TState>& state, const ReduxAction& action)>
        Reduce;
    std::vector<std::type_index> Types;
};

namespace Reducers {
namespace detail {

template <class TAction, class TState>
platform::On<TState> FromFunction(std::function<void(TState&, const TAction&)> change) {
    return {[change = std::move(change)](const StatePtr<TState>& state, const ReduxAction& action) {
                const auto next = std::make_shared<TState>(*state);
                change(*next, static_cast<const TAction&>(action));
                return next;
            },
            {typeid(TAction)}};
}

template <class... TActions, class TState>
platform::On<TState> FromFunction(std::function<void(TState&)> change) {
    return {[change = std::move(change)](const StatePtr<TState>& state, const ReduxAction&) {
                const auto next = std::make_shared<TState>(*state);
                change(*next);
                return next;
            },
            {typeid(TActions)...}};
}

}  // namespace detail

/// Creates a reducer. `change` receives a copy of the state to modify. For a single class of
/// actions, it may take the action, too:
///
///     Reducers::On<ShowHud>([](RootState& next, const ShowHud& action) { next.Hud = action.Hud; })
///     Reducers::On<FightEnded, FightLeft>([](RootState& next) { next.Hud = {}; })
template <class... TActions, class F>
auto On(F change) {
    return detail::FromFunction<TActions...>(std::function(std::move(change)));
}

template <class TState, class... Others>
std::vector<platform::On<TState>> CombineReducers(std::vector<platform::On<TState>> first,
                                                  const Others&... others) {
    (first.insert(first.end(), others.begin(), others.end()), ...);
    return first;
}

}  // namespace Reducers
}  // namespace platform
