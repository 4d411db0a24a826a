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

/// What an exchange checked, gave or took of one entry. Lines form layers: a line names the ids of
/// those that it follows from.
class LedgerResult : public IBrokerageEntry {
public:
    using Message = zek::services::brokerage::common::LedgerResult;

    explicit LedgerResult(std::shared_ptr<const Message> message);
    ~LedgerResult() override;

    /// The balance, the layer, the parents and whatever else the server tells of the line.
    const Message& Line() const { return *_message; }

    const std::string& Type() const override;
    const std::string& ID() const override;
    double Q() const override;
    std::string Quantity() const override { return QuantityText(Q()); }
    const Curve* QCurve() const override { return nullptr; }
    const std::string& ParameterProvider() const override;
    /// What the server tells beside the lines, in the order of the names.
    const Extras& BrokerageExtras() const override { return _extras; }

protected:
    const PresentablesContainer* PresentablesContainerFrom() const override;

private:
    const std::shared_ptr<const Message> _message;
    Extras _extras;
};

using LedgerResultPtr = std::shared_ptr<const LedgerResult>;

/// Some lines of an exchange: all of them, or those that one step of its presentation shows.
class BrokerageTransactionList : public BrokerageList {
public:
    explicit BrokerageTransactionList(std::vector<LedgerResultPtr> lines = {})
        : BrokerageList({lines.begin(), lines.end()}), _lines(std::move(lines)) {}
    /// Shows other entries than the lines themselves.
    BrokerageTransactionList(std::vector<LedgerResultPtr> lines,
                             std::vector<BrokerageEntryPtr> entries)
        : BrokerageList(std::move(entries)), _lines(std::move(lines)) {}

    const std::vector<LedgerResultPtr>& TransactionEntries() const { return _lines; }

private:
    std::vector<LedgerResultPtr> _lines;
};

/// The server's answer to each operation by which the player gains or pays. It never changes; the
/// parts made of it share its lines.
class ExchangeResult : public BrokerageTransactionList {
public:
    using Message = zek::services::brokerage::common::ExchangeResult;
    using Op = zek::services::brokerage::common::Op;

    explicit ExchangeResult(const Message& message);
    ExchangeResult(const ExchangeResult& other, std::vector<LedgerResultPtr> lines);

    const std::string& TransactionID() const { return _transactionId; }
    /// How the server wants the lines to be grouped when they are shown; may be empty.
    const std::string& Grouping() const { return _grouping; }

    /// The same exchange with those lines alone that pass the test.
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

/// The lines of one operation by the ids of their parents.
using ChildrenByParent = std::map<std::string, std::vector<LedgerResultPtr>>;
ChildrenByParent BuildChildrenByParentMap(const ExchangeResult& result, ExchangeResult::Op op);

/// All that follows from the line, children before grandchildren, each once.
std::vector<LedgerResultPtr> CollectDescendantLedgers(const ChildrenByParent& childrenByParent,
                                                      const LedgerResult& root);

/// The lines of one operation from which none of the same operation follows.
BrokerageListPtr FlattenToFinalEntries(const ExchangeResult& result, ExchangeResult::Op op,
                                       bool includeNoPresentation = false);
BrokerageListPtr FlattenToFinalGives(const ExchangeResult& result,
                                     bool includeNoPresentation = false);

/// What is marked to be taken out under that name and shown by itself, and the rest; null for a
/// part without lines.
std::pair<ExchangeResultPtr, ExchangeResultPtr> PartitionOnExtractName(
    const ExchangeResult& result, const std::string& extractName);

}  // namespace economy
