/*
 * Keeps one collection of entities inside a larger root state and changes it through actions. A
 * dispatched action reaches the reducer registered for its class, which computes the next
 * collection with the adapter and stores it in a copy of the root through the member pointer. The
 * selectors come from the same adapter and member pointer, so they read what the reducers write.
 * Because the actions are nested in the template, two connectors with equal root and entity types
 * share their action classes, and the reducers of both would react to one dispatch.
 */
#pragma once

#include "platform/statestore/EntityAdapter.h"
#include "platform/statestore/ReduxStore.h"

namespace platform {

/// Connects a collection of entities to a root state. Provides the actions that change the
/// collection, their reducers and the selectors that read it. Each connector type has its own
/// actions.
template <class TRootState, class TEntity>
class StandardEntityConnector : public EntitySelectors<TRootState, std::string, TEntity> {
public:
    using EntitiesState = EntityState<std::string, TEntity>;
    using Entity = EntityPtr<TEntity>;
    using Entities = std::vector<Entity>;
    using Predicate = std::function<bool(const TEntity&)>;

    struct AddAll : ReduxAction {
        // The type is qualified because the member of the same name hides the alias inside the
        // action.
        explicit AddAll(StandardEntityConnector::Entities entities = {})
            : Entities(std::move(entities)) {}
        StandardEntityConnector::Entities Entities;
    };
    struct UpsertOne : ReduxAction {
        explicit UpsertOne(StandardEntityConnector::Entity entity = {})
            : Entity(std::move(entity)) {}
        StandardEntityConnector::Entity Entity;
    };
    struct UpsertMany : ReduxAction {
        explicit UpsertMany(StandardEntityConnector::Entities entities = {})
            : Entities(std::move(entities)) {}
        StandardEntityConnector::Entities Entities;
    };
    struct RemoveOne : ReduxAction {
        // Each constructor fills one of the two fields. The reducer looks at `Entity` first and
        // uses `Id` only if that is null.
        explicit RemoveOne(std::string id = {}) : Id(std::move(id)) {}
        explicit RemoveOne(StandardEntityConnector::Entity entity) : Entity(std::move(entity)) {}
        std::string Id;
        StandardEntityConnector::Entity Entity;
    };
    struct RemoveMany : ReduxAction {
        // Here both lists count: the reducer removes the ids and also the keys of the entities.
        explicit RemoveMany(std::vector<std::string> ids = {}) : Ids(std::move(ids)) {}
        explicit RemoveMany(StandardEntityConnector::Entities entities)
            : Entities(std::move(entities)) {}
        std::vector<std::string> Ids;
        StandardEntityConnector::Entities Entities;
    };
    struct RemoveAll : ReduxAction {};

    /// `slice` is the member of the root state that holds the collection.
    StandardEntityConnector(EntitiesState TRootState::*slice,
                            std::function<std::string(const TEntity&)> idFromInstance)
        : StandardEntityConnector(
              slice, EntityAdapter<std::string, TEntity>::Create(std::move(idFromInstance)),
              Selectors::CreateSelector([slice](const TRootState& state) -> const EntitiesState& {
                  // The explicit reference type keeps the lambda from returning a copy of the
                  // collection.
                  return state.*slice;
              })) {}

