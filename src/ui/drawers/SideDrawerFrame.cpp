/*
 * Runs what side drawers have in common on the screen it is given: side and style, the opening and
 * closing animations, and a scrolling body with tabs. Parts are looked up at each use and skipped
 * if the layout lacks them. `_rows` links body and tabs: a row has the same index as its tab, so
 * both must be cleared and filled together. A tab scrolls the body to its row, and scrolling
 * selects a tab in turn, except while `_animScroll` is playing.
 */
#include "ui/drawers/SideDrawerFrame.h"

#include "engine/device/Log.h"
#include "toolkit/controls/ScrollView.h"
#include "ui/core/messages/FightMessages.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/drawers/SideDrawerHeader.h"
#include "ui/foundation/UserInterface.h"
#include "ui/foundation/elements/SafeArea.h"
#include "ui/foundation/services/AudioEvents.h"

namespace ui {

using engine::Ease;
using toolkit::Element;
using toolkit::ElementPtr;
using toolkit::Length;

namespace {

constexpr const char *Content = "side-drawer__content-container",
                     *TrayContainer = "side-drawer__tray-container",
                     *TrayContent = "side-drawer__tray-content";
/// How close a row's top must be to the scroll position for its tab to be selected.
constexpr float RowReach = 60;

// Ignores a null container or element, so callers can pass on the result of a lookup unchecked.
// Without an index the element goes to the end.
void AddTo(Element* container, ElementPtr element, std::optional<int> index) {
    if (!container || !element) return;
    index ? container->Insert(*index, std::move(element)) : container->Add(std::move(element));
}

void ClearBut(Element* container, const std::vector<ElementPtr>& kept) {
    if (!container) return;
    // Loops over a copy, because `Remove` changes the container's own children.
    const std::vector<ElementPtr> all = container->Children();
    for (const ElementPtr& child : all) {
        if (!std::ranges::count(kept, child)) container->Remove(*child);
    }
}

}  // namespace

SideDrawerHeader* SideDrawerFrame::Header() const { return _screen.Q<SideDrawerHeader>(); }
SideDrawerFooter* SideDrawerFrame::Footer() const { return _screen.Q<SideDrawerFooter>(); }
SideDrawerTabs* SideDrawerFrame::Tabs() const { return _screen.Q<SideDrawerTabs>(); }
toolkit::ScrollView* SideDrawerFrame::Body() const { return _screen.Q<toolkit::ScrollView>(); }

void SideDrawerFrame::ApplyData(const SideDrawerBaseData& data) {
    SetDrawerSide(data.Side);
    SetDrawerStyle(data.Style);
    SetHasTray(data.ShowTray);
    if (auto* const header = Header()) {
        header->SetVisible(data.ShowHeader);
        // Without either text, the header keeps what it has. With just one of them, both are still
        // passed on.
        if (!data.Title.empty() || !data.Subtitle.empty()) {
            header->SetTitles(data.Title, data.Subtitle);
        }
    }
    if (auto* const footer = Footer()) footer->SetVisible(data.ShowFooter);
    // Returns a shared pointer, so that the part stays alive while it moves from its place in the
    // layout to a new parent.
    const auto take = [this](const char* name) {
        Element* const part = _screen.Q(name);
        return part ? part->shared_from_this() : nullptr;
    };
    AddToScrollView(take("drawer-body"));
    AddToContentContainer(take("drawer-fixed"));
    UpdateBody();
}

// The callbacks capture `this`, so the subscriptions in `subs` must not outlive the frame.
void SideDrawerFrame::Follow(base::DisposableCollection& subs) {
    if (auto* const body = Body()) {
        subs.Add(body->VerticalScroller().On<toolkit::ChangeEvent<float>>(
            [this](auto&) { FollowScrolling(); }));
    }
    if (Element* const beside = _screen.Q("TapToCloseArea")) {
        subs.Add(beside->On<toolkit::ClickEvent>([this](auto&) {
            // `_isOpen` is true from the call of `Open` until the call of `Close`, so taps during
            // the closing animation do nothing.
            if (_isOpen) _screen.Close();
        }));
    }
}

void SideDrawerFrame::SetDrawerSide(UIPosition side) {
    // Any value other than `Right` counts as `Left`. The animations read `_side` for their
    // direction, so set the side before opening.
    _side = side == UIPosition::Right ? UIPosition::Right : UIPosition::Left;
    const bool isRight = _side == UIPosition::Right;
    if (Element* const panel = _screen.Q("DrawerAndTabs")) {
        panel->EnableClass("drawer-right", isRight);
        panel->EnableClass("drawer-left", !isRight);
    }
    if (Element* const tray = _screen.Q(TrayContainer)) {
        tray->EnableClass("side-drawer-tray--right", isRight);
    }
    if (auto* const tabs = Tabs()) tabs->SetSide(isRight ? "right" : "left");
    if (auto* const footer = Footer()) footer->SetSide(_side);
}

void SideDrawerFrame::SetDrawerStyle(SideDrawerStyle style) {
    if (auto* const tabs = Tabs()) tabs->SetStyle(style);
    _screen.EnableClass("side-drawer--light", style == SideDrawerStyle::Light);
    _screen.EnableClass("side-drawer--dark", style == SideDrawerStyle::Dark);
}

void SideDrawerFrame::SetHasTray(bool hasTray) {
    if (Element* const tray = _screen.Q(TrayContainer)) {
        tray->EnableClass("side-drawer--has-tray", hasTray);
    }
}

MarbolenTween::Sequence SideDrawerFrame::Open(std::function<void()> done) {
    using namespace MarbolenTween;
    const auto sequence = _animShowHide.Begin();
    sequence->TimeScale = 1.25f;
    sequence->FillsBackwards = true;
    // The sign follows the side: a right drawer starts at 125 percent and a left one at -125, and
    // both end at 0.
    const Length out = Length::Percent(_side == UIPosition::Right ? 125 : -125);
    if (Element* const panel = _screen.Q("DrawerAndTabs")) {
        KeepOffEdge(*panel, _side == UIPosition::Right);
        sequence->Insert(0, TranslateXFromTo(*panel, out, Length::Percent(0), 0.2f));
    }
    if (Element* const beside = _screen.Q("TapToCloseArea")) {
        sequence->Insert(0, FadeFromTo(*beside, 0, 1, 0.25f));
    }
    // The tabs slide out from behind the drawer, one after the other.
    float delay = 0.12f;
    for (SideDrawerTab* const tab : _screen.All<SideDrawerTab>()) {
        // Gives this tab the current delay and raises it for the next one: 0.12, 0.19, 0.26 and so
        // on.
        sequence->Insert(0, TranslateXFromTo(*tab, out, Length::Percent(0), 0.16f, Ease::OutBack,
                                             std::exchange(delay, delay + 0.07f)));
    }
    // The message goes out before `done` runs, once the sequence has completed.
    sequence->OnComplete = [done = std::move(done)] {
        GameUIManager::SendUIMessage(TrovFteEventMessage(FteEventType::SideDrawerReady));
        if (done) done();
    };
    // Set now and not on completion, so that a tap beside the drawer can close it while it is
    // still sliding in.
    _isOpen = true;
    PlayAudioEvent(AudioEvents::DrawerOpen);
    return sequence;
}

MarbolenTween::Sequence SideDrawerFrame::Close(std::function<void()> done) {
    using namespace MarbolenTween;
    const auto sequence = _animShowHide.Begin();
    if (Element* const panel = _screen.Q("DrawerAndTabs")) {
        const Length out = Length::Percent(_side == UIPosition::Right ? 125 : -125);
        sequence->Insert(0, TranslateX(*panel, out, 0.15f, Ease::InCirc));
    }
    if (Element* const beside = _screen.Q("TapToCloseArea")) {
        sequence->Insert(0, Fade(*beside, 0, 0.15f, Ease::InCirc));
    }
    sequence->OnComplete = std::move(done);
    // A drawer that is not open still gets its sequence and callback, but no sound.
    if (std::exchange(_isOpen, false)) PlayAudioEvent(AudioEvents::DrawerClose);
    return sequence;
}

void SideDrawerFrame::SetTabSections(const std::vector<SideDrawerTabSection>& sections) {
    auto* const body = Body();
    auto* const tabs = Tabs();
    if (!body || !tabs) return;
    // Checks the whole list before changing anything, so a section that is null or outside the
    // body leaves the existing rows and tabs as they were.
    for (const SideDrawerTabSection& section : sections) {
        if (section.DrawerSection && body->Contains(*section.DrawerSection)) continue;
        return engine::Log::Error(
            "Side Drawer Base - The drawer scrollview does not contain " +
            (section.DrawerSection ? section.DrawerSection->Name() : "the element") +
            ". Unable to create a tabbed section for it.");
    }
    _rows.clear();
    tabs->ClearTabContainer();
    for (const SideDrawerTabSection& section : sections) {
        _rows.push_back(section.DrawerSection);
        tabs->AddTab(section.TabIcon, [this](int index) { ScrollToRow(index); });
    }
}

// The sections must be in the body first, or `SetTabSections` rejects them. Earlier tabs are
// replaced, while elements already in the body stay.
void SideDrawerFrame::AddTabSections(const std::vector<SideDrawerTabSection>& sections) {
    for (const SideDrawerTabSection& section : sections) AddToScrollView(section.DrawerSection);
    SetTabSections(sections);
}

// Appends one row and its tab, and keeps the existing ones. Returns null with nothing added if the
// body, the tabs or the document is missing. The pointer returned doesn't own the row.
Element* SideDrawerFrame::AddRow(const std::string& icon, const std::string& document) {
    auto* const tabs = Tabs();
    if (!Body() || !tabs) return nullptr;
    const toolkit::TemplatePtr layout = UserInterface::Current().Documents().Layout(document);
    if (!layout) {
        engine::Log::Error("Side Drawer with Tabs - Could not find the addressable named: " +
                           document);
        return nullptr;
    }
    _rows.push_back(layout->Instantiate());
    AddToScrollView(_rows.back());
    tabs->AddTab(icon, [this](int index) { ScrollToRow(index); });
    return _rows.back().get();
}

// Resets the rows and tabs along with the elements, so no tab is left pointing at a removed row.
// The tray keeps its content.
void SideDrawerFrame::ClearDrawerContent() {
    ClearScrollView();
    ClearContentContainer();
    _rows.clear();
    if (auto* const tabs = Tabs()) tabs->ClearTabContainer();
}

// Measured within the scrolled content and not the visible area, so the result can be used
// directly as a scroll offset. Callers must have checked that there is a body.
float SideDrawerFrame::TopOf(const Element& row) const {
    return row.LocalTo(Body()->ContentContainer(), {0, 0}).y;
}

void SideDrawerFrame::ScrollToRow(int index) {
    auto* const body = Body();
    auto* const tabs = Tabs();
    if (!body || !tabs || index < 0 || index >= std::ssize(_rows)) return;
    // Selects the tab explicitly, because the body may not be able to scroll far enough to bring
    // the row to the top.
    const auto sequence = _animScroll.Begin();
    // Row 0 scrolls to offset 0 and not to its own top, which also brings anything above it into
    // view. The body is looked up again at each update, so the animation doesn't rely on the
    // pointer from above.
    sequence->Insert(
        0, MarbolenTween::FloatUpdate(body->ScrollOffset().y, index ? TopOf(*_rows[index]) : 0,
                                      0.25f, Ease::OutCirc, 0, [this](float offset) {
                                          if (auto* const body = Body())
                                              body->SetScrollOffset({0, offset});
                                      }));
    tabs->SelectTab(index);
}

void SideDrawerFrame::FollowScrolling() {
    auto* const body = Body();
    auto* const tabs = Tabs();
    // Rows that pass by during a scroll started by a tab must not select their own tabs, or the
    // selection would jump away from the chosen one.
    if (!body || !tabs || _animScroll.IsPlaying()) return;
    std::optional<int> nearest;
    for (int i = 0; i < std::ssize(_rows); ++i) {
        const float top = i ? TopOf(*_rows[i]) : 0;
        // The last row within reach wins. With tops at 0, 50 and 300, an offset of 40 has rows 0
        // and 1 in reach and selects tab 1. At 150 none is in reach, and the selection stays as it
        // is.
        if (std::abs(top - body->ScrollOffset().y) <= RowReach) nearest = i;
    }
    if (nearest) tabs->SelectTab(*nearest);
}

void SideDrawerFrame::AddToScrollView(ElementPtr element, std::optional<int> index) {
    AddTo(Body(), std::move(element), index);
    UpdateBody();
}
void SideDrawerFrame::AddToContentContainer(ElementPtr element, std::optional<int> index) {
    AddTo(_screen.Q(Content), std::move(element), index);
}
void SideDrawerFrame::AddToTray(ElementPtr element, std::optional<int> index) {
    AddTo(_screen.Q(TrayContent), std::move(element), index);
}

// Removes the body's children except those in `kept`. Rows and tabs are not touched, so use
// `ClearDrawerContent` to reset them as well.
void SideDrawerFrame::ClearScrollView(const Kept& kept) {
    ClearBut(Body(), kept);
    UpdateBody();
}
void SideDrawerFrame::ClearContentContainer(const Kept& kept) {
    ClearBut(_screen.Q(Content), kept);
}
void SideDrawerFrame::ClearTray(const Kept& kept) { ClearBut(_screen.Q(TrayContent), kept); }

// Keeps the class in step with whether the body has children. It must run after each change to
// them, which is why elements should be added and removed through `AddToScrollView` and
// `ClearScrollView`. Without a body the class stays as it is.
void SideDrawerFrame::UpdateBody() {
    if (auto* const body = Body()) {
        _screen.EnableClass("side-drawer--no-scrollview", body->ChildCount() == 0);
    }
}

}  // namespace ui
