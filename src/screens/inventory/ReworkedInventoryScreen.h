#pragma once

#include "economy/trovinventory/TrovInventoryManager.h"
#include "ui/foundation/screens/Screen.h"
#include "ui/widgets/menus/TabView.h"

namespace ui {

/// A tab of the inventory.
class InventoryScreenStateData : public VisualElementData {
public:
    /// Whether an item is on it.
    std::function<bool(const economy::InventoryItemState&)> InventoryFilterFunc;

    UI_PROP(std::string, ID)
    UI_PROP(std::string, Name)
    UI_PROP(std::string, Icon)
    /// The cards that it shows.
    UI_PROP(toolkit::ItemsPtr, InventoryItems)
};
using InventoryScreenStates = std::vector<std::shared_ptr<InventoryScreenStateData>>;

struct ReworkedInventoryScreenData : ScreenData {
    ReworkedInventoryScreenData();

    /// The tab that is chosen at first, if there is one.
    int InitialScreenStateIndex = 0;
};

/// What the player has, on the tabs that the server names, in the `TabView` of
/// "inventory-screen__tab-view".
class ReworkedInventoryScreen : public Screen<ReworkedInventoryScreenData> {
public:
    using Tabs = economy::TrovInventoryManager::TabList;
    static InventoryScreenStates GenerateScreenStateData(const Tabs& tabs);

protected:
    void Bind() override;

private:
    void ShowTabs(const Tabs& tabs);

    std::vector<std::string> _tabs;  // those on show, as config has them
};

/// The items of one tab, in a `FetchedContent`.
class InventoryStateView : public VisualElementWithSubscriptionsOf<InventoryScreenStateData> {
protected:
    void Bind() override;
    bool OnDataSourceChanged(InventoryScreenStateData* data) override;

private:
    void ShowItems();

    economy::InventoryManager::Items _items;
};

}  // namespace ui
