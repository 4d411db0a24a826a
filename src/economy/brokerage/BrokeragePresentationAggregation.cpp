/*
 * Keeps an ordered set of lists and publishes one merged presentation of them all. The functions
 * that add something lead to `AddListWithID`; it and `RemoveByID` change `_sources` and call
 * `Rebuild`, which subscribes anew to the multipliers. Each set of multipliers starts a `Convert`
 * and cancels the one before. Until a new result is ready, subscribers keep the previous one.
 */
#include "economy/brokerage/BrokeragePresentationAggregation.h"

#include <algorithm>

#include "base/Operators.h"

namespace economy {

using Multiplier = std::optional<base::Observable<double>>;

std::string BrokeragePresentationAggregation::AddEntry(BrokerageEntryPtr entry,
                                                       std::optional<BrokerageContext> context,
                                                       Multiplier multiplier) {
    // The number is used up even if the entry turns out to be null, and lists draw from the same
    // counter, so ids may have gaps: "list-1", then "entry-3".
    return AddEntryWithID("entry-" + std::to_string(_nextId++), std::move(entry),
                          std::move(context), std::move(multiplier));
}

std::string BrokeragePresentationAggregation::AddEntryWithID(
    const std::string& id, BrokerageEntryPtr entry, std::optional<BrokerageContext> context,
    Multiplier multiplier) {
    // Checked here because a list around a null entry isn't null itself and would pass the check
    // in `AddListWithID`.
    if (!entry) return "";
    return AddEntriesWithID(id, {std::move(entry)}, std::move(context), std::move(multiplier));
}

std::string BrokeragePresentationAggregation::AddEntries(std::vector<BrokerageEntryPtr> entries,
                                                         std::optional<BrokerageContext> context,
                                                         Multiplier multiplier) {
    return AddList(std::make_shared<const BrokerageList>(std::move(entries)), std::move(context),
                   std::move(multiplier));
}

std::string BrokeragePresentationAggregation::AddEntriesWithID(
    const std::string& id, std::vector<BrokerageEntryPtr> entries,
    std::optional<BrokerageContext> context, Multiplier multiplier) {
    return AddListWithID(id, std::make_shared<const BrokerageList>(std::move(entries)),
                         std::move(context), std::move(multiplier));
}

std::string BrokeragePresentationAggregation::AddList(BrokerageListPtr list,
                                                      std::optional<BrokerageContext> context,
                                                      Multiplier multiplier) {
    return AddListWithID("list-" + std::to_string(_nextId++), std::move(list), std::move(context),
                         std::move(multiplier));
}

std::string BrokeragePresentationAggregation::AddListWithID(const std::string& id,
                                                            BrokerageListPtr list,
                                                            std::optional<BrokerageContext> context,
                                                            Multiplier multiplier) {
    if (!list || id.empty()) return "";
    Source source{id, std::move(list), std::move(context),
                  multiplier ? *std::move(multiplier) : base::Return(1.0)};
    const auto known = std::ranges::find(_sources, id, &Source::Id);
    if (known == _sources.end()) {
        _sources.push_back(std::move(source));
    } else {
        *known = std::move(source);
    }
    Rebuild();
    return id;
}

bool BrokeragePresentationAggregation::RemoveByID(const std::string& id) {
    if (std::erase_if(_sources, [&](const Source& source) { return source.Id == id; }) == 0) {
        return false;
    }
    Rebuild();
    return true;
}

void BrokeragePresentationAggregation::Rebuild() {
    // The old subscription ends first, so that no multiplier can start a conversion of the
    // previous lists.
    _multipliers.End();
    _conversion.Cancel();
    // Without streams to combine there would be no emission, so the result is published directly.
    // It is an empty list, not nullopt.
    if (_sources.empty()) {
        _presentationEntries.OnNext(economy::PresentationEntries());
        return;
    }
    std::vector<base::Observable<double>> multipliers;
    for (const Source& source : _sources) multipliers.push_back(source.Multiplier);
    // Nothing is emitted until every stream has a value. Then each change delivers all values, in
    // the order of `_sources`.
    _multipliers =
        base::CombineLatest(multipliers).Subscribe([this](const std::vector<double>& latest) {
            _conversion.Cancel();
            _conversion = base::CancellationSource();
            // `Convert` is static and gets copies, as the sources may change or this object may be
            // destroyed while it waits.
            base::FireAndForget(
                Convert(_manager, _sources, latest, _presentationEntries, _conversion.Token()));
        });
}

/// Publishes the result unless a newer conversion has started in the meantime.
base::Task<> BrokeragePresentationAggregation::Convert(BrokeragePresentationManager& manager,
                                                       std::vector<Source> sources,
                                                       std::vector<double> multipliers,
                                                       base::BehaviorSubject<Result> result,
                                                       base::CancellationToken token) {
    const auto hold = manager.Hold();
    economy::PresentationEntries all;
    for (size_t i = 0; i < sources.size(); ++i) {
        const auto entries = co_await manager.ConvertToPresentation(
            sources[i].List, sources[i].Context, multipliers[i]);
        // Checked after each wait. Nothing suspends between the last check and `OnNext`, so an
        // outdated conversion can't overwrite a newer result.
        if (token.IsCancelled()) co_return;
        if (entries) all.insert(all.end(), entries->begin(), entries->end());
    }
    result.OnNext(MergePresentationEntries(all));
}

}  // namespace economy
