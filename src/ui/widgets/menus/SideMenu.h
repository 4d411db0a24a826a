#pragma once

#include "ui/widgets/buttons/ButtonOfParts.h"
#include "ui/widgets/menus/SideMenuContent.h"

namespace ui {

/// The content for a menu item: a layout document that contains a `SideMenuContent`, or a
/// `SideMenuContent` that is already on the screen.
struct SideMenuContentWrapper {
    SideMenuContentWrapper(std::string document) : AddressableContent(std::move(document)) {}
    SideMenuContentWrapper(const char* document) : AddressableContent(document) {}
    SideMenuContentWrapper(std::shared_ptr<SideMenuContent> content)
        : ComponentContent(std::move(content)) {}

    std::string AddressableContent;
    std::shared_ptr<SideMenuContent> ComponentContent;
};

struct SideMenuItemData {
    std::string Icon;   ///< a style class
    std::string Label;  ///< the text itself, not its id
    std::optional<SideMenuContentWrapper> Content = {};
    /// The data source of the content, which is also passed to its `PopulateContent`.
    std::shared_ptr<VisualElementData> ContentContext = {};
    std::function<void()> Callback = {};  ///< called at each press, even on the selected item
    std::string Name = {};                ///< name of its button
    /// The keys of the red dots that the item's badge combines.
    std::vector<std::string> NotificationKeys = {};
    bool NotificationShowCount = false;
};

/// An item of a side menu: "side-menu-item__icon", "side-menu-item__label", a `NotificationBadge`
/// and, on top of them, "side-menu-item__button".
class SideMenuItem : public ButtonOfParts {
public:
    SideMenuItem();

    const SideMenuItemData& GetData() const { return _data; }
    void SetData(SideMenuItemData data);
    bool IsEnabled() const { return Press.IsEnabled; }
    void SetIsEnabled(bool enabled) { Press.IsEnabled = enabled; }
    void SetHighlighted(bool on) { EnableClass("side-menu-item--highlighted", on); }

protected:
    void Bind() override;
    void Dispose() override;

private:
    void FollowDots();

    SideMenuItemData _data;
    base::Subscription _dots;
};

/// A column of items in "menu-holder", and beside it, in "content-holder", the content of the
/// selected item. If several items are selected in quick succession, only the content of the last
/// one is shown.
class SideMenu : public VisualElementWithSubscriptions {
public:
    /// Called with the index of each item that is selected.
    std::function<void(int index)> MenuSelectionCallback;
    /// Returns whether a press may select this item, if it isn't selected yet. Without it, all
    /// items can be selected.
    std::function<bool(int index)> MayChoose;

    void SetData(const std::vector<SideMenuItemData>& entries);
    void AddMenuItem(const SideMenuItemData& entry);
    /// Selects the item, if it exists.
    void SetInitialHighlightIndex(int index);
    void HighlightMenuItem(SideMenuItem& item);
    void LoadContent(const SideMenuContentWrapper& content,
                     const std::shared_ptr<VisualElementData>& context);

private:
    void Select(SideMenuItem& item);
    /// Shows the next content. Called when the previous content has disappeared.
    void ShowNext();

    std::vector<std::shared_ptr<SideMenuItem>> _items;
    std::shared_ptr<SideMenuItem> _highlighted;
    std::shared_ptr<SideMenuContent> _shown;
    toolkit::ElementPtr _instance;     // instance of the current document
    MarbolenTween::Sequence _leaving;  // closing animation of the previous content
    std::string _nextDocument;
    std::shared_ptr<VisualElementData> _nextContext;
    toolkit::ItemPtr _waiting;
};

}  // namespace ui
