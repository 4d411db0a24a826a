#pragma once

#include <map>
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "economy/inventory/InventoryState.h"
#include "platform/statestore/EntityState.h"

namespace economy {

/// All items or all resources, by id. Changes are collected until `Publish`, so that observers see
/// a response, a push or a config update as a whole. Main thread only.
template <class Kind>
class InventoryTable {
public:
    using State = InventoryState<Kind>;
    using StatePtr = std::shared_ptr<const State>;
    using States = std::vector<StatePtr>;

    /// Returns null if the id is unknown.
    StatePtr Find(const std::string& id) const;
    /// Returns all entries, ready or not.
    States All() const;
    /// Returns the total quantity of all entries whose ids begin with the category and "/",
    /// ignoring case.
    double SumOfCategory(const std::string& category) const;

    // These streams emit entries that are ready: now, and after each publication that changes one
    // of them. They never emit an empty list or null.
    base::Observable<States> ObserveAll() const { return ObservePrefix(""); }
    base::Observable<States> ObservePrefix(const std::string& prefix) const;
    base::Observable<StatePtr> ObserveOne(const std::string& id) const;

    void OnAsset(typename State::AssetPtr asset);
    const State& OnRecord(typename State::Record record);
    /// Replaces all quantities. Entries without a record drop to 0.
    void OnAllRecords(const google::protobuf::RepeatedPtrField<typename State::Record>& records);
    void Publish();

private:
    struct Publication {
        platform::EntityState<std::string, State> Ready;
        std::set<std::string, std::less<>> Changed;
    };
    using PublicationPtr = std::shared_ptr<const Publication>;

    State& Get(const std::string& id);
    /// Marks an entry as changed for the next publication.
    void Touch(const State& state, bool wasReady);
    /// Emits the latest publication, then those for whose changed ids `concerns` returns true.
    template <class F>
    base::Observable<PublicationPtr> Publications(F concerns) const;

    std::map<std::string, std::shared_ptr<State>, std::less<>> _states;
    std::vector<StatePtr> _counted;  ///< entries with new records since the last publication
    Publication _next;
    bool _readyChanged = false;
    const base::ReplaySubject<PublicationPtr> _published;
};

extern template class InventoryTable<InventoryItemKind>;
extern template class InventoryTable<InventoryResourceKind>;

}  // namespace economy
