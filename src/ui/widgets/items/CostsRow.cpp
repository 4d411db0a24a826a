/*
 * Builds an item for each cost and marks whether the player's balance covers it. For a brokerage
 * list, the presentation entries arrive in a callback, which adds the items and fills in the
 * balances. That step also finds the earliest refill among the currencies that fall short. A
 * countdown runs to that time, and when it ends, the balances are asked for again and the cycle
 * repeats. Plain costs need neither the callback nor the countdown.
 */
#include "ui/widgets/items/CostsRow.h"

#include "base/Unhandled.h"
#include "economy/brokerage/BrokeragePresentationManager.h"
#include "engine/device/Log.h"
#include "toolkit/controls/Label.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/StringUtils.h"
#include "ui/foundation/elements/VisualElementExtensions.h"

namespace ui {

void CostsRow::ClearItems() {
    // These are plain pointers to children of the container, so they are dropped together with its
    // content.
    _activeCostItems.clear();
    _costPresentables.clear();
    if (auto* const container = Q("item-container")) container->Clear();
    _brokerageCost = nullptr;
    // A request for the former costs may still be open. Dropping it keeps its answer from adding
    // items to the new row.
    _answer.Drop();
    _nextRefill.reset();
    ShowRefill();
}

toolkit::Element& CostsRow::AddItem(const std::string& value, const std::string& iconClass) {
    Element& item = AddInstance(MustQ(*this, "item-container"), "ItemCost");
    WriteText(item, "cost-value", value);
    if (auto* const icon = item.Q("cost-icon")) icon->AddClass(iconClass);
    return *_activeCostItems.emplace_back(&item);
}

// Sets both classes of a label, such as "cost-owned-sufficient" and "cost-owned-insufficient", so
// that a changed balance also takes the opposite one away.
void CostsRow::ShowOwned(toolkit::Element& item, const std::string& text, bool isSufficient) {
    for (const std::string name : {"cost-owned", "cost-value"}) {
        auto* const label = item.Q<toolkit::Label>(name);
        if (!label) continue;
        label->EnableClass(name + "-sufficient", isSufficient);
        label->EnableClass(name + "-insufficient", !isSufficient);
    }
    WriteText(item, "cost-owned", text);
}

void CostsRow::SetData(const std::vector<CostData>& costs) {
    ClearItems();
    for (const CostData& cost : costs) {
        ShowOwned(AddItem(StringUtils::FormatNumber(cost.CostValue), cost.CostType),
                  StringUtils::Format(cost.OwnedText, cost.OwnedAmount),
                  cost.OwnedAmount >= cost.CostValue);
    }
}

void CostsRow::SetData(economy::BrokerageListPtr costs, std::optional<Balances> balances) {
    ClearItems();
    _brokerageCost = costs;
    auto* const presentations =
        GameUIManager::ManagerOfType<economy::BrokeragePresentationManager>();
    if (!costs || !presentations) return;
    presentations->ConvertToPresentationCallback(
        costs, WhileLatest(*this, _answer, [this, costs, balances](const auto& entries) {
            if (!entries) return;
            _costPresentables = *entries;
            // A mismatch is only logged: `UpdateOwnedCounts` checks each place and hides the
            // "cost-owned" label where there is no balance.
            if (balances && balances->size() != costs->BrokerageEntries().size()) {
                engine::Log::Error("CostsRow:: COST / BALANCE MISMATCH!");
            }
            for (const auto& entry : *entries) {
                AddItem(StringUtils::FormatNumber(entry->Quantity), entry->Icon);
            }
            UpdateOwnedCounts(balances.value_or(Balances()));
        }));
}

// Needs `_activeCostItems` and `_costPresentables` in step: item i was made from entry i.
void CostsRow::UpdateOwnedCounts(const Balances& balances) {
    _nextRefill.reset();
    for (size_t i = 0; i < _activeCostItems.size(); ++i) {
        toolkit::Element& item = *_activeCostItems[i];
        const economy::StandardPresentationEntry& cost = *_costPresentables.at(i);
        // The index differs from `i` if some entries aren't shown.
        const auto place = static_cast<size_t>(cost.IndexInBrokerageList);
        const bool isKnown = place < balances.size() && balances[place];
        SetVisible(item.Q("cost-owned"), isKnown);
        if (!isKnown) continue;
        const auto& balance = *balances[place];
        const bool isSufficient = balance.Balance >= cost.Quantity;
        ShowOwned(
            item,
            StringUtils::Format(WidgetStrings::Owned, economy::WholeQuantity(balance.Balance)),
            isSufficient);
        if (isSufficient || !balance.Growth) continue;
        const base::UtcTime refill = balance.Growth->NextGrowth;
        // Of refills in 20 and in 5 minutes, the one in 5 is kept. Currencies that the player has
        // enough of were skipped above, so their growth doesn't count.
        _nextRefill = std::min(refill, _nextRefill.value_or(refill));
    }
    ShowRefill();
}

void CostsRow::ShowRefill() {
    _countdown = nullptr;
    auto* const time = Q<toolkit::Label>("timer-time");
    auto* const container = Q("timer-container");
    SetVisible(container, _nextRefill && time);
    if (!_nextRefill || !time) return;
    WriteText(*this, "timer-description", WidgetStrings::RefillIn);
    _countdown = std::make_unique<CountdownLabelController>(
        *time, CountdownLabelController::Options{
                   .Format = CountdownLabelController::FormatSpecificity::Detailed,
                   .Completed = [this, container] {
                       // This runs inside the countdown, which `ShowRefill` destroys when new
                       // balances arrive. So the callback only schedules the question and doesn't
                       // ask here.
                       SetVisible(container, false);
                       AskAgain();
                   }});
    _countdown->Start(*_nextRefill);
}

void CostsRow::AskAgain() {
    // Give the server time to register the refill too.
    if (_question) _question->Pause();
    // The earlier question was paused above, so that two refills in quick succession lead to one
    // request.
    _question = Schedule([this](auto) { UpdateBalances(); });
    _question->StartingIn(1000);
}

void CostsRow::UpdateBalances() {
    auto* const manager = GameUIManager::ManagerOfType<economy::BrokerageManager>();
    // A question scheduled for a brokerage list can still fire after plain costs were set. The
    // null list stops it here, before `UpdateOwnedCounts` would look for entries that plain costs
    // don't have.
    if (!manager || !_brokerageCost) return;
    using Result = economy::BrokerageManager::TakeResult;
    base::FireAndForget<Result>(manager->CanTake(_brokerageCost, true), {},
                                WhileLatest(*this, _answer, [this](const Result& result) {
                                    UpdateOwnedCounts(result.Balances);
                                }));
}

void CostsRow::Dispose() {
    // The countdown refers to a label of the row and its callback uses `this`, so it goes before
    // the base class is disposed.
    _countdown = nullptr;
    StillElement::Dispose();
}

}  // namespace ui
