#pragma once

#include <cassert>
#include <deque>
#include <thread>

#include "base/Clock.h"
#include "base/DisposableCollection.h"
#include "base/Operators.h"
#include "platform/statestore/Reducers.h"
#include "platform/statestore/Selectors.h"

namespace platform {

enum class ActionOrigin : int32_t { Normal = 1, Redone = 2 };
enum class ActionOriginFilter : int32_t { Normal = 1, Redone = 2, All = 3 };

struct StoreSelectOptions {
    /// Publishes on the thread that changed the state, inside `Dispatch`, instead of on the main
    /// thread.
    bool OnCurrentThread = false;
};

/// The part of a store that doesn't depend on the type of its state. It receives actions and
/// announces them once the state reflects them. An action that is dispatched during an announcement
/// is announced afterwards. All of a store's actions must be dispatched on the thread that created
/// it.
class IReduxStore {
public:
    /// Runs announcements. By default they run inside `Dispatch`.
    using Scheduler = std::function<void(std::function<void()>)>;

    explicit IReduxStore(Scheduler scheduler) : _scheduler(std::move(scheduler)) {}
    IReduxStore(const IReduxStore&) = delete;
    IReduxStore& operator=(const IReduxStore&) = delete;
    virtual ~IReduxStore() = default;

    /// Reduces and publishes the state before returning. Ignores a null action.
    virtual void Dispatch(const ActionPtr& action) = 0;

    template <std::derived_from<ReduxAction> TAction>
    void Dispatch(TAction action) {
        Dispatch(std::make_shared<const TAction>(std::move(action)));
    }

    base::Observable<ActionPtr> ObserveAction(
        ActionOriginFilter filter = ActionOriginFilter::Normal) const;

    /// Publishes the actions of this class and of its subclasses.
    template <class TAction>
    base::Observable<TAction> ObserveAction(
        ActionOriginFilter filter = ActionOriginFilter::Normal) const {
        return ObserveAction(filter).SelectNotNull(
            [](const ActionPtr& action) { return dynamic_cast<const TAction*>(action.get()); });
    }

protected:
    void CheckThread() const { assert(std::this_thread::get_id() == _thread); }
    void Announce(const ActionPtr& action, ActionOrigin origin);

private:
    using Announcement = std::pair<ActionPtr, ActionOrigin>;

    const std::thread::id _thread = std::this_thread::get_id();
    const Scheduler _scheduler;
    const base::Subject<Announcement> _dispatched;
    std::deque<Announcement> _waiting;
    bool _announcing = false;
};

template <class TState>
class ReduxStore;

/// An observable for side effects, created from the store. If it fails, it is subscribed to again.
template <class TState>
struct Effect {
    std::function<base::Observable<ActionPtr>(ReduxStore<TState>& store)> Run;
    /// True if the store dispatches the actions that the observable yields.
    bool Dispatch = false;
};

template <class TState>
struct ReduxMemento {
    base::UtcTime Date;
    StatePtr<TState> PreviousState;
    ActionPtr Action;
};

template <class TState>
struct ReduxHistory {
    std::vector<ReduxMemento<TState>> PreviousStates;  // the newest first
    std::vector<ActionPtr> FutureActions;              // the next to be redone first
};

/// Holds a state that changes only through actions: the reducers compute the next state from each
/// action. If whole states are selected, their type needs an `operator==`, which may be defaulted.
/// Results of selectors are published on the main thread.
template <class TState>
class ReduxStore : public IReduxStore {
public:
    using IReduxStore::Dispatch;

    explicit ReduxStore(std::vector<On<TState>> reducers,
                        StatePtr<TState> initialState = std::make_shared<const TState>(),
                        bool enableTimeTravel = false, Scheduler scheduler = {})
        : IReduxStore(std::move(scheduler)),
          TimeTravelEnabled(enableTimeTravel),
          _initialState(std::move(initialState)),
          _reducers(std::move(reducers)),
          _state(_initialState) {
        Dispatch(InitializeStoreAction());
    }

    StatePtr<TState> State() const { return _state.Value(); }

    /// If a reducer throws, the state doesn't change.
    void Dispatch(const ActionPtr& action) override {
        if (action) {
            _future.clear();
            Execute(action, ActionOrigin::Normal);
        }
    }

    void AddReducers(const std::vector<On<TState>>& reducers) {
        _reducers.insert(_reducers.end(), reducers.begin(), reducers.end());
    }

    void RegisterEffects(const std::vector<Effect<TState>>& effects) {
        for (const auto& effect : effects) {
            if (!effect.Run) {
                continue;
            }
            _effects.Add(effect.Run(*this).Retry().Subscribe(
                [this, dispatch = effect.Dispatch](const ActionPtr& a) {
                    if (dispatch) {
                        Dispatch(a);
                    }
                }));
        }
    }

