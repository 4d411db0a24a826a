/*
 * Plays short pointer gestures on pressable widgets and counts the callbacks that come of them.
 * The table All says, for each widget, which layout to load and how to connect a counter to it.
 * Place puts a fresh instance into a scroll view and finds the point to press; Play then turns a
 * string such as "dou" into pointer events there and lets half a second pass. The order matters:
 * Place, connect, Play, compare.
 */
#include <gtest/gtest.h>

#include "toolkit/controls/Button.h"
#include "toolkit/controls/ScrollView.h"
#include "ui/widgets/WidgetTesting.h"
#include "ui/widgets/buttons/ButtonComic.h"
#include "ui/widgets/buttons/ButtonIcon.h"
#include "ui/widgets/buttons/FEButton.h"
#include "ui/widgets/buttons/InfoButton.h"
#include "ui/widgets/buttons/MapButton.h"
#include "ui/widgets/buttons/ModalCloseButton.h"
#include "ui/widgets/buttons/ShapeButtons.h"
#include "ui/widgets/buttons/StandardButton.h"
#include "ui/widgets/inputs/FilterButtons.h"
#include "ui/widgets/inputs/ScrollButtonViewBase.h"
#include "ui/widgets/inputs/SelectableList.h"
#include "ui/widgets/inputs/Selector.h"
#include "ui/widgets/inputs/ToggleContainer.h"
#include "ui/widgets/items/Avatar.h"
#include "ui/widgets/items/GearElement.h"
#include "ui/widgets/items/ItemRow.h"
#include "ui/widgets/items/Tag.h"
#include "ui/widgets/menus/ContextMenu.h"
#include "ui/widgets/menus/SideDrawerTabs.h"
#include "ui/widgets/menus/SideMenu.h"
#include "ui/widgets/menus/SideMenuButton.h"
#include "ui/widgets/menus/TabMenu.h"

namespace ui {
namespace {

using toolkit::Element;
using P = toolkit::PointerInput;

/// A widget that can be pressed: its document, and functions that connect callbacks to it.
struct Pressable {
    const char* Document;
    std::function<void(Element& document, std::function<void()> clicked)> Listen;
    // Empty for widgets without a hold callback; AHoldRepeats skips those.
    std::function<void(Element& document, std::function<void()> held)> ListenToHolds = {};
};

// Connects widgets whose click callback is a plain ButtonCallback; the others need a lambda of
// their own in the table.
template <class T>
void Listen(Element& document, std::function<void()> clicked) {
    document.Q<T>()->ButtonCallback = std::move(clicked);
}

// A bare ScrollButtonViewBase that checks the order of its hooks: IsDown is set by a press and has
// to be cleared by exactly one click or cancellation before the next press.
struct PlainCard final : ScrollButtonViewBase {
    void OnAttach() override { RegisterCallbacks(); }
    void OnAnimatePress() override { EXPECT_FALSE(std::exchange(IsDown, true)); }
    void OnAnimateRelease(bool isCancelled) override { EXPECT_TRUE(isCancelled); }
    void OnClick() override {
        EXPECT_TRUE(std::exchange(IsDown, false));
        // Clicked is copied since the callback may destroy this card, as the removal check in
        // EachPressIsAtMostOneClick does.
        if (const auto clicked = Clicked) clicked();
    }
    void OnClickCancelled() override { EXPECT_TRUE(std::exchange(IsDown, false)); }

