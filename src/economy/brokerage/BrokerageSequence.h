#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "base/Task.h"
#include "economy/brokerage/ExchangeResult.h"

namespace economy {

/// One step of a reveal. Screens derive their own kinds of steps, such as titles and choices.
using BrokerageStepPtr = std::shared_ptr<const BrokerageTransactionList>;

/// Lines of an exchange that are shown together.
struct BrokerageGroup {
    std::string Key;
    std::vector<LedgerResultPtr> Entries;
};

/// Creates the steps that show a group of lines. There may be none.
class IBrokerageSequenceStepFactory {
public:
    virtual ~IBrokerageSequenceStepFactory() = default;
    virtual base::Task<std::vector<BrokerageStepPtr>> CreateStepsFromGroup(
        int index, BrokerageGroup group) = 0;
};

/// Reveals the result of an exchange step by step. The screen plays each step and reports when it
/// has finished. Main thread only.
class BrokerageSequence {
public:
    using OnNext = std::function<void(int index, const BrokerageStepPtr& step)>;
    using OnComplete = std::function<void(const ExchangeResultPtr& transaction)>;

    /// The sequence starts with `presteps`. Without a factory, each group is one step. Returns null
    /// if `transaction` is null.
    static base::Task<std::shared_ptr<BrokerageSequence>> CreateBrokerageSequence(
        ExchangeResultPtr transaction,
        std::shared_ptr<IBrokerageSequenceStepFactory> factory = nullptr,
        std::vector<BrokerageStepPtr> presteps = {});

    BrokerageSequence(ExchangeResultPtr transaction, std::vector<BrokerageStepPtr> steps)
        : _transaction(std::move(transaction)), _steps(std::move(steps)) {}

    const std::vector<BrokerageStepPtr>& Steps() const { return _steps; }
    const ExchangeResultPtr& Transaction() const { return _transaction; }

    /// Plays from the first step. May also be called from one of the callbacks.
    void Start(OnNext onNext, OnComplete onComplete);
    /// Reports that the current step has been played and inserts `nextSteps` before the remaining
    /// ones. Does nothing before the start and after the end.
    void StepComplete(const std::vector<BrokerageStepPtr>& nextSteps = {});
    void AddStepsToEnd(const std::vector<BrokerageStepPtr>& steps);

private:
    const ExchangeResultPtr _transaction;
    std::vector<BrokerageStepPtr> _steps;
    int _currentStep = -1;
    OnNext _onNext;
    OnComplete _onComplete;
};

/// Groups the lines that are to be shown: by operation or, if the server asks for it, by operation,
/// layer and parents.
std::vector<BrokerageGroup> GroupForPresentation(const ExchangeResult& transaction);

}  // namespace economy
