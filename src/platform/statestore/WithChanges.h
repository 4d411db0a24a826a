#pragma once

#include "base/Operators.h"

namespace platform {

/// An entity that changes in place.
template <class TEntity>
class IWithChanges {
public:
    virtual ~IWithChanges() = default;

    /// Publishes the entity itself, immediately and after each change.
    virtual base::Observable<std::shared_ptr<const TEntity>> Changed() const = 0;
};

namespace WithChanges {

/// Calls `callback` with the entity, now and after each change.
template <class TEntity, class F>
base::Subscription SetAndOnChanged(const std::shared_ptr<const TEntity>& entity, F callback) {
    callback(entity);
    return entity->Changed().Subscribe(std::move(callback));
}

/// Publishes the latest entity of the stream, and again after each of its changes.
template <class TEntity>
base::Observable<std::shared_ptr<const TEntity>> IncludeChanges(
    const base::Observable<std::shared_ptr<const TEntity>>& entities) {
    return entities.SelectSwitch([](const std::shared_ptr<const TEntity>& entity) {
        return entity ? entity->Changed() : base::Return(entity);
    });
}

/// Publishes the latest list of the stream, and again after each change of one of its entities.
/// Publishes nothing for an empty list.
template <class TEntity>
base::Observable<std::vector<std::shared_ptr<const TEntity>>> IncludeChanges(
    const base::Observable<std::vector<std::shared_ptr<const TEntity>>>& lists) {
    using List = std::vector<std::shared_ptr<const TEntity>>;
    return lists.SelectSwitch([](const List& list) {
        std::vector<base::Observable<std::shared_ptr<const TEntity>>> changes;
        for (const auto& entity : list) {
            if (entity) {
                changes.push_back(entity->Changed());
            }
        }
        return base::Merge(changes).Select([list](const auto&) { return list; });
    });
}

}  // namespace WithChanges
}  // namespace platform
