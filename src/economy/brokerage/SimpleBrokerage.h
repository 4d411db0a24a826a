#pragma once

#include <string>
#include <vector>

#include "economy/brokerage/BrokerageEntry.h"

namespace economy {

/// An entry created by the client, from values or as a copy of another entry with its presentables.
class SimpleBrokerageEntry : public IBrokerageEntry {
public:
    SimpleBrokerageEntry(std::string type, std::string id, double q);
    SimpleBrokerageEntry(std::string type, std::string id, double q, const Extras& extras,
                         std::string parameterProvider = "");
    explicit SimpleBrokerageEntry(const IBrokerageEntry& source)
        : SimpleBrokerageEntry(source, source.Q()) {}
    SimpleBrokerageEntry(const IBrokerageEntry& source, double q);
    ~SimpleBrokerageEntry() override;

    const std::string& Type() const override { return _type; }
    const std::string& ID() const override { return _id; }
    double Q() const override { return _q; }
    std::string Quantity() const override { return QuantityText(_q); }
    const Curve* QCurve() const override { return nullptr; }
    const std::string& ParameterProvider() const override { return _parameterProvider; }
    const Extras& BrokerageExtras() const override { return _extras; }

protected:
    const PresentablesContainer* PresentablesContainerFrom() const override { return nullptr; }

private:
    const std::string _type;
    const std::string _id;
    const double _q;
    const Extras _extras;
    const std::string _parameterProvider;
};

/// A list to which entries can be added.
class SimpleBrokerageList : public BrokerageList {
public:
    explicit SimpleBrokerageList(const std::vector<BrokerageEntryPtr>& entries = {}) {
        AddEntries(entries);
    }

    /// If the list already has an entry of the same type and id, only its quantity is increased.
    void AddEntries(const std::vector<BrokerageEntryPtr>& entries);
    /// Adds a separate entry, even if the list has one of the same type and id. Ignores null.
    void AddWithoutAggregation(BrokerageEntryPtr entry);
};

/// Merges the lists into one and adds up entries of the same type and id. Ignores null lists.
BrokerageListPtr MergeBrokerageLists(const std::vector<BrokerageListPtr>& lists);
/// Adds up entries of the same type and id.
std::vector<BrokerageEntryPtr> DedupBrokerageEntries(const std::vector<BrokerageEntryPtr>& entries);

}  // namespace economy