    std::vector<On<TRootState>> CreateReducers() const {
        // A local copy, so that the lambdas capture the adapter and not `this`. The reducers can
        // therefore outlive the connector.
        const auto adapter = EntitiesAdapter;
        return {Reducer<AddAll>([=](const AddAll& a, const EntitiesState& state) {
                    // Managers publish the same list again when an entity has changed in place.
                    return a.Entities == state.Entities() ? state : adapter.AddAll(a.Entities);
                }),
                Reducer<UpsertOne>([=](const UpsertOne& a, const EntitiesState& state) {
                    // A null entity, which is also the default of the action, leaves the
                    // collection as it is.
                    return a.Entity ? adapter.UpsertOne(a.Entity, state) : state;
                }),
                Reducer<UpsertMany>([=](const UpsertMany& a, const EntitiesState& state) {
                    return adapter.UpsertMany(a.Entities, state);
                }),
                Reducer<RemoveOne>([=](const RemoveOne& a, const EntitiesState& state) {
                    // Only the key of the given entity matters, so an older instance also removes
                    // the one that is stored under the same id.
                    return adapter.RemoveOne(a.Entity ? adapter.SelectId(*a.Entity) : a.Id, state);
                }),
                Reducer<RemoveMany>([=](const RemoveMany& a, const EntitiesState& state) {
                    // Copied because the action is const and the keys of the entities are
                    // appended. The entities must not be null, as each is dereferenced for its
                    // key.
                    auto ids = a.Ids;
                    for (const auto& entity : a.Entities) {
                        ids.push_back(adapter.SelectId(*entity));
                    }
                    return adapter.RemoveMany(ids, state);
                }),
                Reducer<RemoveAll>(
                    [=](const RemoveAll&, const EntitiesState&) { return adapter.RemoveAll(); })};
    }

    /// Replaces the collection with each list that `stream` publishes. The stream must publish on
    /// the thread on which the store's actions are dispatched.
    base::Subscription RegisterForAddAll(IReduxStore& store,
                                         const base::Observable<Entities>& stream) const {
        // The callback holds a reference to the store, so the store must outlive the subscription.
        return stream.Subscribe(
            [&store](const Entities& entities) { store.Dispatch(AddAll(entities)); });
    }

    /// Publishes the entities that pass the predicate with the latest filter value.
    template <class TFilter>
    base::Observable<Entities> GetEntitiesFilteredBy(
        const ReduxStore<TRootState>& store, const base::Observable<TFilter>& filters,
        std::function<bool(const TEntity&, const std::type_identity_t<TFilter>&)> predicate) const {
        // Each new filter value replaces the selection made for the previous one. The lambda
        // copies the selector and the predicate but refers to the store, which must outlive the
        // subscribers.
        return filters.SelectSwitch(
            [&store, predicate, select = this->SelectEntitiesWhere](const TFilter& filter) {
                // Binds the current filter value by copy, because the selection goes on using it
                // after this lambda has returned.
                return store.Select(select, [predicate, filter](const TEntity& entity) {
                    return predicate(entity, filter);
                });
            });
    }

    const EntityAdapter<std::string, TEntity> EntitiesAdapter;
    const Selector<TRootState, EntitiesState> SelectEntitiesState;

private:
    StandardEntityConnector(EntitiesState TRootState::*slice,
                            const EntityAdapter<std::string, TEntity>& adapter,
                            const Selector<TRootState, EntitiesState>& selectState)
        : EntitySelectors<TRootState, std::string, TEntity>(adapter.GetSelectors(selectState)),
          EntitiesAdapter(adapter),
          SelectEntitiesState(selectState),
          _slice(slice) {}

    /// The reducer returns the same root state if the collection hasn't changed.
    template <class TAction, class F>
    On<TRootState> Reducer(F reduce) const {
        // Captures the member pointer by value, again to stay independent of the connector's
        // lifetime.
        return {
            [reduce, slice = _slice](const StatePtr<TRootState>& state, const ReduxAction& action) {
                // The cast is unchecked. It relies on the caller passing only actions whose class
                // is in the list of types below.
                auto next = reduce(static_cast<const TAction&>(action), (*state).*slice);
                if (next == (*state).*slice) {
                    return state;
                }
                // Changes a copy, so whoever still holds the previous root keeps seeing the old
                // collection.
                const auto root = std::make_shared<TRootState>(*state);
                (*root).*slice = std::move(next);
                return StatePtr<TRootState>(root);
            },
            {typeid(TAction)}};
    }

    EntitiesState TRootState::*const _slice;
};

}  // namespace platform
