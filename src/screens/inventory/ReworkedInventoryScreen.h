#pragma once

#include "economy/trovinventory/TrovInventoryManager.h"
#include "ui/foundation/screens/Screen.h"
#include "ui/widgets/menus/TabView.h"

namespace ui {

/// A tab of the inventory.
class InventoryScreenStateData : public VisualElementData {
public:
    /// Returns whether the tab shows the item.
    std::function<bool(const economy::InventoryItemState&)> InventoryFilterFunc;

    UI_PROP(std::string, ID)
    UI_PROP(std::string, Name)
    UI_PROP(std::string, Icon)
    /// The cards on the tab.
    UI_PROP(toolkit::ItemsPtr, InventoryItems)
};
using InventoryScreenStates = std::vector<std::shared_ptr<InventoryScreenStateData>>;

struct ReworkedInventoryScreenData : ScreenData {
    ReworkedInventoryScreenData();

    /// Index of the tab that is selected first, if it exists.
    int InitialScreenStateIndex = 0;
};

/// The player's items, on tabs that the server defines, in the `TabView` in
/// "inventory-screen__tab-view".
class ReworkedInventoryScreen : public Screen<ReworkedInventoryScreenData> {
public:
    using Tabs = economy::TrovInventoryManager::TabList;
    static InventoryScreenStates GenerateScreenStateData(const Tabs& tabs);

protected:
    void Bind() override;

private:
    void ShowTabs(const Tabs& tabs);

    std::vector<std::string> _tabs;  // serialized configs of the tabs on show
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
