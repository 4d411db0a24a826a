#pragma once

#include <optional>
#include <string>
#include <vector>

#include "base/Cancellation.h"
#include "base/Observable.h"
#include "economy/brokerage/BrokeragePresentationManager.h"

namespace economy {

/// Shows several lists as one, each with a context and a changing multiplier of its own, and what
/// looks the same as one entry. Main thread; the multipliers must change there too.
class BrokeragePresentationAggregation {
public:
    using Result = BrokeragePresentationManager::Result;

    explicit BrokeragePresentationAggregation(BrokeragePresentationManager& manager)
        : _manager(manager) {}
    ~BrokeragePresentationAggregation() { _conversion.Cancel(); }

    /// None until each list has its multiplier and is converted.
    base::Observable<Result> PresentationEntries() const { return _presentationEntries; }

    // Each returns the id of what it has added: a new one, or the given one, whose list is replaced
    // in its place. Nothing is added, and no id returned, for what is null or an empty id. Without a
    // stream the multiplier is 1.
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
    /// False if there is no such list.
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
