#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "economy/brokerage/BrokerageEntry.h"
#include "zek/services/brokerage/common/brokerage.fwd.h"

namespace economy {

/// One line of an exchange: what was checked, given or taken of one entry. Lines form layers: each
/// line names the ids of the lines that caused it, its parents.
class LedgerResult : public IBrokerageEntry {
public:
    using Message = zek::services::brokerage::common::LedgerResult;

    explicit LedgerResult(std::shared_ptr<const Message> message);
    ~LedgerResult() override;

    /// The complete message, including the balance, the layer and the parents.
    const Message& Line() const { return *_message; }

    const std::string& Type() const override;
    const std::string& ID() const override;
    double Q() const override;
    std::string Quantity() const override { return QuantityText(Q()); }
    const Curve* QCurve() const override { return nullptr; }
    const std::string& ParameterProvider() const override;
    /// The additional values that the server sent for this line, sorted by name.
    const Extras& BrokerageExtras() const override { return _extras; }

protected:
    const PresentablesContainer* PresentablesContainerFrom() const override;

private:
    const std::shared_ptr<const Message> _message;
    Extras _extras;
};

using LedgerResultPtr = std::shared_ptr<const LedgerResult>;

/// Lines of an exchange: all of them, or those that one step of the presentation shows.
class BrokerageTransactionList : public BrokerageList {
public:
    explicit BrokerageTransactionList(std::vector<LedgerResultPtr> lines = {})
        : BrokerageList({lines.begin(), lines.end()}), _lines(std::move(lines)) {}
    /// Shows `entries` instead of the lines themselves.
    BrokerageTransactionList(std::vector<LedgerResultPtr> lines,
                             std::vector<BrokerageEntryPtr> entries)
        : BrokerageList(std::move(entries)), _lines(std::move(lines)) {}

    const std::vector<LedgerResultPtr>& TransactionEntries() const { return _lines; }

private:
    std::vector<LedgerResultPtr> _lines;
};

/// The server's response to every operation in which the player gains or pays something. Immutable;
/// results derived from it share its lines.
class ExchangeResult : public BrokerageTransactionList {
public:
    using Message = zek::services::brokerage::common::ExchangeResult;
    using Op = zek::services::brokerage::common::Op;

    explicit ExchangeResult(const Message& message);
    ExchangeResult(const ExchangeResult& other, std::vector<LedgerResultPtr> lines);

    const std::string& TransactionID() const { return _transactionId; }
    /// How the server wants the lines to be grouped when they are shown. May be empty.
    const std::string& Grouping() const { return _grouping; }

    /// Returns the same exchange with only the lines that pass the test.
    std::shared_ptr<const ExchangeResult> Where(
        const std::function<bool(const LedgerResult&)>& test) const;
    std::shared_ptr<const ExchangeResult> FilterOp(Op op) const;
    std::shared_ptr<const ExchangeResult> Gives() const;
    std::shared_ptr<const ExchangeResult> Takes() const;

private:
    std::string _transactionId;
    std::string _grouping;
};

using ExchangeResultPtr = std::shared_ptr<const ExchangeResult>;

/// The lines of one operation, keyed by the ids of their parents.
using ChildrenByParent = std::map<std::string, std::vector<LedgerResultPtr>>;
ChildrenByParent BuildChildrenByParentMap(const ExchangeResult& result, ExchangeResult::Op op);

/// Returns all descendants of the line, each once, with children before grandchildren.
std::vector<LedgerResultPtr> CollectDescendantLedgers(const ChildrenByParent& childrenByParent,
                                                      const LedgerResult& root);

/// Returns the lines of one operation that have no children of the same operation.
BrokerageListPtr FlattenToFinalEntries(const ExchangeResult& result, ExchangeResult::Op op,
                                       bool includeNoPresentation = false);
BrokerageListPtr FlattenToFinalGives(const ExchangeResult& result,
                                     bool includeNoPresentation = false);

/// Returns the lines marked for extraction under `extractName`, which are shown separately, and the
/// remaining lines. A part without lines is null.
std::pair<ExchangeResultPtr, ExchangeResultPtr> PartitionOnExtractName(
    const ExchangeResult& result, const std::string& extractName);

}  // namespace economy
