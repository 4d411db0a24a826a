#include "ui/widgets/items/CostsRow.h"

#include "base/Unhandled.h"
#include "economy/brokerage/BrokeragePresentationManager.h"
#include "engine/device/Log.h"
#include "toolkit/controls/Label.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/StringUtils.h"
#include "ui/foundation/UserInterface.h"
#include "ui/foundation/elements/VisualElementExtensions.h"

namespace ui {

void CostsRow::ClearItems() {
    _activeCostItems.clear();
    _costPresentables.clear();
    _countdown = nullptr;
    if (auto* const container = Q("item-container")) container->Clear();
    Hide(Q("timer-container"));
}

toolkit::Element* CostsRow::AddItem(const std::string& value, const std::string& iconClass) {
    const toolkit::TemplatePtr layout = UserInterface::Current().Documents().Layout("ItemCost");
    auto* const container = Q("item-container");
    if (!layout || !container) return nullptr;
    const toolkit::ElementPtr item = layout->Instantiate();
    if (auto* const label = item->Q<toolkit::Label>("cost-value")) label->SetText(value);
    if (auto* const icon = item->Q("cost-icon")) icon->AddClass(iconClass);
    container->Add(item);
    _activeCostItems.push_back(item.get());
    return item.get();
}

void CostsRow::ShowOwned(toolkit::Element& item, const std::string& text, bool isSufficient) {
    for (const std::string name : {"cost-owned", "cost-value"}) {
        auto* const label = item.Q<toolkit::Label>(name);
        if (!label) continue;
        label->EnableClass(name + "-sufficient", isSufficient);
        label->EnableClass(name + "-insufficient", !isSufficient);
    }
    if (auto* const label = item.Q<toolkit::Label>("cost-owned")) label->SetText(text);
}

void CostsRow::SetData(const std::vector<CostData>& costs) {
    ClearItems();
    for (const CostData& cost : costs) {
        auto* const item = AddItem(StringUtils::FormatNumber(cost.CostValue), cost.CostType);
        if (!item) return;
        ShowOwned(*item, StringUtils::Format(cost.OwnedText, cost.OwnedAmount),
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
        costs, [this, self = weak_from_this(), costs, balances](const auto& entries) {
            const auto row = self.lock();
            if (!row || !entries || _brokerageCost != costs) return;
            _costPresentables = *entries;
            if (balances && balances->size() != entries->size()) {
                engine::Log::Error("CostsRow:: COST / BALANCE MISMATCH!");
            }
            for (size_t i = 0; i < entries->size(); ++i) {
                const auto& entry = *entries->at(i);
                auto* const item = AddItem(StringUtils::FormatNumber(entry.Quantity), entry.Icon);
                if (!item) return;
                if (balances && i < balances->size() && balances->at(i)) {
                    UpdateOwnedCount(static_cast<int>(i), *balances->at(i));
                } else {
                    Hide(item->Q("cost-owned"));
                }
            }
        });
}

void CostsRow::UpdateOwnedCount(int index, const economy::SimpleBrokerageTakeBalance& balance) {
    const bool isSufficient = balance.Balance >= _costPresentables.at(index)->Quantity;
    ShowOwned(*_activeCostItems.at(index), StringUtils::Format("Owned: {0}", balance.Balance),
              isSufficient);
    auto* const time = Q<toolkit::Label>("timer-time");
    const bool refills = !isSufficient && balance.Growth && time;
    SetVisible(Q("timer-container"), refills);
    if (!refills) return;
    if (auto* const description = Q<toolkit::Label>("timer-description")) {
        description->SetText("All Tickets will refresh in");
    }
    _countdown = std::make_unique<CountdownLabelController>(
        *time,
        CountdownLabelController::Options{
            .Format = CountdownLabelController::FormatSpecificity::Detailed,
            .Completed = [this, index] {
                // The server has to notice it too.
                Schedule([this, index](auto) {
                    base::FireAndForget(UpdateBalance(weak_from_this(), _brokerageCost, index));
                })->StartingIn(1000);
            }});
    _countdown->Start(balance.Growth->NextGrowth);
}

base::Task<> CostsRow::UpdateBalance(std::weak_ptr<toolkit::Element> row,
                                     economy::BrokerageListPtr costs, int index) {
    auto* const manager = GameUIManager::ManagerOfType<economy::BrokerageManager>();
    if (!manager) co_return;
    const auto result = co_await manager->CanTake(costs, true);
    const auto element = row.lock();
    auto* const self = static_cast<CostsRow*>(element.get());
    if (!self || self->_brokerageCost != costs || index >= std::ssize(result.Balances)) co_return;
    if (const auto& balance = result.Balances[index]) self->UpdateOwnedCount(index, *balance);
}

void CostsRow::Dispose() {
    _countdown = nullptr;
    VisualElementWithSubscriptions::Dispose();
}

}  // namespace ui
