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

/// All items or all resources, by their ids. Changes are gathered until `Publish`, so that a reply,
/// a push or a delivery of config is seen as a whole. Main thread.
template <class Kind>
class InventoryTable {
public:
    using State = InventoryState<Kind>;
    using StatePtr = std::shared_ptr<const State>;
    using States = std::vector<StatePtr>;

    /// Null if nobody has mentioned it yet.
    StatePtr Find(const std::string& id) const;
    /// Ready or not.
    States All() const;
    /// The quantities of all whose ids begin with the category and "/", in whatever case, added up.
    double SumOfCategory(const std::string& category) const;

    // What is ready: now, and after each publication in which one of them has changed. Lists are
    // never empty, and nothing comes before the first.
    base::Observable<States> ObserveAll() const { return ObservePrefix(""); }
    base::Observable<States> ObservePrefix(const std::string& prefix) const;
    base::Observable<StatePtr> ObserveOne(const std::string& id) const;

    void OnAsset(typename State::AssetPtr asset);
    const State& OnRecord(typename State::Record record);
    /// What isn't among the records is no longer there.
    void OnAllRecords(const google::protobuf::RepeatedPtrField<typename State::Record>& records);
    void Publish();

private:
    struct Publication {
        platform::EntityState<std::string, State> Ready;
        std::set<std::string, std::less<>> Changed;
    };
    using PublicationPtr = std::shared_ptr<const Publication>;

    State& Get(const std::string& id);
    /// Notes a change for the next publication.
    void Touch(const State& state, bool wasReady);
    /// The latest publication, then those for which `concerns` is true.
    template <class F>
    base::Observable<PublicationPtr> Publications(F concerns) const;

    std::map<std::string, std::shared_ptr<State>, std::less<>> _states;
    std::vector<StatePtr> _counted;  ///< those with new records since the last publication
    Publication _next;
    bool _readyChanged = false;
    const base::ReplaySubject<PublicationPtr> _published;
};

extern template class InventoryTable<InventoryItemKind>;
extern template class InventoryTable<InventoryResourceKind>;

}  // namespace economy
