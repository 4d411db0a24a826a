/*
 * Adds up brokerage entries that share a type and an id. Merging and deduplication both go through
 * `SimpleBrokerageList::AddEntries`, so they follow the same rule: the first entry of a kind fixes
 * the position, and later ones only add to its quantity.
 */
#include "economy/brokerage/SimpleBrokerage.h"

#include <map>

#include "zek/assets/brokerage/common/brokerage.pb.h"

namespace economy {

SimpleBrokerageEntry::SimpleBrokerageEntry(std::string type, std::string id, double q)
    : SimpleBrokerageEntry(std::move(type), std::move(id), q, Extras()) {}

SimpleBrokerageEntry::SimpleBrokerageEntry(std::string type, std::string id, double q,
                                           const Extras& extras, std::string parameterProvider)
    : _type(std::move(type)),
      _id(std::move(id)),
      _q(q),
      _extras(extras),
      _parameterProvider(std::move(parameterProvider)) {}

// Lets a copy carry another quantity than its source. A curve isn't carried over.
SimpleBrokerageEntry::SimpleBrokerageEntry(const IBrokerageEntry& source, double q)
    : SimpleBrokerageEntry(source.Type(), source.ID(), q, source.BrokerageExtras(),
                           source.ParameterProvider()) {
    AddPresentables(source);
}

SimpleBrokerageEntry::~SimpleBrokerageEntry() = default;

void SimpleBrokerageList::AddEntries(const std::vector<BrokerageEntryPtr>& entries) {
    std::map<std::pair<std::string, std::string>, size_t> indices;
    const auto add = [&](const IBrokerageEntry& entry, size_t index) {
        return indices.try_emplace({entry.Type(), entry.ID()}, index);
    };
    // Entries already held are indexed first. If two of them share a kind, which
    // `AddWithoutAggregation` allows, `try_emplace` keeps the first, so new quantities go to that
    // one.
    for (size_t i = 0; i < _entries.size(); ++i) add(*_entries[i], i);
    for (const auto& entry : entries) {
        const auto [known, isNew] = add(*entry, _entries.size());
        if (isNew) {
            _entries.push_back(entry);
        } else {
            auto& held = _entries[known->second];
            // Entries are shared and constant, so the sum goes into a new object and other holders
            // of the old one see no change. Extras and presentables come from the held entry, not
            // from the added one.
            held = std::make_shared<const SimpleBrokerageEntry>(*held, held->Q() + entry->Q());
        }
    }
}

void SimpleBrokerageList::AddWithoutAggregation(BrokerageEntryPtr entry) {
    if (entry) _entries.push_back(std::move(entry));
}

BrokerageListPtr MergeBrokerageLists(const std::vector<BrokerageListPtr>& lists) {
    const auto merged = std::make_shared<SimpleBrokerageList>();
    for (const auto& list : lists) {
        if (list) merged->AddEntries(list->BrokerageEntries());
    }
    return merged;
}

std::vector<BrokerageEntryPtr> DedupBrokerageEntries(
    const std::vector<BrokerageEntryPtr>& entries) {
    return SimpleBrokerageList(entries).BrokerageEntries();
}

}  // namespace economy
