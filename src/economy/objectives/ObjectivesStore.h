/*
 * Narrows the objectives, groups and categories held in a store's state to those of a category or
 * with a tag. Each class gives its base the state member to work on and a function that takes an
 * entity's id as its key. The queries get the store with each call and return streams, and the
 * classes add no fields of their own.
 */
#pragma once

#include <algorithm>
#include <string>

#include "economy/objectives/ObjectiveWithState.h"
#include "platform/statestore/StandardEntityConnector.h"

/// Connectors that copy what the `ObjectivesManager` publishes to members of a store's state.
namespace economy::objectives {

template <class TRootState>
class Objectives : public platform::StandardEntityConnector<TRootState, ObjectiveWithState> {
public:
    using Connector = platform::StandardEntityConnector<TRootState, ObjectiveWithState>;

    // `slice` points to the member of the root state that holds the entities, so the same class
    // works with different root states.
    explicit Objectives(platform::EntityState<std::string, ObjectiveWithState> TRootState::*slice)
        : Connector(slice, [](const ObjectiveWithState& objective) { return objective.ID(); }) {}

    /// Emits the objectives of the latest category; none if it is null.
    base::Observable<typename Connector::Entities> GetObjectivesForCategory(
        const platform::ReduxStore<TRootState>& store,
        const base::Observable<CategoryPtr>& categories) const {
        // The base class depends on the template parameter, so its methods are found only through
        // `this->`.
        return this->GetEntitiesFilteredBy(
            store, categories,
            [](const ObjectiveWithState& objective, const CategoryPtr& category) {
                // The null check has to come first, because the right side dereferences the
                // category.
                return category && objective.Category() == category->ID();
            });
    }
};

template <class TRootState>
class ObjectiveGroups : public platform::StandardEntityConnector<TRootState, GroupWithState> {
public:
    using Connector = platform::StandardEntityConnector<TRootState, GroupWithState>;

    explicit ObjectiveGroups(platform::EntityState<std::string, GroupWithState> TRootState::*slice)
        : Connector(slice, [](const GroupWithState& group) { return group.ID(); }) {}

    /// Emits the groups of the latest category; none if it is null.
    base::Observable<typename Connector::Entities> GetObjectiveGroupsForCategory(
        const platform::ReduxStore<TRootState>& store,
        const base::Observable<CategoryPtr>& categories) const {
        return this->GetEntitiesFilteredBy(
            store, categories, [](const GroupWithState& group, const CategoryPtr& category) {
                return category && group.Category() == category->ID();
            });
    }
};

template <class TRootState>
class ObjectiveCategories : public platform::StandardEntityConnector<TRootState, Category> {
public:
    using Connector = platform::StandardEntityConnector<TRootState, Category>;

    explicit ObjectiveCategories(platform::EntityState<std::string, Category> TRootState::*slice)
        : Connector(slice, [](const Category& category) { return category.ID(); }) {}

    base::Observable<typename Connector::Entities> GetCategoriesForTag(
        const platform::ReduxStore<TRootState>& store, const std::string& tag) const {
        // The tag is captured by copy, since the returned stream can outlive the reference passed
        // in. Tags must match exactly: of "daily" and "weekly", the tag "daily" selects just the
        // first.
        return store.Select(this->SelectEntitiesWhere, [tag](const Category& category) {
            // One local container serves both find() and end(). Iterators from two calls of Tags()
            // could belong to different containers.
            const auto tags = category.Tags();
            return std::ranges::find(tags, tag) != tags.end();
        });
    }
};

}  // namespace economy::objectives
