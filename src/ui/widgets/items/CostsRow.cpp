#include "ui/widgets/items/CostsRow.h"

#include "base/Unhandled.h"
#include "economy/brokerage/BrokeragePresentationManager.h"
#include "engine/device/Log.h"
#include "toolkit/controls/Label.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/StringUtils.h"
#include "ui/core/utils/AvailabilityWindow.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/elements/WhileAlive.h"

namespace ui {

void CostsRow::ClearItems() {
    _activeCostItems.clear();
    _costPresentables.clear();
    if (auto* const container = Q("item-container")) container->Clear();
    _brokerageCost = nullptr;
    _nextRefill.reset();
    ShowRefill();
}

toolkit::Element& CostsRow::AddItem(const std::string& value, const std::string& iconClass) {
    Element& item = AddInstance(MustQ(*this, "item-container"), "ItemCost");
    WriteText(item, "cost-value", value);
    if (auto* const icon = item.Q("cost-icon")) icon->AddClass(iconClass);
    return *_activeCostItems.emplace_back(&item);
}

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
        costs, WhileAlive(*this, [this, costs, balances](const auto& entries) {
            if (!entries || _brokerageCost != costs) return;
            ClearItems();  // those of an earlier reply, if it was asked twice
            _brokerageCost = costs;
            _costPresentables = *entries;
            if (balances && balances->size() != costs->BrokerageEntries().size()) {
                engine::Log::Error("CostsRow:: COST / BALANCE MISMATCH!");
            }
            for (const auto& entry : *entries) {
                AddItem(StringUtils::FormatNumber(entry->Quantity), entry->Icon);
            }
            UpdateOwnedCounts(balances.value_or(Balances()));
        }));
}

void CostsRow::UpdateOwnedCounts(const Balances& balances) {
    _nextRefill.reset();
    for (size_t i = 0; i < _activeCostItems.size(); ++i) {
        toolkit::Element& item = *_activeCostItems[i];
        const economy::StandardPresentationEntry& cost = *_costPresentables.at(i);
        const auto place = static_cast<size_t>(cost.IndexInBrokerageList);  // some aren't shown
        const bool isKnown = place < balances.size() && balances[place];
        SetVisible(item.Q("cost-owned"), isKnown);
        if (!isKnown) continue;
        const auto& balance = *balances[place];
        const bool isSufficient = balance.Balance >= cost.Quantity;
        ShowOwned(item, StringUtils::Format(WidgetStrings::Owned, balance.Balance), isSufficient);
        if (isSufficient || !balance.Growth) continue;
        const base::UtcTime refill = balance.Growth->NextGrowth;
        _nextRefill = std::min(refill, _nextRefill.value_or(refill));
    }
    ShowRefill();
}

void CostsRow::ShowRefill() {
    _countdown = nullptr;
    auto* const time = Q<toolkit::Label>("timer-time");
    const bool isDue = _nextRefill && *_nextRefill <= AvailabilityWindow::ServerNow();
    SetVisible(Q("timer-container"), _nextRefill && !isDue && time);
    if (isDue) return AskAgain();
    if (!_nextRefill || !time) return;
    WriteText(*this, "timer-description", WidgetStrings::RefillIn);
    _countdown = std::make_unique<CountdownLabelController>(
        *time, CountdownLabelController::Options{
                   .Format = CountdownLabelController::FormatSpecificity::Detailed,
                   .Completed = [this] { AskAgain(); }});
    _countdown->Start(*_nextRefill);
}

void CostsRow::AskAgain() {
    // The server has to notice the refill too.
    if (_question) _question->Pause();
    _question = Schedule(
        [this](auto) { base::FireAndForget(UpdateBalances(weak_from_this(), _brokerageCost)); });
    _question->StartingIn(1000);
}

base::Task<> CostsRow::UpdateBalances(std::weak_ptr<toolkit::Element> row,
                                      economy::BrokerageListPtr costs) {
    auto* const manager = GameUIManager::ManagerOfType<economy::BrokerageManager>();
    if (!manager || !costs) co_return;
    const auto result = co_await manager->CanTake(costs, true);
    const auto element = row.lock();
    auto* const self = static_cast<CostsRow*>(element.get());
    if (self && self->_brokerageCost == costs) self->UpdateOwnedCounts(result.Balances);
}

void CostsRow::Dispose() {
    _countdown = nullptr;
    StillElement::Dispose();
}

}  // namespace ui
