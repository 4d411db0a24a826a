#pragma once

#include "ui/widgets/base/NotificationBadge.h"
#include "ui/widgets/buttons/AnimatedButtonBase.h"

namespace toolkit {
class Label;
}

namespace ui {

class TrovImage;

struct SideMenuButtonItemData {
    std::string Icon;   ///< the key of its picture
    std::string Label;  ///< as it is shown
    std::function<void()> Callback = {};
    std::optional<base::BehaviorSubject<int>> NotificationSubject = {};  ///< the badge's number
    NotificationBadgeType BadgeType = NotificationBadgeType::ACTION;
    std::string Id = {};
    std::string ItemVTA = "SideMenuIconButtonItem";  ///< the layout document
};

/// An entry of a side button menu: the `TrovImage` "smb-icon", the label "smb-label" and the badge
/// in "smb-notification-badge".
class SideMenuButtonItem : public AnimatedButtonBase {
public:
    void SetData(SideMenuButtonItemData data);
    void SetHighlight(bool on) { EnableClass("smb--highlighted", on); }
    /// Selects the entry as if the player had chosen it.
    void Select();

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

protected:
    void UpdateElement() override;

private:
    SideMenuButtonItemData _data;
    base::Subscription _counts;
};

/// A column of buttons, which scrolls where its document has a scroll view. One is always chosen;
/// what that shows is up to its callback.
class SideMenuButton : public VisualElementWithSubscriptions {
public:
    /// Told the index of each entry that is pressed.
    std::function<void(int index)> MenuSelectionCallback;

    void SetData(const std::vector<SideMenuButtonItemData>& entries);
    void AddMenuItem(const SideMenuButtonItemData& entry);
    /// Chooses the entry, now and after each `SetData`, without telling `MenuSelectionCallback`.
    void SetInitialHighlightIndex(int index);
    void HighlightMenuItem(SideMenuButtonItem& item);

private:
    Element& Holder();

    std::vector<std::shared_ptr<SideMenuButtonItem>> _items;
    std::shared_ptr<SideMenuButtonItem> _highlighted;
    int _initialIndex = 0;
};

}  // namespace ui