    std::function<void()> Clicked;
    bool IsDown = false;
};

// Each entry goes through each click trace, so one line here is the whole test of a new widget.
// Lambdas adapt callbacks with arguments, such as (int, bool), to the plain counter.
const Pressable All[] = {
    {"Avatar", [](Element& document, auto clicked) { document.Q<Avatar>()->SetCallback(clicked); }},
    {"ButtonComic", Listen<ButtonComic>},
    {"ButtonIcon", Listen<ButtonIcon>},
    {"ButtonPause", Listen<ButtonPause>},
    {"ClearButton", Listen<ClearButton>},
    {"ContextMenuButtonItem", Listen<ContextMenuButtonItem>},
    {"FEButton",
     [](Element& document, auto clicked) { document.Q<FEButton>()->Callback = clicked; }},
    {"FilterButtons",
     [](Element& document, auto clicked) {
         // Both callbacks count, so it does not matter which of the widget's buttons Place picks.
         document.Q<FilterButtons>()->SetFilterCallback(clicked);
         document.Q<FilterButtons>()->SetSortCallback(std::move(clicked));
     }},
    {"GearButton", Listen<GearButton>},
    {"InfoButton",
     [](Element& document, auto clicked) { document.Q<InfoButton>()->SetCallback(clicked); }},
    {"ItemRow", Listen<ItemRow>},
    {"MapButton", Listen<MapButton>},
    {"MinusButton", Listen<MinusButton>},
    {"ModalCloseButton", Listen<ModalCloseButton>},
    {"SelectableItem",
     [](Element& document, auto clicked) {
         document.Q<SelectableItem>()->OnSelectionChanged = [clicked](int, bool) { clicked(); };
     }},
    {"Selector",
     [](Element& document, auto clicked) {
         document.Q<Selector>()->SelectorButtonCallback = [clicked](int) { clicked(); };
     }},
    {"SelectorButton", Listen<SelectorButton>},
    {"ShapeIconButton", Listen<ShapeIconButton>},
    {"sideDrawerTab", Listen<SideDrawerTab>},
    {"SideMenuButtonItem", Listen<SideMenuButtonItem>},
    {"SideMenuItem", Listen<SideMenuItem>},
    {"StandardButton",
     [](Element& document, auto clicked) {
         document.Q<StandardButton>()->GetOrCreateData()->OnClick = [clicked](auto&) { clicked(); };
     }},
    {"TabMenuItem", Listen<TabMenuItem>},
    {"Tag", [](Element& document, auto clicked) { document.Q<Tag>()->ToggleCallback = clicked; }},
    {"ToggleContainerButton",
     [](Element& document, auto clicked) {
         document.Q<ToggleContainerButton>()->ToggleCallback = [clicked](bool) { clicked(); };
     }},
    {"PlainCard", [](Element& document,
                     auto clicked) { document.Q<PlainCard>()->Clicked = std::move(clicked); }},
    {"PlainPressable", Listen<AnimatedButtonBase>,
     [](Element& document, auto held) {
         document.Q<AnimatedButtonBase>()->HoldCallback = std::move(held);
     }},
};

constexpr const char* Card = R"(<ui:Document><PlainCard style="height: 40px"/></ui:Document>)";
constexpr const char* Plain = R"(
<ui:Document>
  <AnimatedButtonBase style="width: 40px; height: 40px"><ui:Element class="layer"/></AnimatedButtonBase>
</ui:Document>)";

class PressTraces : public WidgetTest {
protected:
    PressTraces() : WidgetTest({{"PlainPressable.xml", Plain}, {"PlainCard.xml", Card}}) {
        // Registered before Place instantiates a layout, since the two documents name these types
        // as tags.
        Test.Interface.Documents().Registry().Add<AnimatedButtonBase, PlainCard>();
    }

