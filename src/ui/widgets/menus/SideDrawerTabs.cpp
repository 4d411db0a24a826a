/*
 * Builds a column of absolutely placed tabs and moves a highlight over the selected one. Each
 * added tab gets the next index, from which its offset, its press action and the place of the
 * highlight follow. Style and side are stored, so that they reach tabs that are added later.
 * Selecting a tab moves the highlight first and then reports the index, while clearing silently
 * goes back to index 0.
 */
#include "ui/widgets/menus/SideDrawerTabs.h"

#include "engine/device/Log.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/services/AudioEvents.h"
#include "ui/widgets/base/TrovImage.h"

namespace ui {

namespace {

constexpr const char* Off = "tab-off";

// Light uses the plain name and Dark a suffix: "tabs-div" becomes "tabs-div-dark".
std::string Styled(const char* name, SideDrawerStyle style) {
    return style == SideDrawerStyle::Dark ? std::string(name) + "-dark" : name;
}

/// Returns false if the side is invalid.
bool PutOnSide(toolkit::Element& element, const std::string& side) {
    if (side != "left" && side != "right") return false;
    element.EnableClass("left-side", side == "left");
    element.EnableClass("right-side", side == "right");
    return true;
}

// Drops every class the element had, not just those of the other style. Classes from elsewhere,
// such as the side, have to be added again afterward.
void Restyle(toolkit::Element* element, std::initializer_list<std::string> classes) {
    if (!element) return;
    element->ClearClasses();
    for (const std::string& name : classes) element->AddClass(name);
}

}  // namespace

SideDrawerTab::SideDrawerTab()
    : ButtonOfParts("tab-button", {.ClickSound = AudioEvents::TabSelect}) {
    Press.AnimateUp = [this] {
        Element* const holder = Q("icon-holder");
        if (!holder || !HasClass(Off)) return;
        _pop.Begin()->Insert(
            0, MarbolenTween::ScaleFromTo(*holder, 0.25f, 0.75f, 1, engine::Ease::OutBack));
    };
}

void SideDrawerTab::SetSide(const std::string& side) { PutOnSide(*this, side); }

void SideDrawerTab::SetStyle(SideDrawerStyle style) {
    Restyle(this, {"background", Styled(Off, style)});
    Restyle(Q("icon"), {Styled(Off, style)});
}

void SideDrawerTab::SetIcon(const std::string& key) {
    if (auto* const icon = Q<TrovImage>("icon")) icon->SetImage(key);
}

SideDrawerTabs::SideDrawerTabs() { SetSide(_side); }

// The setters skip parts they can't find but keep their values, so binding applies style, tab
// visibility and highlight once more.
void SideDrawerTabs::Bind() {
    SetStyle(_style);
    ShowTabs();
    ShowHighlight();
}

// The qualified name is needed, because inside the class `SetVisible` alone finds this method and
// not the free function.
void SideDrawerTabs::SetVisible(bool visible) { ui::SetVisible(this, visible); }

void SideDrawerTabs::SetStyle(SideDrawerStyle style) {
    _style = style;
    Restyle(Q("tab-highlight"), {Styled("tab-highlight", style)});
    Restyle(Q("tabs-div"), {Styled("tabs-div", style)});
}

void SideDrawerTabs::SetSide(const std::string& side) {
    // An invalid side changes nothing: after "top", a strip on the right stays there, and its tabs
    // are set to "right" again.
    if (PutOnSide(*this, side)) _side = side;
    for (const Tab& tab : _tabs) tab.Element->SetSide(_side);
}

void SideDrawerTabs::ShowTabs() {
    // A single tab is hidden, because it offers no choice.
    for (const char* const part : {"tab-container", "tab-highlight"}) {
        ui::SetVisible(Q(part), _tabs.size() > 1);
    }
}

void SideDrawerTabs::ClearTabContainer() {
    Element* const container = Q("tab-container");
    if (!container) {
        engine::Log::Error(
            "SideDrawerTabs - Issues querying tab container. Aborting ClearTabContainer()...");
        return;
    }
    // `_tabs` holds raw pointers to the elements in the container, so both have to be emptied
    // together. Otherwise `SetSide` would follow pointers to removed tabs.
    container->Clear();
    _tabs.clear();
    _curTabIndex = 0;
    ShowTabs();
}

void SideDrawerTabs::AddTab(const std::string& icon, std::function<void(int index)> callback) {
    Element* const container = Q("tab-container");
    if (!container) {
        engine::Log::Error("SideDrawerTabs - Issues querying tab container. Aborting AddTab()...");
        return;
    }
    auto& tab = AddInstance<SideDrawerTab>(*container, "sideDrawerTab");
    // Taken before the tab is stored, so it equals the tab's position in `_tabs`. It stays valid
    // because tabs are only appended or all cleared.
    const int index = static_cast<int>(_tabs.size());
    tab.SetName("side-drawer-tab__" + icon);
    tab.ButtonCallback = [this, callback = std::move(callback), index] {
        callback ? callback(index) : SelectTab(index);
    };
    // The style has to come before the side, since restyling the tab clears its side class.
    tab.SetStyle(_style);
    tab.SetSide(_side);
    tab.InlineStyle().SetPosition(toolkit::Position::Absolute);
    // Tabs 0, 1 and 2 are placed at 0, 47 and 94.
    tab.InlineStyle().SetTop(toolkit::Length(TAB_SPACING * static_cast<float>(index)));
    tab.SetIcon(icon);
    _tabs.push_back({&tab, icon});
    ShowTabs();
    // In a new or cleared strip this holds for the first tab, which gets the highlight without a
    // call to `OnTabSelectedCallback`.
    if (index == _curTabIndex) ShowHighlight();
}

void SideDrawerTabs::ShowHighlight() {
    Element* const highlight = Q("tab-highlight");
    if (!highlight || _curTabIndex < 0 || _curTabIndex >= std::ssize(_tabs)) return;
    highlight->InlineStyle().SetTop(
        toolkit::Length(TAB_SPACING * static_cast<float>(_curTabIndex)));
    if (auto* const icon = highlight->Q<TrovImage>("tab-highlight-icon")) {
        icon->SetImage(_tabs[_curTabIndex].Icon);
    }
}

void SideDrawerTabs::SelectTab(int index) {
    Element* const highlight = Q("tab-highlight");
    if (!highlight) {
        engine::Log::Error(
            "SideDrawerTabs - Issues querying tab highlight and/or icon. Aborting SelectTab()...");
        return;
    }
    // Index 0 counts as selected from the start, so `SelectTab(0)` on a new strip calls nothing.
    if (index == _curTabIndex) return;
    // Stored even if there is no such tab yet. With 2 tabs, `SelectTab(3)` leaves the highlight
    // alone until `AddTab` adds the fourth.
    _curTabIndex = index;
    if (index < 0 || index >= std::ssize(_tabs)) return;
    ShowHighlight();
    // The highlight has already jumped to its tab; only its width is animated, from 46 to 50.
    _animHighlight.Begin()->Insert(
        0, MarbolenTween::WidthFromTo(*highlight, 46, 50, 0.42f, engine::Ease::OutBack));
    if (const auto callback = OnTabSelectedCallback) callback(index);
}

}  // namespace ui
