#pragma once

#include <optional>
#include <string>
#include <vector>

#include "base/Cancellation.h"
#include "base/Observable.h"
#include "economy/brokerage/BrokeragePresentationManager.h"

namespace economy {

/// Presents several lists as one and merges entries that look the same. Each list has its own
/// context and a multiplier that may change. Main thread only; the multipliers must emit there too.
class BrokeragePresentationAggregation {
public:
    using Result = BrokeragePresentationManager::Result;

    explicit BrokeragePresentationAggregation(BrokeragePresentationManager& manager)
        : _manager(manager) {}
    ~BrokeragePresentationAggregation() { _conversion.Cancel(); }

    /// Holds nullopt until every list has a multiplier and has been converted.
    base::Observable<Result> PresentationEntries() const { return _presentationEntries; }

    // Each function returns the id of the list it has added: a new id, or the given one, in which
    // case an existing list with that id is replaced in its position. If the entry or list is null
    // or the id is empty, nothing is added and the result is empty. Without a stream, the
    // multiplier is 1.
    std::string AddEntry(BrokerageEntryPtr entry, std::optional<BrokerageContext> context = {},
                         std::optional<base::Observable<double>> multiplier = {});
    std::string AddEntryWithID(const std::string& id, BrokerageEntryPtr entry,
                               std::optional<BrokerageContext> context = {},
                               std::optional<base::Observable<double>> multiplier = {});
    std::string AddEntries(std::vector<BrokerageEntryPtr> entries,
                           std::optional<BrokerageContext> context = {},
                           std::optional<base::Observable<double>> multiplier = {});
    std::string AddEntriesWithID(const std::string& id, std::vector<BrokerageEntryPtr> entries,
                                 std::optional<BrokerageContext> context = {},
                                 std::optional<base::Observable<double>> multiplier = {});
    std::string AddList(BrokerageListPtr list, std::optional<BrokerageContext> context = {},
                        std::optional<base::Observable<double>> multiplier = {});
    std::string AddListWithID(const std::string& id, BrokerageListPtr list,
                              std::optional<BrokerageContext> context = {},
                              std::optional<base::Observable<double>> multiplier = {});
    /// Returns false if there is no list with that id.
    bool RemoveByID(const std::string& id);

private:
    struct Source {
        std::string Id;
        BrokerageListPtr List;
        std::optional<BrokerageContext> Context;
        base::Observable<double> Multiplier;
    };

    void Rebuild();
    static base::Task<> Convert(BrokeragePresentationManager& manager, std::vector<Source> sources,
                                std::vector<double> multipliers,
                                base::BehaviorSubject<Result> result,
                                base::CancellationToken token);

    BrokeragePresentationManager& _manager;
    const base::BehaviorSubject<Result> _presentationEntries;
    std::vector<Source> _sources;
    int _nextId = 1;
    base::CancellationSource _conversion;
    base::Subscription _multipliers;
};

}  // namespace economy
