#pragma once

#include "economy/brokerage/BrokerageManager.h"
#include "ui/core/strings/WidgetStrings.h"
#include "ui/core/utils/CountdownLabelController.h"
#include "ui/foundation/elements/WhileAlive.h"
#include "ui/foundation/tween/StillElement.h"

namespace ui {

/// Shows what something costs, and how much the player has of each currency. If that isn't enough,
/// the row shows when the next of the missing currencies refills, and updates the balances then.
/// Its parts are "item-container", "timer-container" and the labels "timer-description" and
/// "timer-time"; each cost is an instance of the document "ItemCost".
class CostsRow : public StillElement {
public:
    using Balances = std::vector<std::optional<economy::SimpleBrokerageTakeBalance>>;

    /// A cost that doesn't come from a brokerage list.
    struct CostData {
        std::string CostType;  ///< the icon's style class
        int32_t OwnedAmount = 0;
        int32_t CostValue = 0;
        std::string OwnedText = WidgetStrings::Owned;
    };

    /// Without balances, only the costs are shown.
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
    std::optional<base::UtcTime> _nextRefill;  // of the currencies that the player lacks
    std::unique_ptr<CountdownLabelController> _countdown;
    toolkit::ItemPtr _question;
    LatestRequest _answer;  // for the current costs
};

}  // namespace ui
