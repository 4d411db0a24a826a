#pragma once

#include <functional>

#include "base/Subscription.h"
#include "ui/core/store/FightRecords.h"

namespace ui {

/// Rewards of fights that are shown by a later screen instead of with the fight's result. They are
/// queued in the state under the name that the fight gave them. Main thread.
namespace PendingFightTransactions {

/// Ignores transactions without entries or without a name.
void Enqueue(const std::string& extractName, const std::string& fightType,
             const PendingFightTransaction::TransactionPtr& transaction);

/// Returns the oldest transaction with that name, or null.
PendingFightTransactionPtr Peek(const std::string& extractName);

/// Removes the oldest transaction with that name from the queue and returns it, or null if there is
/// none.
PendingFightTransactionPtr TryTake(const std::string& extractName);
/// Returns false if the transaction has already been taken.
bool TryTake(const PendingFightTransaction& pending);

/// Takes all transactions with that name, both those already waiting and future ones, and passes
/// them to `present`.
base::Subscription Consume(const std::string& extractName,
                           std::function<void(const PendingFightTransaction&)> present);

}  // namespace PendingFightTransactions
}  // namespace ui
