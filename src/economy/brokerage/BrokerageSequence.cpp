/*
 * Turns the lines of an exchange into an ordered list of steps and plays them through callbacks.
 * The visible lines are gathered into groups by key, each group is made into steps, and Start and
 * StepComplete then move one shared position through the list. After a step has been handed out,
 * playback waits until StepComplete is called.
 */
#include "economy/brokerage/BrokerageSequence.h"

#include <unordered_map>
#include <utility>

#include "base/Text.h"
#include "zek/services/brokerage/common/brokerage.pb.h"

namespace economy {

namespace {

using namespace zek::services::brokerage::common;

std::string KeyOf(const economy::LedgerResult::Message& line, bool flat) {
    static constexpr const char* kOperations[] = {"Check", "Give", "Take"};
    // The operation's number is the index into the table, so it is checked first: 7, which the
    // enum lacks, gives "Unknown" instead of a read past the end.
    const std::string operation = Op_IsValid(line.op()) ? kOperations[line.op()] : "Unknown";
    if (flat) return operation + "-flatten";
    if (line.layer() == 0) return operation + "-0";
    return operation + "-" + std::to_string(line.layer()) + "@" + base::Join(line.parents(), ",");
}

}  // namespace

std::vector<BrokerageGroup> GroupForPresentation(const economy::ExchangeResult& transaction) {
    const std::string& grouping = transaction.Grouping();
    const bool flat = grouping.empty() || grouping == "aggregate";
    std::vector<BrokerageGroup> groups;
    std::unordered_map<std::string, size_t> indices;
    for (const auto& line : transaction.TransactionEntries()) {
        if (line->Line().no_presentation()) continue;
        const std::string key = KeyOf(line->Line(), flat);
        // Positions stay valid while the vector grows, which pointers to its groups would not.
        // Groups keep the order of their first lines.
        const auto [known, isNew] = indices.try_emplace(key, groups.size());
        if (isNew) groups.push_back({key, {}});
        groups[known->second].Entries.push_back(line);
    }
    return groups;
}

base::Task<std::shared_ptr<BrokerageSequence>> BrokerageSequence::CreateBrokerageSequence(
    ExchangeResultPtr transaction, std::shared_ptr<IBrokerageSequenceStepFactory> factory,
    std::vector<BrokerageStepPtr> presteps) {
    if (!transaction) co_return nullptr;
    std::vector<BrokerageStepPtr> steps = std::move(presteps);
    int index = 0;
    for (BrokerageGroup& group : GroupForPresentation(*transaction)) {
        if (factory) {
            // The index counts groups, not steps, so it also advances past a group for which the
            // factory makes none.
            const auto made = co_await factory->CreateStepsFromGroup(index++, std::move(group));
            steps.insert(steps.end(), made.begin(), made.end());
        } else {
            steps.push_back(
                std::make_shared<const BrokerageTransactionList>(std::move(group.Entries)));
        }
    }
    co_return std::make_shared<BrokerageSequence>(std::move(transaction), std::move(steps));
}

void BrokerageSequence::Start(OnNext onNext, OnComplete onComplete) {
    _onNext = std::move(onNext);
    _onComplete = std::move(onComplete);
    // StepComplete raises this to 0 and plays the first step before Start returns. Steps inserted
    // in an earlier run are still in the list and play again.
    _currentStep = -1;
    StepComplete();
}

/// The callbacks may restart the sequence, which replaces them, or destroy it. Hence the local
/// copies.
void BrokerageSequence::StepComplete(const std::vector<BrokerageStepPtr>& nextSteps) {
    if (!_onNext) return;
    ++_currentStep;
    // The position has already moved on, so with steps a, b and a finished, inserting x, y gives
    // a, x, y, b and x plays next.
    _steps.insert(_steps.begin() + _currentStep, nextSteps.begin(), nextSteps.end());
    if (_currentStep < static_cast<int>(_steps.size())) {
        const OnNext onNext = _onNext;
        const BrokerageStepPtr step = _steps[_currentStep];
        onNext(_currentStep, step);
    } else {
        // Cleared before the call, since clearing afterwards would wipe out the callbacks of a
        // restart made inside it.
        _onNext = nullptr;
        const OnComplete onComplete = std::exchange(_onComplete, nullptr);
        const ExchangeResultPtr transaction = _transaction;
        onComplete(transaction);
    }
}

void BrokerageSequence::AddStepsToEnd(const std::vector<BrokerageStepPtr>& steps) {
    _steps.insert(_steps.end(), steps.begin(), steps.end());
}

}  // namespace economy
