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

/// Tabs, one of which is chosen. Its button is the only enabled one; a press on another one chooses
/// that. Documents show `TabButtons` in an item view of the class "tabs".
class TabViewData : public VisualElementDataWithComputedProperties,
                    public std::enable_shared_from_this<TabViewData> {
public:
    using TabList = std::vector<TabDataPtr>;

    /// Once a tab's content is on show; called with none where there is none to show.
    std::function<void(const TabDataPtr& tab)> OnCurrentTabChanged;

    const TabList& Tabs() const { return Tabs_; }
    /// Keeps the chosen tab where it is among them, and else chooses the first.
    void SetTabs(TabList tabs);
    const TabDataPtr& CurrentTab() const { return CurrentTab_; }
    void SetCurrentTab(TabDataPtr tab);

    void UpdateComputedProperties() override;

    UI_FIELD(TabList, Tabs)
    UI_FIELD(TabDataPtr, CurrentTab)
    UI_PROP(toolkit::ItemsPtr, TabButtons)
    UI_PROP(bool, HasMultipleTabs, false)
};

/// Shows the chosen tab's content in the part of the class "tab-view-content-container". Where its
/// buttons are is up to the document around it.
class TabView : public VisualElementWithSubscriptionsOf<TabViewData> {
public:
    std::string ContentContainerClassName = "tab-view-content-container";

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

protected:
    void Bind() override;
    /// In milliseconds, until the content fades in.
    virtual int AnimateInDelay() const { return 33; }

private:
    void SwapContent();
    /// False where the document can't be shown.
    bool ShowContent(const TabData& tab);

    Element* _container = nullptr;
    toolkit::ItemPtr _animateIn;
};

/// One whose data is a `T`, which derives from `TabViewData`.
template <std::derived_from<TabViewData> T>
class TabViewOfType : public TabView {
public:
    T* DataSourceOfType() const { return dynamic_cast<T*>(OwnDataSource().get()); }
};

}  // namespace ui
