/*
 * Lets reducers that know only one part of a state work on the whole state. For each action the
 * lens gets the part, runs the reducer on it and, if the part has changed, sets the result in a
 * copy of the whole. The getter and setter also receive the action, so the part can depend on it,
 * for instance on an id that it carries.
 */
#pragma once

#include "base/Equal.h"
#include "base/Exception.h"
#include "platform/statestore/Reducers.h"

namespace platform {

/// Turns reducers for a part of a state into reducers for the whole state.
template <class TState, class TFeature>
class StateLens {
public:
    using Get = std::function<StatePtr<TFeature>(const TState&, const ReduxAction&)>;
    using Set = std::function<void(TState&, const ReduxAction&, StatePtr<TFeature>)>;

    StateLens(Get get, Set set) : _get(std::move(get)), _set(std::move(set)) {}

    template <class... TActions, class F>
    StateLens& On(F change) {
        return Add(Reducers::On<TActions...>(std::move(change)));
    }

    // `platform::On` is qualified because the method `On` hides the type inside this class.
    StateLens& Add(const platform::On<TFeature>& feature) {
        // Copies the getter, the setter and the reducer, so the resulting list works without the
        // lens.
        _ons.push_back({[get = _get, set = _set, reduce = feature.Reduce](
                            const StatePtr<TState>& state, const ReduxAction& action) {
                            const auto old = get(*state, action);
                            auto now = reduce(old, action);
                            // A new object with equal content counts as unchanged: setting a
                            // volume of 5 to 5 again returns the old state pointer. If just one
                            // side is null, the part has changed.
                            if (now == old || (now && old && base::Equal(*now, *old))) {
                                return state;
                            }
                            const auto next = std::make_shared<TState>(*state);
                            set(*next, action, std::move(now));
                            return StatePtr<TState>(next);
                        },
                        feature.Types});
        return *this;
    }

    // The reference points into the lens, so copy the list if it has to live longer.
    const std::vector<platform::On<TState>>& ToList() const { return _ons; }

private:
    const Get _get;
    const Set _set;
    std::vector<platform::On<TState>> _ons;
};

namespace Reducers {

/// For a part that is a member of the state.
template <class TState, class TFeature>
StateLens<TState, TFeature> CreateSubReducers(StatePtr<TFeature> TState::*member) {
    return {[member](const TState& state, const ReduxAction&) { return state.*member; },
            [member](TState& next, const ReduxAction&, StatePtr<TFeature> feature) {
                next.*member = std::move(feature);
            }};
}

/// For a part that is located with the help of the action. The reducers accept only actions of type
/// TAction and throw for others.
template <class TAction, class TState, class TFeature>
StateLens<TState, TFeature> CreateSubReducers(
    std::function<StatePtr<TFeature>(const TState&, const TAction&)> get,
    std::function<void(TState&, const TAction&, StatePtr<TFeature>)> set) {
    const auto cast = [](const ReduxAction& action) -> const TAction& {
        // Classes derived from TAction fit as well.
        if (const auto* fitting = dynamic_cast<const TAction*>(&action)) {
            return *fitting;
        }
        throw base::InvalidOperationError(std::string("This type of action cannot be used here: ") +
                                          typeid(action).name());
    };
    // The getter runs before the state is copied, so an unsuitable action throws without any
    // effect.
    return {
        [=](const TState& state, const ReduxAction& action) { return get(state, cast(action)); },
        [=](TState& next, const ReduxAction& action, StatePtr<TFeature> feature) {
            set(next, cast(action), std::move(feature));
        }};
}

}  // namespace Reducers
}  // namespace platform
