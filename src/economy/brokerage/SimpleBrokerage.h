#pragma once

#include <string>
#include <vector>

#include "economy/brokerage/BrokerageEntry.h"

namespace economy {

/// An entry that the client makes: of values, or of another entry with what that shows.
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

/// A list that grows.
class SimpleBrokerageList : public BrokerageList {
public:
    explicit SimpleBrokerageList(const std::vector<BrokerageEntryPtr>& entries = {}) {
        AddEntries(entries);
    }

    /// An entry of the same type and id as one in the list adds to that one's quantity.
    void AddEntries(const std::vector<BrokerageEntryPtr>& entries);
    /// Adds an entry beside those of the same thing; a null one is left out.
    void AddWithoutAggregation(BrokerageEntryPtr entry);
};

/// One list of all their entries, those of the same type and id as one.
BrokerageListPtr MergeBrokerageLists(const std::vector<BrokerageListPtr>& lists);
/// The entries of one list, with those of the same thing added up.
std::vector<BrokerageEntryPtr> DedupBrokerageEntries(const std::vector<BrokerageEntryPtr>& entries);

}  // namespace economy
