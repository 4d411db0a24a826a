#pragma once

#include <any>

#include "base/Observable.h"
#include "ui/widgets/base/TrovVisualElement.h"
#include "ui/widgets/buttons/ButtonOfParts.h"

namespace ui {

struct TabMenuItemData {
    std::string Label;   ///< a text id
    std::any Data = {};  ///< identifies the tab for the screen
    std::function<void()> Callback = {};
    std::optional<base::BehaviorSubject<int>> NotificationSubject = {};  ///< number on the badge
    std::string Id = {};
};

/// A tab of a menu: the label "tab-menu-item-label", a `NotificationBadge`, and the button "button"
/// on top.
class TabMenuItem : public ButtonOfParts {
public:
    TabMenuItem();

    const TabMenuItemData& GetData() const { return _data; }
    void SetData(TabMenuItemData data);
    bool IsSelected() const { return _isSelected; }
    void SetIsSelected(bool selected);
    bool IsEnabled() const { return Press.IsEnabled; }
    void SetIsEnabled(bool enabled) { Press.IsEnabled = enabled; }
    void SetTabLabel(const std::string& id);
    void SetShowBadge(bool show);

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

protected:
    void Bind() override;

private:
    TabMenuItemData _data;
    bool _isSelected = false, _showBadge = false;
    base::Subscription _counts;
};

/// A row of tabs in "menu-holder". The part "highlight" slides to the selected tab.
class TabMenu : public TrovVisualElement {
public:
    void SetIsFlipped(bool flipped) { EnableClass("tab-menu--flipped", flipped); }

    void SetData(const std::vector<TabMenuItemData>& items);
    /// Selects the tab, now and after each `SetData`.
    void SetInitialHighlightIndex(int index);
    void SetMenuItemBadge(int index, bool visible);
    void HighlightMenuItem(TabMenuItem& item);

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

private:
    TabMenuItem* ItemAt(int index);
    void SlideHighlight(const Element& tab);

    int _initial = -1;
    base::Subscription _layout;  // follows the position of the selected tab
    Animation _sliding{*this};
};

}  // namespace ui
