#pragma once

#include "ui/widgets/base/NotificationBadge.h"
#include "ui/widgets/buttons/AnimatedButtonBase.h"

namespace toolkit {
class Label;
}

namespace ui {

class TrovImage;

struct SideMenuButtonItemData {
    std::string Icon;   ///< an image key
    std::string Label;  ///< the text itself, not its id
    std::function<void()> Callback = {};
    std::optional<base::BehaviorSubject<int>> NotificationSubject = {};  ///< number on the badge
    NotificationBadgeType BadgeType = NotificationBadgeType::ACTION;
    std::string Id = {};
    std::string ItemVTA = "SideMenuIconButtonItem";  ///< the layout document
};

/// An item of a side button menu: the `TrovImage` "smb-icon", the label "smb-label" and the badge
/// in "smb-notification-badge".
class SideMenuButtonItem : public AnimatedButtonBase {
public:
    void SetData(SideMenuButtonItemData data);
    void SetHighlight(bool on) { EnableClass("smb--highlighted", on); }
    /// Calls the item's callback, as if the player had pressed it.
    void Select();

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

protected:
    void UpdateElement() override;

private:
    SideMenuButtonItemData _data;
    base::Subscription _counts;
};

/// A column of buttons, which scrolls if its document has a scroll view. One button is always
/// selected. What the selection shows is up to its callback.
class SideMenuButton : public VisualElementWithSubscriptions {
public:
    /// Called with the index of each item that is pressed.
    std::function<void(int index)> MenuSelectionCallback;

    void SetData(const std::vector<SideMenuButtonItemData>& entries);
    void AddMenuItem(const SideMenuButtonItemData& entry);
    /// Selects the item, now and after each `SetData`, without calling `MenuSelectionCallback`.
    void SetInitialHighlightIndex(int index);
    void HighlightMenuItem(SideMenuButtonItem& item);

private:
    Element& Holder();

    std::vector<std::shared_ptr<SideMenuButtonItem>> _items;
    std::shared_ptr<SideMenuButtonItem> _highlighted;
    int _initialIndex = 0;
};

}  // namespace ui
