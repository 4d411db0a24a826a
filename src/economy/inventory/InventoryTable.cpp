/*
 * Keeps one state object per id, updates it in place, and tells observers about changes in
 * batches. `OnAsset` and the record methods change states at once and note the ids of ready
 * entries; `Publish` then emits one publication with all ready entries and the changed ids.
 * Observers filter these publications by id or prefix. Callers must therefore finish each batch
 * with `Publish`, or observers hear nothing of it.
 */
#include "economy/inventory/InventoryTable.h"

#include "base/Text.h"

namespace economy {

template <class Kind>
typename InventoryTable<Kind>::StatePtr InventoryTable<Kind>::Find(const std::string& id) const {
    const auto found = _states.find(id);
    return found == _states.end() ? nullptr : found->second;
}

template <class Kind>
typename InventoryTable<Kind>::States InventoryTable<Kind>::All() const {
    States all;
    all.reserve(_states.size());
    for (const auto& [id, state] : _states) all.push_back(state);
    return all;
}

template <class Kind>
double InventoryTable<Kind>::SumOfCategory(const std::string& category) const {
    const std::string prefix = category + "/";
    double sum = 0;
    for (const auto& [id, state] : _states) {
        // The slash keeps similar names apart: category "item" counts "item/7" but not "items/7".
        // All ids are scanned, because the map's order is case-sensitive and matching ids needn't
        // be adjacent.
        if (base::EqualsIgnoreCase(std::string_view(id).substr(0, prefix.size()), prefix)) {
            sum += static_cast<double>(state->Quantity());
        }
    }
    return sum;
}

template <class Kind>
template <class F>
base::Observable<typename InventoryTable<Kind>::PublicationPtr> InventoryTable<Kind>::Publications(
    F concerns) const {
    return _published.DistinctUntilChanged(
        [concerns](const PublicationPtr&, const PublicationPtr& next) {
            // The comparer ignores the previous publication and calls the next one equal if it
            // doesn't concern the observer, which drops it. The first publication has nothing to
            // be compared with, so it passes.
            return !concerns(next->Changed);
        });
}

template <class Kind>
base::Observable<typename InventoryTable<Kind>::States> InventoryTable<Kind>::ObservePrefix(
    const std::string& prefix) const {
    return Publications([prefix](const auto& changed) {
               // Ids with the same prefix are adjacent in the sorted set, so checking the first id
               // that isn't below the prefix is enough. With "gem/" and the changes "coin/1" and
               // "gem/2", that is "gem/2". An empty prefix matches any change.
               const auto first = changed.lower_bound(prefix);
               return first != changed.end() && first->starts_with(prefix);
           })
        .Select([prefix](const PublicationPtr& publication) {
            States states = publication->Ready.Entities();
            std::erase_if(states, [&prefix](const StatePtr& state) {
                return !state->ID().starts_with(prefix);
            });
            return states;
        })
        .Where([](const States& states) { return !states.empty(); });
}

template <class Kind>
base::Observable<typename InventoryTable<Kind>::StatePtr> InventoryTable<Kind>::ObserveOne(
    const std::string& id) const {
    return Publications([id](const auto& changed) { return changed.contains(id); })
        .Select([id](const PublicationPtr& publication) { return publication->Ready.Find(id); })
        .WhereNotNull();
}

template <class Kind>
typename InventoryTable<Kind>::State& InventoryTable<Kind>::Get(const std::string& id) {
    // `operator[]` adds a null pointer for a new id, which is filled at once, so the other methods
    // can rely on every stored state being non-null.
    auto& state = _states[id];
    if (!state) state = std::make_shared<State>(id);
    return *state;
}

template <class Kind>
void InventoryTable<Kind>::Touch(const State& state, bool wasReady) {
    if (!state.IsReady()) return;
    _next.Changed.insert(state.ID());
    _readyChanged |= !wasReady;
}

template <class Kind>
void InventoryTable<Kind>::OnAsset(typename State::AssetPtr asset) {
    State& state = Get(Kind::Info(*asset).i_d());
    // Has to be read before the update, as `Touch` compares it with the readiness afterwards.
    const bool wasReady = state.IsReady();
    // Compares pointers, not contents: an equal config in a new object still counts as a change.
    if (asset == state.Asset()) return;
    state.OnAsset(std::move(asset));
    Touch(state, wasReady);
}

template <class Kind>
const InventoryState<Kind>& InventoryTable<Kind>::OnRecord(typename State::Record record) {
    State& state = Get(record.i_d());
    const bool wasReady = state.IsReady();
    state.OnRecord(std::move(record));
    _counted.push_back(state.shared_from_this());
    Touch(state, wasReady);
    return state;
}

template <class Kind>
void InventoryTable<Kind>::OnAllRecords(
    const google::protobuf::RepeatedPtrField<typename State::Record>& records) {
    std::set<std::string_view> named;
    for (const auto& record : records) named.insert(record.i_d());
    for (const auto& [id, state] : _states) {
        // Entries that are already at 0 and don't grow are skipped, so they aren't announced as
        // changed.
        if (named.contains(id) || (state->Quantity() == 0 && !state->Growth())) continue;
        // With only an id, the record has quantity 0 and no growth, which clears both. The id is
        // already in the map, so `OnRecord` adds no entry during this loop.
        typename State::Record gone;
        gone.set_i_d(id);
        OnRecord(std::move(gone));
    }
    for (const auto& record : records) OnRecord(record);
}

template <class Kind>
void InventoryTable<Kind>::Publish() {
    // Takes the list out first, so that an observer that causes a new record doesn't alter the
    // vector being iterated.
    for (const auto& state : std::exchange(_counted, {})) state->PublishQuantity();
    if (_next.Changed.empty()) return;
    // The list of ready entries is rebuilt only when an entry has become ready. Otherwise the
    // previous list still fits, since it points to the same objects that were updated in place.
    if (_readyChanged) {
        std::vector<std::string> ids;
        States states;
        for (const auto& [id, state] : _states) {
            if (!state->IsReady()) continue;
            ids.push_back(id);
            states.push_back(state);
        }
        _next.Ready = platform::EntityState<std::string, State>(std::move(ids), std::move(states));
        _readyChanged = false;
    }
    const auto publication = std::make_shared<const Publication>(_next);
    // Cleared before emitting, so that changes made by observers are kept for the next
    // publication.
    _next.Changed.clear();
    _published.OnNext(publication);
}

template class InventoryTable<InventoryItemKind>;
template class InventoryTable<InventoryResourceKind>;

}  // namespace economy
