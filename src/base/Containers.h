#pragma once

#include <algorithm>
#include <map>
#include <ranges>
#include <span>
#include <vector>

#include "base/Exception.h"

namespace base {

/// Maps each key to a list of values.
template <class Key, class Value>
class Multimap {
public:
    void Add(const Key& key, Value value) { _lists[key].push_back(std::move(value)); }

    /// Returns the values of the key, or null if it has none.
    const std::vector<Value>* Find(const Key& key) const {
        const auto found = _lists.find(key);
        return found == _lists.end() ? nullptr : &found->second;
    }

    size_t Count() const { return _lists.size(); }
    auto begin() const { return _lists.begin(); }
    auto end() const { return _lists.end(); }

private:
    std::map<Key, std::vector<Value>> _lists;
};

/// Removes the first item that equals `item` by moving the last one into its place. Returns false
/// if there is none.
template <class T>
bool EraseBack(std::vector<T>& list, const std::type_identity_t<T>& item) {
    const auto found = std::find(list.begin(), list.end(), item);
    if (found == list.end()) {
        return false;
    }
    std::iter_swap(found, list.end() - 1);
    list.pop_back();
    return true;
}

/// Returns the index of the first item that matches, or -1.
template <class List, class F>
int FindIndex(const List& list, F match) {
    const auto found = std::find_if(list.begin(), list.end(), match);
    return found == list.end() ? -1 : static_cast<int>(found - list.begin());
}

/// Returns the values of those `keys` that the map contains, in the order of `keys`.
template <class Map, class Keys>
std::vector<typename Map::mapped_type> GetValuesForKeys(const Map& map, const Keys& keys) {
    std::vector<typename Map::mapped_type> values;
    values.reserve(std::size(keys));
    for (const auto& key : keys) {
        if (const auto found = map.find(key); found != map.end()) {
            values.push_back(found->second);
        }
    }
    return values;
}

/// Returns the map's entries for those `keys` that it contains.
template <class Map, class Keys>
Map GetSubset(const Map& map, const Keys& keys) {
    Map subset;
    for (const auto& key : keys) {
        if (const auto found = map.find(key); found != map.end()) {
            subset.insert(*found);
        }
    }
    return subset;
}

/// Groups the pairs by their first member. The values of each key keep their order.
template <class Pairs>
auto GroupByKey(const Pairs& pairs) {
    using Pair = typename Pairs::value_type;
    std::map<std::remove_const_t<typename Pair::first_type>,
             std::vector<typename Pair::second_type>>
        groups;
    for (const auto& [key, value] : pairs) {
        groups[key].push_back(value);
    }
    return groups;
}

/// Splits the list into consecutive spans of `size` items, of which the last may be shorter. The
/// spans refer to the list's items.
template <std::ranges::contiguous_range List>
requires std::ranges::borrowed_range<List>
auto Chunk(List&& list, size_t size) {
    if (size == 0) {
        throw ArgumentError("size");
    }
    const std::span items(list);
    std::vector<std::remove_const_t<decltype(items)>> chunks;
    for (size_t start = 0; start < items.size(); start += chunks.back().size()) {
        chunks.push_back(items.subspan(start, std::min(size, items.size() - start)));
    }
    return chunks;
}

}  // namespace base
