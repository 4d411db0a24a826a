#pragma once

#include "economy/brokerage/BrokerageManager.h"
#include "ui/core/strings/WidgetStrings.h"
#include "ui/core/utils/CountdownLabelController.h"
#include "ui/foundation/elements/WhileAlive.h"
#include "ui/foundation/tween/StillElement.h"

namespace ui {

/// What something costs, beside what the player has of each. Where that isn't enough, the row tells
/// when the next of those currencies refills, and asks again then. Its parts are "item-container",
/// "timer-container" and the labels "timer-description" and "timer-time"; each cost is an
/// "ItemCost".
class CostsRow : public StillElement {
public:
    using Balances = std::vector<std::optional<economy::SimpleBrokerageTakeBalance>>;

    /// A cost that isn't out of a list.
    struct CostData {
        std::string CostType;  ///< the icon's style class
        int32_t OwnedAmount = 0;
        int32_t CostValue = 0;
        std::string OwnedText = WidgetStrings::Owned;
    };

    /// Without balances it only tells the costs.
    void SetData(economy::BrokerageListPtr costs, std::optional<Balances> balances);
    void SetData(const std::vector<CostData>& costs);

protected:
    void OnAttach() override { ShowRefill(); }
    void Dispose() override;

private:
    toolkit::Element& AddItem(const std::string& value, const std::string& iconClass);
    void ShowOwned(toolkit::Element& item, const std::string& text, bool isSufficient);
    void UpdateOwnedCounts(const Balances& balances);
    void ShowRefill();
    void AskAgain();
    void UpdateBalances();
    void ClearItems();

    economy::BrokerageListPtr _brokerageCost;
    economy::PresentationEntries _costPresentables;
    std::vector<toolkit::Element*> _activeCostItems;
    std::optional<base::UtcTime> _nextRefill;  // of what the player lacks
    std::unique_ptr<CountdownLabelController> _countdown;
    toolkit::ItemPtr _question;
    LatestRequest _answer;  // about the present costs
};

}  // namespace ui
