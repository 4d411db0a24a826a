/*
 * Queues rewards in the store's state and hands them out by name, oldest first. `Peek` only looks,
 * while both forms of `TryTake` dispatch a removal by id. `Consume` builds on them: removing one
 * transaction changes the state, which brings up the next with that name.
 */
#include "ui/core/store/PendingFightTransactions.h"

#include <algorithm>

#include "economy/brokerage/ExchangeResult.h"
#include "ui/core/store/Actions.h"
#include "ui/core/store/GameUIManager.h"

namespace ui::PendingFightTransactions {
namespace {

PendingFightTransactionPtr FirstOf(const RootState& state, const std::string& extractName) {
    for (const auto& pending : state.PendingFightTransactions) {
        if (pending->ExtractName == extractName) return pending;
    }
    return nullptr;
}

}  // namespace

void Enqueue(const std::string& extractName, const std::string& fightType,
             const PendingFightTransaction::TransactionPtr& transaction) {
    if (extractName.empty() || !transaction || transaction->TransactionEntries().empty()) return;
    GameUIManager::Instance().Store.Dispatch(EnqueuePendingFightTransaction(
        std::make_shared<const PendingFightTransaction>(extractName, fightType, transaction)));
}

PendingFightTransactionPtr Peek(const std::string& extractName) {
    return FirstOf(*GameUIManager::Instance().Store.State(), extractName);
}

PendingFightTransactionPtr TryTake(const std::string& extractName) {
    const auto pending = Peek(extractName);
    return pending && TryTake(*pending) ? pending : nullptr;
}

bool TryTake(const PendingFightTransaction& pending) {
    auto& store = GameUIManager::Instance().Store;
    // Keeping the old state alive means that a new one can't have the same address. The reducer
    // returns the same object if the id is gone, so a different pointer proves that this call
    // removed it.
    const auto before = store.State();
    store.Dispatch(DequeuePendingFightTransaction(pending.Id));
    return store.State() != before;
}

base::Subscription Consume(const std::string& extractName,
                           std::function<void(const PendingFightTransaction&)> present) {
    return GameUIManager::Instance()
        .Store.Select([extractName](const RootState& state) { return FirstOf(state, extractName); })
        .WhereNotNull()
        .ObserveOnMainThread()
        .Subscribe([present](const PendingFightTransactionPtr& pending) {
            // Other code may have taken the transaction before this runs on the main thread, so it
            // is shown only if the removal succeeds.
            if (TryTake(*pending)) present(*pending);
        });
}

}  // namespace ui::PendingFightTransactions
