#pragma once

#include "ui/widgets/buttons/ButtonOfParts.h"
#include "ui/widgets/menus/SideMenuContent.h"

namespace ui {

/// A layout document that holds a `SideMenuContent`, or one that is on the screen already.
struct SideMenuContentWrapper {
    SideMenuContentWrapper(std::string document) : AddressableContent(std::move(document)) {}
    SideMenuContentWrapper(const char* document) : AddressableContent(document) {}
    SideMenuContentWrapper(std::shared_ptr<SideMenuContent> content)
        : ComponentContent(std::move(content)) {}

    std::string AddressableContent;
    std::shared_ptr<SideMenuContent> ComponentContent;
};

struct SideMenuItemData {
    std::string Icon;   ///< the class that has its picture
    std::string Label;  ///< as it is shown
    std::optional<SideMenuContentWrapper> Content = {};
    /// The content's data source, which it is populated with too.
    std::shared_ptr<VisualElementData> ContentContext = {};
    std::function<void()> Callback = {};  ///< at each press, also on the chosen item
    std::string Name = {};                ///< of its button
    /// The keys of the dots that the entry's badge shows together.
    std::vector<std::string> NotificationKeys = {};
    bool NotificationShowCount = false;
};

/// An entry of a side menu: "side-menu-item__icon", "side-menu-item__label", a `NotificationBadge`
/// and, over them, "side-menu-item__button".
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

/// Entries in the column "menu-holder", and beside it, in "content-holder", what the chosen one
/// stands for. Of two quick choices the last one's content comes.
class SideMenu : public VisualElementWithSubscriptions {
public:
    /// Told the index of each entry that is chosen.
    std::function<void(int index)> MenuSelectionCallback;
    /// Whether a press on another entry may choose it; without it any may.
    std::function<bool(int index)> MayChoose;

    void SetData(const std::vector<SideMenuItemData>& entries);
    void AddMenuItem(const SideMenuItemData& entry);
    /// Chooses the entry, if there is one.
    void SetInitialHighlightIndex(int index);
    void HighlightMenuItem(SideMenuItem& item);
    void LoadContent(const SideMenuContentWrapper& content,
                     const std::shared_ptr<VisualElementData>& context);

private:
    void Select(SideMenuItem& item);
    /// Shows the next content as soon as the last one has gone.
    void ShowNext();

    std::vector<std::shared_ptr<SideMenuItem>> _items;
    std::shared_ptr<SideMenuItem> _highlighted;
    std::shared_ptr<SideMenuContent> _shown;
    toolkit::ElementPtr _instance;     // of the last document
    MarbolenTween::Sequence _leaving;  // of the content before
    std::string _nextDocument;
    std::shared_ptr<VisualElementData> _nextContext;
    toolkit::ItemPtr _waiting;
};

}  // namespace ui
