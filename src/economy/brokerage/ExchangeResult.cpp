/*
 * Wraps the server's exchange message in immutable lines and offers ways to filter, walk and split
 * them. The message is copied once, and the lines, as well as results derived from them, share
 * that copy. Relations between lines exist only as ids: a map from parent to children is built per
 * operation, and the searches for descendants and final entries look ids up in it.
 */
#include "economy/brokerage/ExchangeResult.h"

#include <algorithm>
#include <set>

#include "zek/assets/brokerage/common/brokerage.pb.h"
#include "zek/assets/brokerage/common/presentables/presentables.pb.h"
#include "zek/services/brokerage/common/brokerage.pb.h"

namespace economy {

using namespace zek::services::brokerage::common;

LedgerResult::LedgerResult(std::shared_ptr<const Message> message) : _message(std::move(message)) {
    const auto& fields = _message->extra().fields();
    // Protobuf maps have no defined order, so the fields go through a sorted map to give the
    // extras the same order each time.
    const std::map<std::string, google::protobuf::Value> sorted(fields.begin(), fields.end());
    for (const auto& [key, value] : sorted) {
        ExtraData& extra = *_extras.Add();
        extra.set_key(key);
        *extra.mutable_value() = value;
    }
}

LedgerResult::~LedgerResult() = default;

const std::string& LedgerResult::Type() const { return _message->type(); }
const std::string& LedgerResult::ID() const { return _message->i_d(); }
double LedgerResult::Q() const { return _message->q(); }
const std::string& LedgerResult::ParameterProvider() const {
    return _message->parameter_provider();
}
// The pointer leads into the message and is valid only as long as this line lives.
const IBrokerageEntry::PresentablesContainer* LedgerResult::PresentablesContainerFrom() const {
    return _message->has_presentables() ? &_message->presentables() : nullptr;
}

namespace {

std::vector<LedgerResultPtr> Lines(const ExchangeResult::Message& message) {
    const auto shared = std::make_shared<const ExchangeResult::Message>(message);
    std::vector<LedgerResultPtr> lines;
    for (const auto& line : shared->ledger()) {
        // This shared pointer points to the line but owns the whole message. No line is copied,
        // and a single remaining line keeps the complete message alive.
        lines.push_back(std::make_shared<const LedgerResult>(
            std::shared_ptr<const LedgerResult::Message>(shared, &line)));
    }
    return lines;
}

}  // namespace

ExchangeResult::ExchangeResult(const Message& message)
    : BrokerageTransactionList(Lines(message)),
      _transactionId(message.transaction_i_d()),
      _grouping(message.presentation_cue().grouping()) {}

// Keeps the id and the grouping of the other result, so that a subset is still grouped for
// presentation as the full exchange would be.
ExchangeResult::ExchangeResult(const ExchangeResult& other, std::vector<LedgerResultPtr> lines)
    : BrokerageTransactionList(std::move(lines)),
      _transactionId(other._transactionId),
      _grouping(other._grouping) {}

ExchangeResultPtr ExchangeResult::Where(
    const std::function<bool(const LedgerResult&)>& test) const {
    std::vector<LedgerResultPtr> lines;
    for (const auto& line : TransactionEntries()) {
        if (test(*line)) lines.push_back(line);
    }
    return std::make_shared<const ExchangeResult>(*this, std::move(lines));
}

ExchangeResultPtr ExchangeResult::FilterOp(Op op) const {
    return Where([op](const LedgerResult& line) { return line.Line().op() == op; });
}
ExchangeResultPtr ExchangeResult::Gives() const { return FilterOp(OP_GIVE); }
ExchangeResultPtr ExchangeResult::Takes() const { return FilterOp(OP_TAKE); }

ChildrenByParent BuildChildrenByParentMap(const ExchangeResult& result, Op op) {
    ChildrenByParent children;
    for (const auto& line : result.TransactionEntries()) {
        if (line->Line().op() != op) continue;
        // A line with two parents is listed under both, and one without parents is listed nowhere.
        // A parent id gets an entry even if no line of the result has that id.
        for (const std::string& parent : line->Line().parents()) children[parent].push_back(line);
    }
    return children;
}

std::vector<LedgerResultPtr> CollectDescendantLedgers(const ChildrenByParent& childrenByParent,
                                                      const LedgerResult& root) {
    std::vector<LedgerResultPtr> descendants;
    // Starting with the root keeps it out of its own descendants if the parents form a cycle.
    // Lines with the same id count as one, and the first one found is kept.
    std::set<std::string> visited{root.Line().exchange_entry_i_d()};
    const auto visit = [&](const LedgerResult& parent) {
        const auto children = childrenByParent.find(parent.Line().exchange_entry_i_d());
        if (children == childrenByParent.end()) return;
        for (const auto& child : children->second) {
            if (visited.insert(child->Line().exchange_entry_i_d()).second) {
                descendants.push_back(child);
            }
        }
    };
    visit(root);
    // The list is also the queue: visiting a line appends its children, so the size must be read
    // anew each time, and iterators would not survive the growth. If 1 has the children 2 and 3,
    // and both are parents of 4, the result is 2, 3, 4.
    for (size_t i = 0; i < descendants.size(); ++i) visit(*descendants[i]);
    return descendants;
}

BrokerageListPtr FlattenToFinalEntries(const ExchangeResult& result, Op op,
                                       bool includeNoPresentation) {
    const ChildrenByParent children = BuildChildrenByParentMap(result, op);
    std::vector<BrokerageEntryPtr> entries;
    for (const auto& line : result.TransactionEntries()) {
        // Hidden lines are still in the map of children. A chest whose only item is hidden is
        // therefore not final, and by default neither of them is returned. A child of another
        // operation doesn't count, so its parent stays in.
        if (line->Line().op() == op && !children.contains(line->Line().exchange_entry_i_d()) &&
            (includeNoPresentation || !line->Line().no_presentation())) {
            entries.push_back(line);
        }
    }
    return std::make_shared<const BrokerageList>(std::move(entries));
}

BrokerageListPtr FlattenToFinalGives(const ExchangeResult& result, bool includeNoPresentation) {
    return FlattenToFinalEntries(result, OP_GIVE, includeNoPresentation);
}

std::pair<ExchangeResultPtr, ExchangeResultPtr> PartitionOnExtractName(
    const ExchangeResult& result, const std::string& extractName) {
    using zek::assets::brokerage::common::presentables::BrokerageExtractFromTransactionPresentable;
    // Run once for each half with opposite values, so each line lands in exactly one part and
    // keeps its place in the order. A line without marks matches no name and goes to the remaining
    // lines.
    const auto part = [&](bool extracted) {
        const auto lines = result.Where([&](const LedgerResult& line) {
            const auto marks =
                line.TryGetPresentables<BrokerageExtractFromTransactionPresentable>();
            return extracted == std::ranges::any_of(marks, [&](const auto& mark) {
                       return mark.extract_name() == extractName;
                   });
        });
        return lines->TransactionEntries().empty() ? nullptr : lines;
    };
    return {part(true), part(false)};
}

}  // namespace economy
