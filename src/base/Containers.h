#pragma once

#include <algorithm>
#include <map>
#include <vector>

namespace base {

/// A list of values for each key.
template <class Key, class Value>
class Multimap {
public:
    void Add(const Key& key, Value value) { _lists[key].push_back(std::move(value)); }

    /// The key's values, or null.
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

/// Removes the first equal item by putting the last one in its place; false if there is none.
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

/// The index of the first item that matches, or -1.
template <class List, class F>
int FindIndex(const List& list, F match) {
    const auto found = std::find_if(list.begin(), list.end(), match);
    return found == list.end() ? -1 : static_cast<int>(found - list.begin());
}

}  // namespace base
