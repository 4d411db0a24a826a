#pragma once

#include <map>
#include <mutex>
#include <optional>
#include <shared_mutex>
#include <utility>

namespace base {

/// A thread-safe map. To iterate over it, take a copy with `Items`.
template <class Key, class Value>
class ConcurrentMap {
public:
    ConcurrentMap() = default;
    explicit ConcurrentMap(std::map<Key, Value> items) : _items(std::move(items)) {}

    std::optional<Value> Find(const Key& key) const {
        std::shared_lock lock(_mutex);
        const auto found = _items.find(key);
        return found == _items.end() ? std::nullopt : std::optional(found->second);
    }

    bool Contains(const Key& key) const {
        std::shared_lock lock(_mutex);
        return _items.contains(key);
    }

    /// Returns false and changes nothing if the key exists.
    bool TryAdd(const Key& key, Value value) {
        std::unique_lock lock(_mutex);
        return _items.try_emplace(key, std::move(value)).second;
    }

    void Set(const Key& key, Value value) {
        std::unique_lock lock(_mutex);
        _items.insert_or_assign(key, std::move(value));
    }

    /// Returns the removed value, if there was one.
    std::optional<Value> Remove(const Key& key) {
        std::unique_lock lock(_mutex);
        auto node = _items.extract(key);
        return node ? std::optional(std::move(node.mapped())) : std::nullopt;
    }

    void Clear() {
        std::map<Key, Value> old;  // its values are destroyed after the lock is released
        std::unique_lock lock(_mutex);
        old.swap(_items);
    }

    size_t Count() const {
        std::shared_lock lock(_mutex);
        return _items.size();
    }

    std::map<Key, Value> Items() const {
        std::shared_lock lock(_mutex);
        return _items;
    }

private:
    mutable std::shared_mutex _mutex;
    std::map<Key, Value> _items;
};

}  // namespace base
