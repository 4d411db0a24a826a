#pragma once

#include <unordered_map>
#include <vector>

#include "simulation/core/Frame.h"

namespace simulation {

/// Finds listener entities by what they listen to. Since this isn't part of the frame, the
/// listeners must be collected again in every tick.
class ListenerIndex {
public:
    struct Key {
        EntityRef Scope;  // the entity at which something happens
        int64_t Event;    // what happens, such as a change of a certain variable
        friend bool operator==(const Key&, const Key&) = default;
    };

    /// Replaces the listeners by the entities that have a component `C`.
    template <class C, class KeyOf>
    void Collect(const Frame& f, const KeyOf& keyOf) {
        Clear();
        for (auto [entity, component] : f.Filter<C>()) Insert(keyOf(component), entity);
        // Keep the memory of the other lists, because most listeners are the same in each tick.
        std::erase_if(_lists, [](const auto& entry) { return entry.second.empty(); });
    }
    void Clear() {
        for (auto& [key, list] : _lists) list.clear();
    }
    void Insert(const Key& key, EntityRef listener) { _lists[key].push_back(listener); }
    void Remove(const Key& key, EntityRef listener) { std::erase(_lists[key], listener); }
    bool Contains(const Key& key) const { return Find(key, 0) != nullptr; }

    /// Calls `notify` for each listener, including those that are added in the meantime.
    template <class Notify>
    void ForEach(const Key& key, const Notify& notify) const {
        // Look the list up again in each iteration, because `notify` may change the index.
        for (size_t i = 0; const EntityRef* listener = Find(key, i); ++i) notify(*listener);
    }

private:
    struct Hash {
        size_t operator()(const Key& key) const {
            return static_cast<size_t>(key.Event) * 31 + static_cast<size_t>(key.Scope.Index);
        }
    };

    /// Returns null if the list has no more than `index` listeners.
    const EntityRef* Find(const Key& key, size_t index) const {
        const auto list = _lists.find(key);
        return list != _lists.end() && index < list->second.size() ? &list->second[index] : nullptr;
    }

    std::unordered_map<Key, std::vector<EntityRef>, Hash> _lists;
};

}  // namespace simulation
