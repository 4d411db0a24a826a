#pragma once

#include "toolkit/core/Scheduler.h"
#include "ui/foundation/elements/VisualElementWithSubscriptionsOf.h"
#include "ui/widgets/buttons/ButtonData.h"

namespace ui {

struct TabData {
    std::string ID;
    std::shared_ptr<BaseButtonData> TabButtonData;
    std::string ContentAddressable;  ///< the layout document's key
    std::shared_ptr<VisualElementData> ContentData;
};
using TabDataPtr = std::shared_ptr<TabData>;

/// The data of tabs, one of which is selected. Only its button is enabled; a press on a disabled
/// button selects that tab. Documents show `TabButtons` in an item view with the class "tabs".
class TabViewData : public VisualElementDataWithComputedProperties,
                    public std::enable_shared_from_this<TabViewData> {
public:
    using TabList = std::vector<TabDataPtr>;

    /// Called when the content of a tab is shown, or with null if there is no content to show.
    std::function<void(const TabDataPtr& tab)> OnCurrentTabChanged;

    const TabList& Tabs() const { return Tabs_; }
    /// Keeps the current tab if it is among `tabs`, and otherwise selects the first one.
    void SetTabs(TabList tabs);
    const TabDataPtr& CurrentTab() const { return CurrentTab_; }
    void SetCurrentTab(TabDataPtr tab);

    void UpdateComputedProperties() override;

    UI_FIELD(TabList, Tabs)
    UI_FIELD(TabDataPtr, CurrentTab)
    UI_PROP(toolkit::ItemsPtr, TabButtons)
    UI_PROP(bool, HasMultipleTabs, false)
};

/// Shows the content of the selected tab in the element with the class
/// "tab-view-content-container". The surrounding document determines where the buttons are.
class TabView : public VisualElementWithSubscriptionsOf<TabViewData> {
public:
    std::string ContentContainerClassName = "tab-view-content-container";

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

protected:
    void Bind() override;
    /// The delay before the content fades in, in milliseconds.
    virtual int AnimateInDelay() const { return 33; }

private:
    void SwapContent();
    /// Returns false if the document can't be shown.
    bool ShowContent(const TabData& tab);

    Element* _container = nullptr;
    toolkit::ItemPtr _animateIn;
};

/// A tab view whose data is of type `T`.
template <std::derived_from<TabViewData> T>
class TabViewOfType : public TabView {
public:
    T* DataSourceOfType() const { return dynamic_cast<T*>(OwnDataSource().get()); }
};

}  // namespace ui
