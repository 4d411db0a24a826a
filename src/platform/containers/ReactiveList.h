#pragma once

#include <algorithm>
#include <map>
#include <vector>

#include "base/Exception.h"
#include "base/Observable.h"

namespace platform {

/// An item that reports its changes. A `ReactiveList` of pointers to such items observes them.
template <class T>
class IReactiveItem {
public:
    virtual ~IReactiveItem() = default;
    virtual base::Observable<T> OnItemChanged() const = 0;
};

/// A list that publishes itself whenever the list or one of its items changes. Not thread-safe.
template <class T>
class ReactiveList {
public:
    ReactiveList() { Publish(); }
    ReactiveList(const ReactiveList&) = delete;
    ReactiveList& operator=(const ReactiveList&) = delete;

    /// Publishes the current list, and again after each change.
    base::Observable<std::vector<T>> OnChanged() const { return _subject; }
    const std::vector<T>& Items() const { return _list; }

    void Set(size_t index, T value) {
        _list.at(index) = std::move(value);
        Publish();
    }
    void Add(T item) { AddRange({std::move(item)}); }
    void Insert(size_t index, T item) {
        if (index > _list.size()) {
            throw base::ArgumentError("index");
        }
        _list.insert(_list.begin() + index, std::move(item));
        Publish();
    }
    void RemoveAt(size_t index) {
        if (index >= _list.size()) {
            throw base::ArgumentError("index");
        }
        _list.erase(_list.begin() + index);
        Publish();
    }
    /// Removes the first equal item. Returns false if there is none.
    bool Remove(const T& item) {
        const auto found = std::find(_list.begin(), _list.end(), item);
        if (found == _list.end()) {
            return false;
        }
        _list.erase(found);
        Publish();
        return true;
    }
    void Clear() {
        if (!_list.empty()) {
            ClearAndAddRange({});
        }
    }
    void AddRange(const std::vector<T>& items) {
        _list.insert(_list.end(), items.begin(), items.end());
        Publish();
    }
    void ClearAndAddRange(std::vector<T> items) {
        _list = std::move(items);
        Publish();
    }
    /// Adds the items that aren't in the list yet.
    void Union(const std::vector<T>& items) {
        for (const T& item : items) {
            if (std::find(_list.begin(), _list.end(), item) == _list.end()) {
                _list.push_back(item);
            }
        }
        Publish();
    }

private:
    void Publish() {
        if constexpr (requires(const T& item) { item->OnItemChanged(); }) {
            std::map<T, base::Subscription> watched;
            for (const T& item : _list) {
                auto& subscription = watched[item];
                if (const auto old = _watched.find(item); old != _watched.end() && old->second) {
                    subscription = std::move(old->second);
                } else if (item && !subscription) {
                    subscription =
                        item->OnItemChanged().Subscribe([this] { _subject.OnNext(_list); });
                }
            }
            _watched = std::move(watched);
        }
        _subject.OnNext(_list);
    }

    std::vector<T> _list;
    const base::ReplaySubject<std::vector<T>> _subject;
    std::map<T, base::Subscription> _watched;
};

}  // namespace platform
