#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "base/Task.h"
#include "economy/brokerage/ExchangeResult.h"

namespace economy {

/// One step of a reveal. Screens derive steps of their own, such as titles and choices.
using BrokerageStepPtr = std::shared_ptr<const BrokerageTransactionList>;

/// Lines of an exchange that belong together when they are shown.
struct BrokerageGroup {
    std::string Key;
    std::vector<LedgerResultPtr> Entries;
};

/// Makes the steps that show a group of lines, which may be none.
class IBrokerageSequenceStepFactory {
public:
    virtual ~IBrokerageSequenceStepFactory() = default;
    virtual base::Task<std::vector<BrokerageStepPtr>> CreateStepsFromGroup(
        int index, BrokerageGroup group) = 0;
};

/// Reveals what an exchange has brought, step by step: the screen plays a step and says when it is
/// through. Main thread.
class BrokerageSequence {
public:
    using OnNext = std::function<void(int index, const BrokerageStepPtr& step)>;
    using OnComplete = std::function<void(const ExchangeResultPtr& transaction)>;

    /// Begins with `presteps`. Without a factory each group is one step. Null for no transaction.
    static base::Task<std::shared_ptr<BrokerageSequence>> CreateBrokerageSequence(
        ExchangeResultPtr transaction,
        std::shared_ptr<IBrokerageSequenceStepFactory> factory = nullptr,
        std::vector<BrokerageStepPtr> presteps = {});

    BrokerageSequence(ExchangeResultPtr transaction, std::vector<BrokerageStepPtr> steps)
        : _transaction(std::move(transaction)), _steps(std::move(steps)) {}

    const std::vector<BrokerageStepPtr>& Steps() const { return _steps; }
    const ExchangeResultPtr& Transaction() const { return _transaction; }

    /// Plays from the first step on, also when called by one of the callbacks.
    void Start(OnNext onNext, OnComplete onComplete);
    /// The current step has been played; `nextSteps` follow before the others. Does nothing before
    /// the start and after the end.
    void StepComplete(const std::vector<BrokerageStepPtr>& nextSteps = {});
    void AddStepsToEnd(const std::vector<BrokerageStepPtr>& steps);

private:
    const ExchangeResultPtr _transaction;
    std::vector<BrokerageStepPtr> _steps;
    int _currentStep = -1;
    OnNext _onNext;
    OnComplete _onComplete;
};

/// The lines that are to be shown, in groups: those of one operation together or, where the server
/// wants it so, only those of the same layer and parents.
std::vector<BrokerageGroup> GroupForPresentation(const ExchangeResult& transaction);

}  // namespace economy