    /// Puts the widget into a scroll view, where most of them are used.
    void Place(const char* document) {
        // View serves all rounds, so the last widget and any scrolling by an 's' step are undone
        // first.
        View->Clear();
        View->SetScrollOffset({});
        Widget = Test.Interface.Documents().Layout(document)->Instantiate();
        Widget->InlineStyle().SetMargin(toolkit::Length(20));
        Widget->InlineStyle().SetWidth(toolkit::Length(200));
        // 5000 in a view of 300 leaves room to scroll, whatever the widget's height.
        Tall->InlineStyle().SetHeight(toolkit::Length(5000));
        View->Add(Widget);
        View->Add(Tall);
        View->InlineStyle().SetHeight(toolkit::Length(300));
        if (!View->Parent()) Panel.Root().Add(View);
        // The layout has to be computed before WorldBound gives a usable position.
        Test.Application.Run(2);
        // Aims at the "invisible-button" part if there is one, else at the first toolkit button,
        // else at the middle of the whole document.
        Element* over = Widget->Q({}, "invisible-button");
        if (!over) over = Widget->Q<toolkit::Button>();
        On = (over ? over : Widget.get())->WorldBound().Center();
    }
    /// Plays a gesture, one letter for each step: 'd' presses, 'u' lifts, 'o' slides off, 'b' comes
    /// back, 's' scrolls, 'c' cancels, 'h' waits for a second, 'r' removes the widget, 'a' adds it
    /// again. 'D' and 'U' press and lift a second finger.
    void Play(const std::string& trace) {
        // The instance is 200 wide, so 300 to the right of any point in it is outside.
        const toolkit::Vector2 off = On + toolkit::Vector2{300, 0};
        for (const char step : trace) {
            switch (step) {
                case 'd':
                    Pointer(P::Down, On);
                    break;
                case 'u':
                    Pointer(P::Up, On);
                    break;
                case 'o':
                    Pointer(P::Move, off);
                    break;
                case 'b':
                    Pointer(P::Move, On);
                    break;
                case 's':
                    // Drags upwards in five moves: 4, 8, 12, 16 and at last 20 above the start.
                    for (int i = 1; i < 6; ++i) Pointer(P::Move, On - toolkit::Vector2{0, i * 4.f});
                    break;
                case 'c':
                    Pointer(P::Cancel, On);
                    break;
                case 'h':
                    Test.RunSeconds(1);
                    break;
                case 'r':
                    // Widget still holds the instance, so 'a' can put the same one back.
                    Widget->RemoveFromHierarchy();
                    break;
                case 'a':
                    // Index 0 puts it before Tall again, where On was measured.
                    View->Insert(0, Widget);
                    Test.Application.Run(2);
                    break;
                case 'D':
                    Pointer(P::Down, On, 2);
                    break;
                case 'U':
                    Pointer(P::Up, On, 2);
                    break;
            }
        }
        // Some callbacks wait for a release animation, and a repeat that fails to stop would show
        // up here.
        Test.RunSeconds(0.5f);
    }

    std::shared_ptr<toolkit::ScrollView> View = std::make_shared<toolkit::ScrollView>();
    std::shared_ptr<Element> Tall = std::make_shared<Element>();
    std::shared_ptr<Element> Widget;
    toolkit::Vector2 On;
};

TEST_F(PressTraces, EachPressIsAtMostOneClick) {
    // In "draudu" the first 'u' belongs to the press before the removal and must not count; only
    // the following tap does. In "dobu" coming back does not revive a press that slid off.
    const struct {
        const char* Name;
        std::string Trace;
        int Clicks;
    } cases[] = {
        {"tap", "du", 1},
        {"two taps", "duhdu", 2},
        {"long tap", "dhu", 1},
        {"slides off", "dou", 0},
        {"comes back", "dobu", 0},
        {"second finger", "dDUu", 1},
        {"cancelled", "dc", 0},
        {"scrolls", "dsu", 0},
        {"removed", "dru", 0},
        {"removed, reattached, tapped", "draudu", 1},
        {"leaves the element the second time", "dudou", 1},
    };
    for (const Pressable& pressable : All) {
        for (const auto& test : cases) {
            Place(pressable.Document);
            int clicks = 0;
            pressable.Listen(*Widget, [&] { ++clicks; });
            Play(test.Trace);
            EXPECT_EQ(clicks, test.Clicks) << pressable.Document << ": " << test.Name;
        }
        Place(pressable.Document);
        // Gives up the test's own reference and the view's while the click is being handled, so
        // the widget may be destroyed inside its callback.
        pressable.Listen(*Widget, [&] { Widget = nullptr, View->Clear(); });
        Play("du");
        EXPECT_FALSE(Widget) << pressable.Document
                             << ": the widget must be removed by its click callback";
    }
}

TEST_F(PressTraces, AHoldRepeats) {
    // A hold reports at once on the press and then repeats: 8 in "dhu" is the first and seven more
    // within the second. Lifting, sliding off and cancelling each have to stop it, or the half
    // second at the end of Play would add to the count.
    const std::pair<const char*, int> cases[] = {
        {"du", 1}, {"dhu", 8}, {"dho", 8}, {"dhc", 8}, {"dorh", 1}};
    for (const Pressable& pressable : All) {
        if (!pressable.ListenToHolds) continue;
        for (const auto& [trace, holds] : cases) {
            Place(pressable.Document);
            int held = 0, clicks = 0;
            pressable.Listen(*Widget, [&] { ++clicks; });
            pressable.ListenToHolds(*Widget, [&] { ++held; });
            Play(trace);
            EXPECT_EQ(held, holds) << pressable.Document << ": " << trace;
            // With a hold callback set, the click callback stays silent.
            EXPECT_EQ(clicks, 0);
        }
    }
}

}  // namespace
}  // namespace ui
