#pragma once

#include "base/Operators.h"
#include "engagement/reddots/RedDotState.h"

/// Creates dot states from the lists that features publish. `idOf` returns an item's id.
namespace engagement::RedDotSourceUtils {

/// Emits what `selector` returns for the latest values of all observables. If there are none, emits
/// a state without a dot.
template <class T, class F>
base::Observable<RedDotState> CombineOrNone(const std::vector<base::Observable<T>>& sources,
                                            F selector) {
    if (sources.empty()) return base::Return(RedDotState());
    return base::CombineLatest(sources).Select(std::move(selector));
}

template <class T, class IdOf>
std::vector<std::string> IDsOf(const std::vector<T>& items, const IdOf& idOf) {
    std::vector<std::string> ids;
    for (const auto& item : items) ids.push_back(idOf(item));
    return ids;
}

/// Emits the ids of the latest list. Empty lists are ignored, so that the last candidates remain.
template <class T, class IdOf>
base::Observable<std::vector<std::string>> ObserveCandidateIDs(
    const base::Observable<std::vector<T>>& lists, IdOf idOf) {
    return lists.Select([idOf](const std::vector<T>& items) { return IDsOf(items, idOf); })
        .Where([](const std::vector<std::string>& ids) { return !ids.empty(); });
}

/// Emits a dot that counts all items of the latest list.
template <class T, class IdOf>
base::Observable<RedDotState> ObserveAllIDs(const base::Observable<std::vector<T>>& lists,
                                            IdOf idOf, const RedDotCategory& category = {}) {
    return lists.Select([idOf, category](const std::vector<T>& items) {
        return RedDotState::FromIDs(IDsOf(items, idOf), category);
    });
}

/// Emits a dot that counts the items for which the observable returned by `isActive` is true.
template <class T, class IdOf, class IsActive>
base::Observable<RedDotState> ObserveIDs(const std::vector<T>& items, IdOf idOf, IsActive isActive,
                                         const RedDotCategory& category = {}) {
    std::vector<base::Observable<bool>> flags;
    for (const auto& item : items) flags.push_back(isActive(item));
    return CombineOrNone(flags, [items, idOf, category](const std::vector<bool>& active) {
        std::vector<std::string> ids;
        size_t index = 0;
        for (const auto& item : items) {
            if (active[index++]) ids.push_back(idOf(item));
        }
        return RedDotState::FromIDs(ids, category);
    });
}

template <class T, class IdOf, class IsActive>
base::Observable<RedDotState> ObserveIDs(const base::Observable<std::vector<T>>& lists, IdOf idOf,
                                         IsActive isActive, const RedDotCategory& category = {}) {
    return lists.SelectSwitch(
        [=](const std::vector<T>& items) { return ObserveIDs(items, idOf, isActive, category); });
}

}  // namespace engagement::RedDotSourceUtils
