#pragma once

#include <algorithm>
#include <functional>
#include <memory>
#include <string>
#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "base/Exception.h"

namespace platform {

template <class TEntity>
using EntityPtr = std::shared_ptr<const TEntity>;

/// An ordered collection of entities with access by id. It is immutable, so copies share their
/// contents, and two collections are equal only if one was copied from the other.
template <class TKey, class TEntity>
class EntityState {
public:
    using Entity = EntityPtr<TEntity>;

    EntityState() = default;

    /// Throws an `ArgumentError` if two ids are equal.
    EntityState(std::vector<TKey> ids, std::vector<Entity> entities) {
        auto contents = std::make_shared<Contents>();
        for (size_t i = 0; i < ids.size(); ++i) {
            if (!contents->index.emplace(ids[i], i).second) {
                throw base::ArgumentError("Two entities have the same id");
            }
        }
        contents->ids = std::move(ids);
        contents->entities = std::move(entities);
        _contents = std::move(contents);
    }

    const std::vector<TKey>& Ids() const { return _contents->ids; }
    /// The entities in the order of `Ids`.
    const std::vector<Entity>& Entities() const { return _contents->entities; }

    /// Returns the entity with this id, or null.
    Entity Find(const TKey& id) const {
        const auto found = _contents->index.find(id);
        return found == _contents->index.end() ? nullptr : _contents->entities[found->second];
    }

    bool operator==(const EntityState&) const = default;

private:
    struct Contents {
        std::vector<TKey> ids;
        std::vector<Entity> entities;
        std::unordered_map<TKey, size_t> index;
    };

    static std::shared_ptr<const Contents> Empty() {
        static const auto empty = std::make_shared<const Contents>();
        return empty;
    }

    std::shared_ptr<const Contents> _contents = Empty();
};

/// Creates a collection of the entities, with the ids that `id` reads from them. If several
/// entities have the same id, the last one is kept, in the first one's position.
template <class TEntity, class F>
EntityState<std::string, TEntity> ById(const std::vector<EntityPtr<TEntity>>& entities, F id) {
    std::vector<std::string> ids;
    std::vector<EntityPtr<TEntity>> kept;
    std::unordered_map<std::string, size_t> places;
    for (const auto& entity : entities) {
        const auto [place, isNew] = places.emplace(id(*entity), kept.size());
        if (isNew) {
            ids.push_back(place->first);
            kept.push_back(entity);
        } else {
            kept[place->second] = entity;
        }
    }
    return EntityState<std::string, TEntity>(std::move(ids), std::move(kept));
}

/// True if both lists hold the same items in any order. Ids are compared by value, entities by
/// identity.
template <class T>
bool SameItems(const std::vector<T>& a, const std::vector<T>& b) {
    return a.size() == b.size() && (a == b || std::unordered_set<T>(a.begin(), a.end()) ==
                                                  std::unordered_set<T>(b.begin(), b.end()));
}

/// True if both collections hold the same entities under the same ids.
template <class TKey, class TEntity>
bool SameCollection(const EntityState<TKey, TEntity>& a, const EntityState<TKey, TEntity>& b) {
    return a == b || (a.Ids().size() == b.Ids().size() &&
                      std::all_of(a.Ids().begin(), a.Ids().end(),
                                  [&](const TKey& id) { return a.Find(id) == b.Find(id); }));
}

}  // namespace platform
