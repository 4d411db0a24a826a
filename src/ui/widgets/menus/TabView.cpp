/*
 * Keeps a list of tabs with one selected, and shows the layout document of that tab. Choosing a
 * tab goes from its disabled button to `SetCurrentTab`, which notifies the view, and the view then
 * swaps its content. Notifications can select yet another tab while a change is still running, so
 * both classes read the current tab again instead of relying on the one they started with. The tab
 * change callback comes last, after the content has been added.
 */
#include "ui/widgets/menus/TabView.h"

#include <algorithm>

#include "base/Text.h"
#include "engine/device/Log.h"
#include "ui/foundation/UserInterface.h"
#include "ui/foundation/services/AudioEvents.h"

namespace ui {

namespace {
constexpr const char* AnimateInClass = "tab-view--animate-in";
}

void TabViewData::SetTabs(TabList tabs) {
    // An unchanged list leaves the buttons and the selection alone.
    if (!SetAndNotify(Tabs_, std::move(tabs), "Tabs")) return;
    std::vector<std::shared_ptr<BaseButtonData>> buttons;
    for (const TabDataPtr& tab : Tabs_) {
        // The buttons only hold weak references, because they may outlive their tabs.
        tab->TabButtonData->OnDisabledClick = [view = weak_from_this(),
                                               chosen = std::weak_ptr(tab)](auto&) {
            PlayAudioEvent(AudioEvents::TabSelect);
            const auto self = view.lock();
            if (const auto next = chosen.lock(); self && next) self->SetCurrentTab(next);
        };
        // A press on a disabled button is what selects a tab, so each button starts disabled.
        // `SetCurrentTab` below enables the selected one.
        tab->TabButtonData->SetIsEnabled(false);
        buttons.push_back(tab->TabButtonData);
    }
    SetTabButtons(toolkit::MakeItems(std::move(buttons)));
    // If B is selected, the tabs {A, B} keep B and the tabs {A, C} select A. An empty list selects
    // null.
    if (std::ranges::find(Tabs_, CurrentTab_) == Tabs_.end()) {
        SetCurrentTab(Tabs_.empty() ? nullptr : Tabs_.front());
    } else {
        // Not redundant: the loop above has disabled the button of this tab too, and this enables
        // it again.
        SetCurrentTab(CurrentTab_);
    }
}

void TabViewData::SetCurrentTab(TabDataPtr tab) {
    SetAndNotify(CurrentTab_, std::move(tab), "CurrentTab");
    // A subscriber may already have selected another tab.
    for (const TabDataPtr& other : Tabs_) other->TabButtonData->SetIsEnabled(other == CurrentTab_);
    if (Tabs_.empty() && CurrentTab_) {
        engine::Log::Error("[TabViewData] - Setting non-null CurrentTab while Tabs are null!");
    }
}

void TabViewData::UpdateComputedProperties() {
    // Missing buttons count as none, and a single tab gives false.
    SetHasMultipleTabs(TabButtons() && TabButtons()->Count() > 1);
}

void TabView::Bind() {
    // `SwapContent` uses the container without a check, so binding fails here if there is none.
    _container = Q({}, ContentContainerClassName);
    if (!_container) {
        throw base::ArgumentError("TabViewBase > Bind > ContentContainerClassName '" +
                                  ContentContainerClassName + "' not found!");
    }
    RegisterPropertyChangeCallback("CurrentTab", [this] { SwapContent(); });
}

void TabView::SwapContent() {
    const auto data = std::dynamic_pointer_cast<TabViewData>(OwnDataSource());
    _container->Clear();
    _container->RemoveClass(AnimateInClass);
    // A start still pending from the previous content would otherwise add the class too early for
    // the new one.
    if (_animateIn) _animateIn->Pause();
    if (!data) return;
    const TabDataPtr tab = data->CurrentTab();
    // A key of nothing but spaces counts as no content, which is reported as null below rather
    // than as a missing document.
    const bool isEmpty = !tab || base::Trim(tab->ContentAddressable).empty();
    // The content may select another tab as soon as it is added.
    if (!isEmpty && (!ShowContent(*tab) || data->CurrentTab() != tab)) return;
    // Reached only if the tab is still selected. When the content has selected another tab, the
    // swap for that one has made its own call.
    if (const auto changed = data->OnCurrentTabChanged) changed(isEmpty ? nullptr : tab);
}

bool TabView::ShowContent(const TabData& tab) {
    const std::string& key = tab.ContentAddressable;
    const toolkit::TemplatePtr layout = UserInterface::Current().Documents().Layout(key);
    if (!layout) {
        engine::Log::Error("TabViewBase > SwapContent > contentAddressable '" + key +
                           "' not found!");
        return false;
    }
    const toolkit::ElementPtr instance = layout->Instantiate();
    instance->InlineStyle().SetFlexGrow(1);
    _container->Add(instance);
    if (instance->ChildCount() != 1) {
        engine::Log::Error("Item template must have only one root element");
        return false;
    }
    // The data goes to the root element of the document, not to the instance around it, which is
    // why there must be exactly one root.
    instance->Children().front()->SetDataSource(tab.ContentData);
    // The class was removed during the swap. Adding it after a delay lets the content first appear
    // without it, so that the styles have a state to animate from.
    _animateIn = _container->Schedule([this](auto) { _container->AddClass(AnimateInClass); });
    _animateIn->StartingIn(AnimateInDelay());
    return true;
}

void TabView::DeclareAttributes(toolkit::Attributes& attributes) const {
    VisualElementWithSubscriptionsOf::DeclareAttributes(attributes);
    attributes.Add<std::string>("content-container-class-name",
                                [](Element& element, const std::string& name) {
                                    static_cast<TabView&>(element).ContentContainerClassName = name;
                                });
}

}  // namespace ui
