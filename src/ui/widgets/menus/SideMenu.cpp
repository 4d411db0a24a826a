/*
 * Builds a menu of items and swaps the content beside it when one is selected. A press may be
 * refused by `MayChoose`; otherwise it highlights the item, reports its index, requests its
 * content and finally runs the item's own callback. A request starts to hide the old content and
 * stores the next document and context. A scheduled check waits for the closing animation, and
 * then the stored document is instantiated, filled and shown.
 */
#include "ui/widgets/menus/SideMenu.h"

#include <algorithm>

#include "engine/device/Log.h"
#include "toolkit/controls/Label.h"
#include "ui/foundation/UserInterface.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/services/AudioEvents.h"
#include "ui/widgets/base/NotificationBadge.h"
#include "ui/widgets/base/RedDotBadge.h"

namespace ui {

namespace {

constexpr const char *Icon = "side-menu-item__icon", *Label = "side-menu-item__label",
                     *Button = "side-menu-item__button";
constexpr PressLook Look{.Ground = Icon, .Top = Label, .DownSound = AudioEvents::Select};

}  // namespace

SideMenuItem::SideMenuItem() : ButtonOfParts(Button, Look) {}

void SideMenuItem::SetData(SideMenuItemData data) {
    // Needs the previous icon class to remove it, so `_data` may be overwritten only after this.
    ReplaceClass(Q(Icon), _data.Icon, data.Icon);
    WriteText(*this, Label, data.Label);
    // The button may not have been looked up yet when the data arrives, and the name can't be
    // given without it.
    if (!data.Name.empty() && !Press.Target()) Press.SetTarget(Q(Button));
    if (!data.Name.empty() && Press.Target()) Press.Target()->SetName(data.Name);
    _data = std::move(data);
    // Before binding this is left to `Bind`, so the dots are followed whichever comes first.
    if (IsBound()) FollowDots();
}

void SideMenuItem::Bind() {
    ButtonOfParts::Bind();
    FollowDots();
}

void SideMenuItem::Dispose() {
    _dots.End();
    ButtonOfParts::Dispose();
}

void SideMenuItem::FollowDots() {
    auto* const badge = Q<NotificationBadge>();
    if (!badge) return;
    _dots = FollowRedDots(*badge, _data.NotificationKeys, _data.NotificationShowCount);
}

void SideMenu::SetData(const std::vector<SideMenuItemData>& entries) {
    if (Element* const holder = Q("menu-holder")) holder->Clear();
    // Selects nothing by itself. Content appears only after a press or `SetInitialHighlightIndex`.
    _items.clear();
    for (const SideMenuItemData& entry : entries) AddMenuItem(entry);
}

void SideMenu::AddMenuItem(const SideMenuItemData& entry) {
    Element& instance = AddInstance(MustQ(*this, "menu-holder"), "SideMenuItem");
    if (!entry.Name.empty()) instance.SetName("side-menu-item-" + entry.Name);
    instance.EnableClass("side-menu-item--not-first", !_items.empty());
    auto& item = MustQ<SideMenuItem>(instance);
    item.SetData(entry);
    item.ButtonCallback = [this, &item, index = static_cast<int>(_items.size())] {
        // The callbacks below may release the last other reference to the menu.
        const auto hold = shared_from_this();
        // Asked only for an item that isn't highlighted. A refusal also skips the item's own
        // callback.
        if (_highlighted.get() != &item && MayChoose && !MayChoose(index)) return;
        // Copied before `Select`, whose `MenuSelectionCallback` may rebuild the menu or change the
        // item's data.
        const auto callback = item.GetData().Callback;
        if (_highlighted.get() != &item) Select(item);
        if (callback) callback();
    };
    _items.push_back(std::static_pointer_cast<SideMenuItem>(item.shared_from_this()));
}

void SideMenu::Select(SideMenuItem& item) {
    const SideMenuItemData data = item.GetData();
    HighlightMenuItem(item);
    if (data.Content) LoadContent(*data.Content, data.ContentContext);
}

// Doesn't ask `MayChoose` or run the item's `Callback`, but does report to
// `MenuSelectionCallback`. Unlike a press, it loads the content again if the item is already
// selected.
void SideMenu::SetInitialHighlightIndex(int index) {
    if (index >= 0 && index < std::ssize(_items)) Select(*_items[index]);
}

void SideMenu::HighlightMenuItem(SideMenuItem& item) {
    // Switched off before the new one is switched on, so selecting the same item again leaves it
    // highlighted.
    if (_highlighted) _highlighted->SetHighlighted(false);
    _highlighted = std::static_pointer_cast<SideMenuItem>(item.shared_from_this());
    item.SetHighlighted(true);
    const auto at = std::ranges::find(_items, _highlighted);
    if (const auto callback = MenuSelectionCallback) {
        callback(at == _items.end() ? -1 : static_cast<int>(at - _items.begin()));
    }
}

void SideMenu::LoadContent(const SideMenuContentWrapper& content,
                           const std::shared_ptr<VisualElementData>& context) {
    if (_shown) _leaving = _shown->Hide();
    // Replace content without a closing animation at once. The screen would be empty for a frame if
    // the next content waited for the end of the sequence.
    if (_leaving && _leaving->Duration() <= 0) std::exchange(_leaving, nullptr)->Complete();
    // For a document this is null until `ShowNext` has created the content. Another request in the
    // meantime therefore leaves the running animation alone and merely replaces the stored
    // document and context.
    _shown = content.ComponentContent;
    _nextDocument = content.AddressableContent;
    _nextContext = context;
    if (_shown) _shown->Show();
    if (!_waiting) {
        // Created once and reused: `ShowNext` pauses it, and the next request resumes it.
        _waiting = Schedule([this](auto) {
            if (!_leaving || !_leaving->IsPlaying()) ShowNext();
        });
        _waiting->Every(0);
    }
    _waiting->Resume();
    // With nothing left to wait for, the content is shown right away instead of at the next check.
    if (GetPanel() && !_leaving) ShowNext();
}

void SideMenu::ShowNext() {
    _waiting->Pause();
    _leaving = nullptr;
    if (_instance) std::exchange(_instance, nullptr)->RemoveFromHierarchy();
    // Taken out of the members, so a request is used once and `PopulateContent` can store a new
    // one.
    const std::string document = std::exchange(_nextDocument, {});
    const auto context = std::exchange(_nextContext, nullptr);
    // Content that is already on the screen has no document, so removing the old instance was all
    // there was to do.
    if (document.empty()) return;
    const toolkit::TemplatePtr layout = UserInterface::Current().Documents().Layout(document);
    Element* const holder = Q("content-holder");
    if (!layout || !holder) {
        engine::Log::Error(":: could not load SideMenuitem from addressables");
        return;
    }
    _instance = layout->Instantiate();
    _instance->InlineStyle().SetHeight(toolkit::Length::Percent(100));
    auto* const content = _instance->Q<SideMenuContent>();
    if (content && context) content->SetDataSource(context);
    holder->Add(_instance);
    if (!content) {
        engine::Log::Error("SideMenu : LoadContent() menuContent is NULL");
        return;
    }
    // Keeps the content alive if `PopulateContent` causes its instance to be removed.
    const auto shown = std::static_pointer_cast<SideMenuContent>(content->shared_from_this());
    _shown = shown;
    shown->PopulateContent(context);
    if (_shown == shown) shown->Show();  // `PopulateContent` may have selected another item
}

}  // namespace ui
