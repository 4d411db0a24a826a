#pragma once

#include "base/ConcurrentMap.h"
#include "base/Exception.h"
#include "base/Operators.h"

namespace base {

/// `object` for every item of any of the observables: how an object publishes itself when something
/// in it changes. Doesn't keep the object alive.
template <class T, class... Items>
Observable<std::shared_ptr<T>> ObserveChanges(const std::shared_ptr<T>& object,
                                              const Observable<Items>&... observables) {
    const auto self = [object = std::weak_ptr<T>(object)](const auto&) { return object.lock(); };
    return Merge(observables.Select(self)...).WhereNotNull();
}

/// The latest item of `source` whenever either of them yields one, once both have.
template <class T>
Observable<T> WithLatestFrom(const Observable<T>& trigger, const Observable<T>& source) {
    return CombineLatest([](const T&, const T& item) { return item; }, trigger, source);
}

/// As `SelectSwitch`, but where `select` returns a default-made observable, `defaultItem` is
/// yielded once.
template <class T, class F, class U>
Observable<U> SelectSwitchOr(const Observable<T>& source, F select, U defaultItem) {
    return source.SelectSwitch(
        [select = std::move(select), defaultItem = std::move(defaultItem)](const T& item) {
            const Observable<U> selected = select(item);
            return selected.Source() ? selected : Return(defaultItem);
        });
}

/// What the observables yield that `select` makes of the items that aren't null.
template <class T, class F>
auto SelectManyNotNull(const Observable<T>& source, F select) {
    return source.WhereNotNull().SelectMany(std::move(select));
}

/// Each list of lists as one list.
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

/// The value of `key` in the subject's map, made by `make` and published with the map if it is new.
/// When several threads add the same key, all get the value that came first.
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

/// Publishes a copy of the subject's map with the value in it; false if it holds an equal one
/// already. One thread at a time.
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

/// Publishes a copy of the subject's map without the key; false if it isn't there. One thread at a
/// time.
template <class Map>
bool Remove(const BehaviorSubject<Map>& subject, const typename Map::key_type& key) {
    Map map = subject.Value();
    if (map.erase(key) == 0) {
        return false;
    }
    subject.OnNext(std::move(map));
    return true;
}

/// `items` for every item of any of the observables that `select` makes of them.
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
