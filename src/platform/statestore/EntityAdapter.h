#pragma once

#include "platform/statestore/EntityState.h"
#include "platform/statestore/Selectors.h"

namespace platform {

/// Selectors for the entities in a state of type `TInput`.
template <class TInput, class TKey, class TEntity>
struct EntitySelectors {
    using Entity = EntityPtr<TEntity>;
    using Entities = std::vector<Entity>;
    using Predicate = std::function<bool(const TEntity&)>;

    Selector<TInput, std::vector<TKey>> SelectIds;
    Selector<TInput, EntityState<TKey, TEntity>> SelectCollection;
    Selector<TInput, Entities> SelectEntities;
    Selector<TInput, size_t> SelectCount;
    /// Selects null if there is no entity with this id.
    SelectorWithProps<TInput, TKey, Entity> SelectEntityById;
    /// Selects one entity for each id, or null if there is none.
    SelectorWithProps<TInput, std::vector<TKey>, Entities> SelectEntitiesByIds;
    SelectorWithProps<TInput, Predicate, Entities> SelectEntitiesWhere;
};

/// Creates modified copies of entity collections.
template <class TKey, class TEntity>
class EntityAdapter {
public:
    using State = EntityState<TKey, TEntity>;
    using Entity = EntityPtr<TEntity>;
    using Comparer = std::function<bool(const TEntity&, const TEntity&)>;

    /// `sortComparer` orders the result of `SelectEntities`, not the state.
    static EntityAdapter Create(std::function<TKey(const TEntity&)> selectId,
                                Comparer sortComparer = {}) {
        EntityAdapter adapter;
        adapter.SelectId = std::move(selectId);
        adapter.SortComparer = std::move(sortComparer);
        return adapter;
    }

    /// Returns a collection that contains only these entities.
    State AddAll(std::vector<Entity> entities) const {
        std::vector<TKey> ids;
        ids.reserve(entities.size());
        for (const auto& entity : entities) {
            ids.push_back(SelectId(*entity));
        }
        return State(std::move(ids), std::move(entities));
    }

    /// Adds the entities at the end. They replace those with the same ids.
    State UpsertMany(const std::vector<Entity>& entities, const State& state) const {
        std::unordered_set<TKey> ids;
        for (const auto& entity : entities) {
            ids.insert(SelectId(*entity));
        }
        auto all = Without(ids, state);
        all.insert(all.end(), entities.begin(), entities.end());
        return AddAll(std::move(all));
    }

    State UpsertOne(const Entity& entity, const State& state) const {
        return UpsertMany({entity}, state);
    }

    /// Changes a copy of the entity with this id. If there is none, `change` receives a new entity
    /// and must set its id.
    State UpsertOne(const TKey& id, const std::function<void(TEntity&)>& change,
                    const State& state) const {
        const auto held = state.Find(id);
        const auto next = held ? std::make_shared<TEntity>(*held) : std::make_shared<TEntity>();
        change(*next);
        return UpsertOne(next, state);
    }

    /// Returns `state` itself if it contains none of the ids.
    State RemoveMany(const std::vector<TKey>& ids, const State& state) const {
        auto kept = Without({ids.begin(), ids.end()}, state);
        return kept.size() == state.Entities().size() ? state : AddAll(std::move(kept));
    }

    State RemoveOne(const TKey& id, const State& state) const { return RemoveMany({id}, state); }
    State RemoveAll() const { return State(); }

    State Map(const std::function<Entity(const Entity&)>& map, const State& state) const {
        std::vector<Entity> mapped;
        std::transform(state.Entities().begin(), state.Entities().end(), std::back_inserter(mapped),
                       map);
        return AddAll(std::move(mapped));
    }

    /// Returns selectors for a state in which `selectState` finds the collection.
    template <class TInput>
    EntitySelectors<TInput, TKey, TEntity> GetSelectors(
        const Selector<TInput, State>& selectState) const {
        using Entities = std::vector<Entity>;
        const auto select = [&](auto projector) {
            return Selectors::CreateSelector(selectState, projector);
        };
        return {
            select([](const State& state) { return state.Ids(); }).WithComparer(SameItems<TKey>),
            selectState.WithComparer(SameCollection<TKey, TEntity>),
            select([comparer = SortComparer](const State& state) {
                auto entities = state.Entities();
                if (comparer) {
                    std::sort(entities.begin(), entities.end(),
                              [&](const Entity& a, const Entity& b) { return comparer(*a, *b); });
                }
                return entities;
            }).WithComparer(SameItems<Entity>),
            select([](const State& state) { return state.Ids().size(); }),
            Selectors::CreateSelectorWithProps<TKey>(
                selectState, [](const State& state, const TKey& id) { return state.Find(id); }),
            Selectors::CreateSelectorWithProps<std::vector<TKey>>(
                selectState,
                [](const State& state, const std::vector<TKey>& ids) {
                    Entities found;
                    for (const auto& id : ids) {
                        found.push_back(state.Find(id));
                    }
                    return found;
                }),
            Selectors::CreateSelectorWithProps<std::function<bool(const TEntity&)>>(
                selectState,
                [](const State& state, const std::function<bool(const TEntity&)>& predicate) {
                    Entities found;
                    std::copy_if(state.Entities().begin(), state.Entities().end(),
                                 std::back_inserter(found),
                                 [&](const Entity& entity) { return predicate(*entity); });
                    return found;
                })};
    }

    /// Returns selectors for the collection itself.
    EntitySelectors<State, TKey, TEntity> GetSelectors() const {
        return GetSelectors(
            Selectors::CreateSelector([](const State& state) -> const State& { return state; }));
    }

    std::function<TKey(const TEntity&)> SelectId;
    Comparer SortComparer;

private:
    static std::vector<Entity> Without(const std::unordered_set<TKey>& ids, const State& state) {
        std::vector<Entity> kept;
        for (size_t i = 0; i < state.Ids().size(); ++i) {
            if (!ids.contains(state.Ids()[i])) {
                kept.push_back(state.Entities()[i]);
            }
        }
        return kept;
    }
};

}  // namespace platform
