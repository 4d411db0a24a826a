/*
 * Connects a singleton manager to a store and lets callers select state without holding either.
 * `Initialize` builds the store, starts its effects and only then hands it to a new manager.
 * Selections follow the current manager, so subscribers move to the new store when the manager is
 * replaced.
 */
#pragma once

#include "base/SingletonWithObservable.h"
#include "platform/statestore/ReduxStore.h"

namespace platform {

/// Base class for a singleton manager that owns a store. `Klass` is the derived class.
template <class Klass, class TState>
class ManagerWithStore
    : public base::SingletonWithObservable<Klass, std::shared_ptr<ReduxStore<TState>>> {
public:
    using Singleton = base::SingletonWithObservable<Klass, std::shared_ptr<ReduxStore<TState>>>;

    static Klass& Initialize(std::vector<On<TState>> reducers, StatePtr<TState> initialState,
                             const std::vector<Effect<TState>>& effects = {},
                             bool enableTimeTravel = false) {
        const auto store = std::make_shared<ReduxStore<TState>>(
            std::move(reducers), std::move(initialState), enableTimeTravel);
        // The store's constructor has already dispatched and announced `InitializeStoreAction`, so
        // effects that observe actions don't receive it.
        store->RegisterEffects(effects);
        return Singleton::Initialize(store, [](const auto& store) {
            const auto manager = std::make_shared<Klass>();
            // Assigned after construction, so `Store` is still null inside the constructor of
            // `Klass`.
            manager->Store = store;
            return manager;
        });
    }

    /// Publishes the store of the current manager and of each one that replaces it.
    static base::Observable<std::shared_ptr<ReduxStore<TState>>> StoreAsObservable() {
        return Singleton::AsObservable().WhereNotNull().Select(
            [](const auto& manager) { return manager->Store; });
    }

    template <class TResult>
    static base::Observable<TResult> Select(const Selector<TState, TResult>& selector,
                                            StoreSelectOptions options = {}) {
        return StoreAsObservable().SelectSwitch(
            [selector, options](const auto& store) { return store->Select(selector, options); });
    }

    std::shared_ptr<ReduxStore<TState>> Store;
};

}  // namespace platform
