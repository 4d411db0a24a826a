#pragma once

#include <functional>

#include "base/Subscription.h"
#include "ui/core/store/FightRecords.h"

namespace ui {

/// Rewards of a fight that aren't shown with its result but by a later screen. They wait in the
/// state under the name by which the fight marked them. Main thread.
namespace PendingFightTransactions {

/// A transaction that gives or takes nothing is ignored, and so is one without a name.
void Enqueue(const std::string& extractName, const std::string& fightType,
             const PendingFightTransaction::TransactionPtr& transaction);

/// The oldest of that name, or none.
PendingFightTransactionPtr Peek(const std::string& extractName);

/// Takes the oldest of that name out of the queue; none where there is none.
PendingFightTransactionPtr TryTake(const std::string& extractName);
/// False where somebody else has taken it.
bool TryTake(const PendingFightTransaction& pending);

/// Takes each one of that name as it appears, and those that wait already.
base::Subscription Consume(const std::string& extractName,
                           std::function<void(const PendingFightTransaction&)> present);

}  // namespace PendingFightTransactions
}  // namespace ui
