#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <tuple>

#include "base/Observable.h"

namespace platform {

/// Derives a value from a state: once, or for each state of a stream. A stream publishes only
/// values that differ from the previous one, and functions are called only if their arguments have
/// changed. Thread-safe.
template <class TInput, class TOutput>
class Selector {
public:
    using Comparer = std::function<bool(const TOutput&, const TOutput&)>;

    /// Computes the value and reports whether it differs from that of the previous call. Since it
    /// stores the previous value, each selection uses its own copy.
    using Evaluator = std::function<const TOutput&(const TInput& input, bool& changed)>;

    explicit Selector(Evaluator evaluator, Comparer comparer = {})
        : _evaluator(std::move(evaluator)), _comparer(std::move(comparer)) {}

    /// Returns the same selector with a custom comparison of its values.
    Selector WithComparer(Comparer comparer) const {
        return Selector(_evaluator, std::move(comparer));
    }

    TOutput Apply(const TInput& input) const {
        Evaluator evaluator = _evaluator;
        bool changed;
        return evaluator(input, changed);
    }

    base::Observable<TOutput> Apply(
        const base::Observable<std::shared_ptr<const TInput>>& input) const {
        const auto values = input.DistinctUntilChanged().SelectNotNull(
            [evaluator = _evaluator](const std::shared_ptr<const TInput>& state) {
                bool changed = false;
                const TOutput& value = evaluator(*state, changed);
                return changed ? &value : nullptr;
            });
        return _comparer ? values.DistinctUntilChanged(_comparer) : values;
    }

    const Evaluator& GetEvaluator() const { return _evaluator; }

private:
    Evaluator _evaluator;
    Comparer _comparer;
};

/// A selector that also takes an argument, such as an id or a filter, when it is applied.
template <class TInput, class TProps, class TOutput>
class SelectorWithProps {
public:
    explicit SelectorWithProps(std::function<Selector<TInput, TOutput>(const TProps&)> bind)
        : _bind(std::move(bind)) {}

    Selector<TInput, TOutput> Bind(const TProps& props) const { return _bind(props); }

    TOutput Apply(const TInput& input, const TProps& props) const {
        return Bind(props).Apply(input);
    }
    base::Observable<TOutput> Apply(const base::Observable<std::shared_ptr<const TInput>>& input,
                                    const TProps& props) const {
        return Bind(props).Apply(input);
    }

private:
    std::function<Selector<TInput, TOutput>(const TProps&)> _bind;
};

namespace Selectors {
namespace detail {

template <class TOutput, class F>
const TOutput& Update(std::optional<TOutput>& last, bool& changed, F&& compute) {
    decltype(auto) value = compute();
    changed = !last || !base::Equal<TOutput>(*last, value);
    if (changed) {
        last.emplace(std::forward<decltype(value)>(value));
    }
    return *last;
}

template <class F, class TInput, class... R>
auto Combine(const F& projector, const Selector<TInput, R>&... inputs) {
    using TOutput = std::decay_t<std::invoke_result_t<const F&, const R&...>>;
    return Selector<TInput, TOutput>([projector, evaluators = std::tuple(inputs.GetEvaluator()...),
                                      last = std::optional<TOutput>()](
                                         const TInput& input,
                                         bool& changed) mutable -> const TOutput& {
        bool stale = !last;
        const auto evaluate = [&](auto& evaluator) -> decltype(auto) {
            bool inputChanged = false;
            decltype(auto) value = evaluator(input, inputChanged);
            stale |= inputChanged;
            return value;
        };
        const auto results = std::apply(
            [&](auto&... each) { return std::tuple<const R&...>{evaluate(each)...}; }, evaluators);
        changed = false;
        return stale ? Update(last, changed,
                              [&]() -> decltype(auto) { return std::apply(projector, results); })
                     : *last;
    });
}

/// Calls `combine` with the last argument first.
template <class F, class... Args>
auto LastFirst(const F& combine, const Args&... args) {
    const auto all = std::tie(args...);
    return [&]<size_t... I>(std::index_sequence<I...>) {
        return combine(std::get<sizeof...(I)>(all), std::get<I>(all)...);
    }
    (std::make_index_sequence<sizeof...(Args) - 1>());
}

template <class TInput, class TOutput, class TProps>
const Selector<TInput, TOutput>& Bind(const Selector<TInput, TOutput>& selector, const TProps&) {
    return selector;
}
template <class TInput, class TOutput, class TProps>
Selector<TInput, TOutput> Bind(const SelectorWithProps<TInput, TProps, TOutput>& selector,
                               const TProps& props) {
    return selector.Bind(props);
}

template <class TInput, class TOutput, class F>
Selector<TInput, TOutput> FromFunction(F function) {
    return Selector<TInput, TOutput>(
        [function = std::move(function), last = std::optional<TOutput>()](
            const TInput& input, bool& changed) mutable -> const TOutput& {
            return Update(last, changed, [&]() -> decltype(auto) { return function(input); });
        });
}

template <class TProps, class F>
auto MakeWithProps(F bind) {
    return [&]<class TInput, class TOutput>(std::type_identity<Selector<TInput, TOutput>>) {
        return SelectorWithProps<TInput, TProps, TOutput>(std::move(bind));
    }(std::type_identity<std::invoke_result_t<F&, const TProps&>>());
}

template <class TInput, class TResult>
TInput InputOf(const std::function<TResult(const TInput&)>&);

}  // namespace detail

/// Creates a selector from a function of the state. The function should return a reference if it
/// can, which saves a copy for each state.
template <class F>
requires requires(const F& function) { std::function(function); }
auto CreateSelector(F function) {
    using TInput = decltype(detail::InputOf(std::function(function)));
    using TOutput = std::decay_t<std::invoke_result_t<F&, const TInput&>>;
    return detail::FromFunction<TInput, TOutput>(std::move(function));
}

/// Creates a selector from other selectors and, as the last argument, a function of their values.
template <class TInput, class R, class... Others>
requires(sizeof...(Others) > 0) auto CreateSelector(const Selector<TInput, R>& first,
                                                    const Others&... others) {
    return detail::LastFirst([](const auto&... all) { return detail::Combine(all...); }, first,
                             others...);
}

/// Creates a selector from selectors with or without props and, as the last argument, a function of
/// their values and the props.
template <class TProps, class First, class... Others>
auto CreateSelectorWithProps(const First& first, const Others&... others) {
    return detail::LastFirst(
        [](const auto& projector, const auto&... inputs) {
            const auto bind = [=](const TProps& props) {
                return detail::Combine(
                    [projector, props](const auto&... values) {
                        return projector(values..., props);
                    },
                    detail::Bind(inputs, props)...);
            };
            return detail::MakeWithProps<TProps>(bind);
        },
        first, others...);
}

/// Combines the values of all selectors into a tuple.
template <class TInput, class... R>
Selector<TInput, std::tuple<R...>> CombineSelectors(const Selector<TInput, R>&... selectors) {
    return detail::Combine([](const R&... values) { return std::tuple<R...>(values...); },
                           selectors...);
}

}  // namespace Selectors
}  // namespace platform
