#pragma once

#include "economy/brokerage/BrokeragePresentation.h"
#include "ui/drawers/ScreenWithSideDrawer.h"

namespace ui {

struct SideDrawerRandomizedStoreData : SideDrawerBaseData {
    SideDrawerRandomizedStoreData() : SideDrawerBaseData(UIPosition::Left, true) {}
    SideDrawerRandomizedStoreData(std::string title, std::string description,
                                  std::vector<economy::BrokerageEntryPtr> items)
        : SideDrawerRandomizedStoreData() {
        Title = std::move(title);
        Description = std::move(description);
        RandomStoreItems = std::move(items);
    }

    std::vector<economy::BrokerageEntryPtr> RandomStoreItems;
};

/// Shows the items from which a group of offers is randomly drawn, in the `ItemContainer`s
/// "PossibleHeroes", "PossibleRunes", "PossibleItems" and "PossibleCurrencies". For heroes only the
/// rarities are shown.
class SideDrawerRandomizedStore : public ScreenWithSideDrawer<SideDrawerRandomizedStoreData> {
protected:
    void OnInit() override;

private:
    /// An entry and its presentation.
    using Shown = std::pair<economy::BrokerageEntryPtr, economy::PresentationEntryPtr>;
    using Cards = std::vector<toolkit::ElementPtr>;

    void ShowSection(const char* name, const char* type, std::string title,
                     Cards (*makeCards)(const std::vector<Shown>& items));
    static base::Task<std::vector<Shown>> Present(std::vector<economy::BrokerageEntryPtr> entries);
    static Cards HeroCards(const std::vector<Shown>& heroes);
    static Cards ItemCards(const std::vector<Shown>& items);
};

}  // namespace ui