    /// Publishes the current state and each different one that follows, on the dispatching thread.
    base::Observable<StatePtr<TState>> Select() const {
        return _state.DistinctUntilChanged(
            [](const auto& a, const auto& b) { return a == b || *a == *b; });
    }

    /// Publishes what `projector` returns for the current state, and each different result that
    /// follows, on the dispatching thread.
    template <class F>
    requires std::invocable<const F&, const TState&>
    auto Select(F projector) const {
        return _state
            .Select(
                [projector = std::move(projector)](const auto& state) { return projector(*state); })
            .DistinctUntilChanged();
    }

    template <class TResult>
    base::Observable<TResult> Select(const Selector<TState, TResult>& selector,
                                     StoreSelectOptions options = {}) const {
        const auto selected = selector.Apply(_state);
        return options.OnCurrentThread ? selected : selected.ObserveOnMainThread();
    }

    template <class TProps, class TResult>
    base::Observable<TResult> Select(const SelectorWithProps<TState, TProps, TResult>& selector,
                                     const std::type_identity_t<TProps>& props,
                                     StoreSelectOptions options = {}) const {
        return Select(selector.Bind(props), options);
    }

    /// Restores the initial state without an action and clears the history.
    void Reset() {
        _past.resize(std::min<size_t>(_past.size(), 1));
        _future.clear();
        _state.OnNext(_initialState);
        _reset.OnNext(_initialState);
    }
    base::Observable<StatePtr<TState>> ObserveReset() const { return _reset; }

    const bool TimeTravelEnabled;

    /// The first action, which the store dispatches itself, can't be undone.
    bool CanUndo() const { return _past.size() > 1; }
    bool CanRedo() const { return !_future.empty(); }

    /// Returns false if there is nothing to undo.
    bool Undo() {
        RequireTimeTravel();
        if (!CanUndo()) {
            return false;
        }
        const auto memento = std::move(_past.back());
        _past.pop_back();
        _future.push_back(memento.Action);
        _state.OnNext(memento.PreviousState);
        _undone.OnNext(memento.Action);
        return true;
    }

    bool Redo() {
        RequireTimeTravel();
        if (!CanRedo()) {
            return false;
        }
        const auto action = std::move(_future.back());
        _future.pop_back();
        Execute(action, ActionOrigin::Redone);
        return true;
    }

    base::Observable<bool> ObserveCanUndo() const {
        return ObserveTimeline([this] { return CanUndo(); })
            .StartWith(CanUndo())
            .DistinctUntilChanged();
    }
    base::Observable<bool> ObserveCanRedo() const {
        return ObserveTimeline([this] { return CanRedo(); })
            .StartWith(CanRedo())
            .DistinctUntilChanged();
    }
    base::Observable<ActionPtr> ObserveUndoneAction() const { return _undone; }

    ReduxHistory<TState> GetHistory() const {
        RequireTimeTravel();
        return {{_past.rbegin(), _past.rend()}, {_future.rbegin(), _future.rend()}};
    }
    base::Observable<ReduxHistory<TState>> ObserveHistory() const {
        RequireTimeTravel();
        return ObserveTimeline([this] { return GetHistory(); });
    }
    void PurgeHistory() { _past = {}; }

private:
    void Execute(const ActionPtr& action, ActionOrigin origin) {
        CheckThread();
        auto state = State();
        if (TimeTravelEnabled) {
            _past.push_back({base::Clock::Now(), state, action});
        }
        const ReduxAction& reduced = *action;
        const std::type_index type = typeid(reduced);
        for (const auto& on : _reducers) {
            if (std::find(on.Types.begin(), on.Types.end(), type) != on.Types.end()) {
                state = on.Reduce(state, reduced);
            }
        }
        _state.OnNext(std::move(state));
        Announce(action, origin);
    }

    /// Publishes the result of `read` after each action, reset and undo.
    template <class F>
    auto ObserveTimeline(F read) const {
        const auto ask = [read](const auto&) { return read(); };
        return base::Merge(ObserveAction(ActionOriginFilter::All).Select(ask), _reset.Select(ask),
                           _undone.Select(ask));
    }

    void RequireTimeTravel() const {
        if (!TimeTravelEnabled) {
            throw base::InvalidOperationError("Time travel feature must be enabled.");
        }
    }

    const StatePtr<TState> _initialState;
    std::vector<On<TState>> _reducers;
    const base::BehaviorSubject<StatePtr<TState>> _state;
    const base::Subject<StatePtr<TState>> _reset;
    const base::Subject<ActionPtr> _undone;
    std::vector<ReduxMemento<TState>> _past;
    std::vector<ActionPtr> _future;
    base::DisposableCollection _effects;
};

}  // namespace platform
