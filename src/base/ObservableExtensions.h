#pragma once

#include "base/ConcurrentMap.h"
#include "base/Exception.h"
#include "base/Operators.h"

namespace base {

/// Yields `object` for every item of any of the observables. Objects use it to publish themselves
/// when one of their properties changes. Doesn't keep the object alive.
template <class T, class... Items>
Observable<std::shared_ptr<T>> ObserveChanges(const std::shared_ptr<T>& object,
                                              const Observable<Items>&... observables) {
    const auto self = [object = std::weak_ptr<T>(object)](const auto&) { return object.lock(); };
    return Merge(observables.Select(self)...).WhereNotNull();
}

/// Yields the latest item of `source` whenever either observable yields one, as soon as both have.
template <class T>
Observable<T> WithLatestFrom(const Observable<T>& trigger, const Observable<T>& source) {
    return CombineLatest([](const T&, const T& item) { return item; }, trigger, source);
}

/// Like `SelectSwitch`, but yields `defaultItem` once if `select` returns a default-constructed
/// observable.
template <class T, class F, class U>
Observable<U> SelectSwitchOr(const Observable<T>& source, F select, U defaultItem) {
    return source.SelectSwitch(
        [select = std::move(select), defaultItem = std::move(defaultItem)](const T& item) {
            const Observable<U> selected = select(item);
            return selected.Source() ? selected : Return(defaultItem);
        });
}

/// Like `SelectMany`, but skips null items.
template <class T, class F>
auto SelectManyNotNull(const Observable<T>& source, F select) {
    return source.WhereNotNull().SelectMany(std::move(select));
}

/// Concatenates the inner lists of each item.
template <class Lists>
auto FlattenToList(const Observable<Lists>& source) {
    return source.Select([](const Lists& lists) {
        typename Lists::value_type all;
        for (const auto& list : lists) {
            all.insert(all.end(), list.begin(), list.end());
        }
        return all;
    });
}

/// Returns the value of `key` in the subject's map. If the key is new, adds the value that `make`
/// returns and publishes the map. If several threads add the same key, all of them get the value
/// that was added first.
template <class Key, class Value, class F>
Value GetOrAdd(const BehaviorSubject<std::shared_ptr<ConcurrentMap<Key, Value>>>& subject,
               const std::type_identity_t<Key>& key, F make) {
    const auto map = subject.Value();
    if (!map) {
        throw InvalidOperationError("BehaviorSubject contains null dictionary");
    }
    if (const auto found = map->Find(key)) {
        return *found;
    }
    const Value made = make(key);
    if (map->TryAdd(key, made)) {
        subject.OnNext(map);
        return made;
    }
    return map->Find(key).value_or(made);
}

/// Publishes a copy of the subject's map that contains the new value. Returns false if the map
/// already contains an equal one. Not thread-safe.
template <class Map>
bool Upsert(const BehaviorSubject<Map>& subject, const typename Map::key_type& key,
            typename Map::mapped_type value) {
    Map map = subject.Value();
    const auto found = map.find(key);
    if (found != map.end() && Equal(found->second, value)) {
        return false;
    }
    map.insert_or_assign(key, std::move(value));
    subject.OnNext(std::move(map));
    return true;
}

/// Publishes a copy of the subject's map without the key. Returns false if the key doesn't exist.
/// Not thread-safe.
template <class Map>
bool Remove(const BehaviorSubject<Map>& subject, const typename Map::key_type& key) {
    Map map = subject.Value();
    if (map.erase(key) == 0) {
        return false;
    }
    subject.OnNext(std::move(map));
    return true;
}

/// Calls `select` for each item, and yields `items` whenever one of the returned observables yields
/// anything.
template <class Items, class F>
Observable<Items> ObserveCollection(Items items, F select) {
    return Defer([items = std::move(items), select = std::move(select)]() mutable {
        using Changes = std::invoke_result_t<F&, typename Items::const_reference>;
        std::vector<Observable<typename Changes::ItemType>> observables;
        for (const auto& item : items) {
            observables.push_back(select(item));
        }
        return Merge(observables).Select([items](const auto&) { return items; });
    });
}

}  // namespace base
