/*
 * Checks selectors, search, text and volume inputs, tick boxes, selectable lists and the pointer
 * manipulators by driving them as a player would. Widgets are shown on a panel, then changed by
 * setters, toolkit events or simulated pointers, and their state and callbacks are compared with
 * what is expected. Several tests call LeaveAndComeBack between steps, because state has to
 * survive it and must not be reported again. Callback order is often recorded in a string, so one
 * comparison covers both the number and the sequence of calls.
 */
#include "engine/device/Device.h"
#include "toolkit/controls/Label.h"
#include "toolkit/controls/Slider.h"
#include "ui/widgets/WidgetTesting.h"
#include "ui/widgets/base/BannerEvents.h"
#include "ui/widgets/buttons/ShapeButtons.h"
#include "ui/widgets/buttons/StandardButton.h"
#include "ui/widgets/inputs/Manipulators.h"
#include "ui/widgets/inputs/SearchBar.h"
#include "ui/widgets/inputs/SelectableList.h"
#include "ui/widgets/inputs/Selector.h"
#include "ui/widgets/inputs/ToggleContainer.h"
#include "ui/widgets/inputs/VolumeSlider.h"

namespace ui {
namespace {

using P = toolkit::PointerInput;
using toolkit::Vector2;

class Inputs : public WidgetTest {};

TEST_F(Inputs, ASelectorsArrowsAreDisabledAtItsBoundsAndLocks) {
    auto& selector = Show<MinMaxSelector>("MinMaxSelector");
    // Gives the left arrow first, so "-x" means that only the right one can be pressed.
    const auto arrows = [&] {
        std::string enabled;
        for (const char* side : {"selector-left-button", "selector-right-button"}) {
            enabled += Document->Q(side)->Q<SelectorButton>()->IsEnabled() ? 'x' : '-';
        }
        return enabled;
    };
    EXPECT_EQ(arrows(), "-x");
    selector.SetMin(1);
    selector.SetMax(3);
    // The last case lies beyond the maximum of 3. The amount is not clamped, as the label must
    // show 9, but the right arrow stays disabled.
    const std::pair<int, const char*> cases[] = {{1, "-x"}, {2, "xx"}, {3, "x-"}, {9, "x-"}};
    for (const auto& [amount, expected] : cases) {
        selector.SetAmount(amount);
        EXPECT_EQ(arrows(), expected) << amount;
        EXPECT_EQ(selector.Q<toolkit::Label>("selector__label")->Text(), std::to_string(amount));
    }
    selector.SetAmount(2);
    // At 2 within 1 to 3 both arrows would be enabled, so only the lock can disable the right one.
    // A BehaviorSubject passes on its current value when it is subscribed to, so the lock applies
    // at once.
    const base::BehaviorSubject<bool> lock(true);
    selector.SetRightLockedSource(lock);
    EXPECT_EQ(arrows(), "x-");
    LeaveAndComeBack();
    EXPECT_EQ(arrows(), "x-");
    // The subject still holds true. Dropping the source has to remove the lock it caused.
    selector.SetRightLockedSource(std::nullopt);
    EXPECT_EQ(arrows(), "xx");

    selector.SetIsDisabled(true);
    // An amount of 1 alone would give "-x". Neither the new amount nor coming back may enable the
    // right arrow again.
    selector.SetAmount(1);
    LeaveAndComeBack();
    EXPECT_EQ(arrows(), "--") << "a disabled selector must stay disabled";
}

TEST_F(Inputs, ReachingTheMaximumIsNotReportedAsAnInvalidPress) {
    auto& selector = Show<MinMaxSelector>("MinMaxSelector");
    selector.SetMax(1);
    // The amount changes inside the button's own click. The first tap reaches the maximum of 1 and
    // disables the button while it is still handling that tap, which must not count as a refusal.
    // The second tap meets a disabled button and does.
    selector.SelectorButtonCallback = [&](int step) { selector.UpdateAmount(step); };
    auto& more = *Document->Q("selector-right-button")->Q<SelectorButton>();
    int refusals = 0;
    more.DisabledButtonCallback = [&] { ++refusals; };
    Tap(more);
    EXPECT_EQ(selector.Amount(), 1);
    EXPECT_EQ(refusals, 0);
    Tap(more);
    EXPECT_EQ(refusals, 1);
}

TEST_F(Inputs, ASearchNeedsThreeCharactersInAnyScript) {
    auto& bar = Show<SearchBar>("SearchBar");
    std::string searched;
    const auto subscription =
        bar.SearchActionEvent().Subscribe([&](const std::string& text) { searched = text; });
    const auto search = Document->Q<StandardButton>()->GetOrCreateData();
    auto& field = *Document->Q<toolkit::TextField>();
    // Length is counted in characters, not bytes: "飛鳥" takes six bytes in UTF-8 but has two
    // characters and is too short, while "さくら" has three. A space counts too, so " ab" is enough.
    const std::pair<const char*, bool> cases[] = {{"ab", false},    {"abc", true}, {"飛鳥", false},
                                                  {"さくら", true}, {"", false},   {" ab", true}};
    for (const auto& [text, isEnough] : cases) {
        field.SetValue(text);
        EXPECT_EQ(search->IsEnabled(), isEnough) << text;
    }
    search->OnClick(*search);
    EXPECT_EQ(searched, " ab");
    // The enter key follows the same limit: "Mi" starts no search, so the result is still "Mira"
    // from the pass before.
    for (const auto& [text, result] : {std::pair("Mira", "Mira"), std::pair("Mi", "Mira")}) {
        field.SetValue(text);
        field.Send(toolkit::SubmitEvent());
        EXPECT_EQ(searched, result) << "after the enter key";
    }

    // The field still holds "Mi", so the first click resets it. Now that it is empty, the second
    // click pastes, without the line break at the end of the clipboard text.
    engine::Device::Current().SetClipboard("Aska\n");
    auto* const button = Document->Q("paste-reset-button");
    button->Send(toolkit::ClickEvent());
    Test.Application.Run(1);
    EXPECT_EQ(field.Value(), "");
    button->Send(toolkit::ClickEvent());
    EXPECT_EQ(field.Value(), "Aska");
    EXPECT_EQ(Document->Q<toolkit::Label>("paste-reset-button__label")->Text(), "RESET");
    LeaveAndComeBack();
    EXPECT_EQ(field.Value(), "Aska");
}

TEST_F(Inputs, PublishAndKeepThePlayersInput) {
    auto& box = Show<TextBox>("TextBox");
    std::string texts;
    box.SetOnValueChangedCallback([&](const std::string& text) { texts += "[" + text + "]"; });
    box.SetValue("a");
    Document->Q<toolkit::TextField>()->SetValue("ab");
    LeaveAndComeBack();
    Document->Q<toolkit::TextField>()->SetValue("abc");
    // The leading "[]" is a call with the empty text before "a" is set. After that there is one
    // entry per change, whether made through the box or its field, and none for leaving and coming
    // back.
    EXPECT_EQ(texts, "[][a][ab][abc]");
    EXPECT_EQ(box.GetValue(), "abc");

    auto& volume = Show<VolumeSlider>("VolumeSlider");
    std::vector<float> values;
    volume.SetData(0, SliderStateOption::Muted, [&](float value) { values.push_back(value); });
    EXPECT_TRUE(volume.HasClass("muted"));
    auto& slider = *Document->Q<toolkit::Slider>();
    slider.SetValue(30);
    LeaveAndComeBack();
    EXPECT_EQ(slider.Value(), 30);
    slider.SetValue(40);
    // Only the two changes of the slider are reported, not the initial 0 from SetData, nor
    // anything when the widget comes back.
    EXPECT_EQ(values, (std::vector<float>{30, 40}));

    auto& toggle = Show<ToggleContainerButton>("ToggleContainerButton");
    toggle.Contents()->Add(std::make_shared<toolkit::Label>("HP"));
    toggle.SetIsOn(true);
    LeaveAndComeBack();
    // A child count of 1 shows that the label was neither lost nor added twice.
    EXPECT_TRUE(toggle.IsOn() && toggle.Contents()->ChildCount() == 1);
}

TEST_F(Inputs, EachPressTogglesACheckbox) {
    auto& box = Show<TickBox>("TickBox");
    // The box starts unchecked, so the first press checks it and the second clears it. The mask is
    // 24 wide or 0, which shows or hides the icon.
    for (const bool isChecked : {true, false}) {
        Pointer(P::Down, Vector2{12, 12});
        Pointer(P::Up, Vector2{12, 12});
        LeaveAndComeBack();
        EXPECT_EQ(box.IsChecked(), isChecked);
        EXPECT_EQ(box.Q("icon-mask")->Layout().width, isChecked ? 24 : 0);
    }
}

TEST_F(Inputs, AListLimitsTheNumberOfSelectedItems) {
    const auto list = std::make_shared<SelectableList>();
    std::string events;
    const auto subscription = BannerEvents::OnMaxSelectionsChanged().Subscribe(
        [&](const auto& change) { events += change.IsMax ? "max " : "room "; });
    list->OnSelectionChanged = [&](const auto& selected, auto) {
        // The indices come in the order of selection, so choosing 1 and then 0 gives "10".
        for (const int index : selected) events += std::to_string(index);
        events += " ";
    };
    SelectableItem* items[3];
    for (int i = 0; i < 3; ++i) {
        items[i] = list->AddItem(i, std::make_shared<toolkit::Element>());
    }
    list->SetMaxSelections(2);
    Panel.Root().Add(list);
    Test.Application.Run(2);
    const auto isEnabled = [&](int item) {
        return items[item]->Q<SelectableButton>()->IsEnabled();
    };

    items[1]->ToggleSelection();
    items[0]->ToggleSelection();
    // At the limit only unselected items are disabled. Selected ones stay enabled, or nobody could
    // make room again.
    EXPECT_FALSE(isEnabled(2));
    EXPECT_TRUE(isEnabled(0));
    items[1]->ToggleSelection();
    EXPECT_TRUE(isEnabled(2));
    list->DeselectAllItems();
    // Item 1 gives "1 ", item 0 reaches the limit and gives "max " before "10 ", and deselecting
    // item 1 gives "room " and "0 ". Clearing the rest reports an empty selection, which leaves
    // only the second space at the end.
    EXPECT_EQ(events, "room 1 max 10 room 0  ");

    list->SetMaxSelections(std::nullopt);
    for (auto* const item : items) item->ToggleSelection();
    EXPECT_TRUE(isEnabled(0) && list->NumCurrentSelections() == 3);
    // The callback removes the very item that is calling it, so the toggle has to cope with the
    // list being emptied halfway.
    items[0]->OnSelectionChanged = [&](int, bool) { list->ClearItems(); };
    items[0]->ToggleSelection();
    EXPECT_EQ(list->ChildCount(), 0);
}

TEST_F(Inputs, AMapScrollsWithInertiaUntilTouched) {
    const auto map = std::make_shared<toolkit::Element>();
    map->AddClass("layer");
    Panel.Root().Add(map);
    Test.Application.Run(2);
    float scrolled = 0;
    int starts = 0, ends = 0;
    Vector2 speed;
    ParallaxMapScrollManipulator scroller([&](Vector2 by) { scrolled += by.x; }, [&] { ++starts; },
                                          [&](Vector2 velocity) { speed = velocity, ++ends; });
    scroller.SetTarget(map.get());
    Pointer(P::Down, {100, 100});
    // One unit of travel is below the drag threshold of 2, so this counts as a tap and neither
    // callback runs.
    Pointer(P::Move, {101, 100});
    Pointer(P::Up, {101, 100});
    EXPECT_EQ(starts + ends, 0) << "a tap";

    Pointer(P::Down, {100, 100});
    for (int x = 110; x <= 150; x += 10) Pointer(P::Move, {static_cast<float>(x), 100});
    Pointer(P::Up, {150, 100});
    EXPECT_EQ(starts, 1);
    // The first move starts the drag and is measured from the press at 100, so the five moves of
    // 10 add up to the full 50.
    EXPECT_EQ(scrolled, 50);
    // The last move covers 10 in a frame of 1/60 s, which gives 600 per second.
    EXPECT_NEAR(speed.x, 600, 1);
    scroller.StartInertia();
    Test.RunSeconds(0.2f);
    // Twelve glide steps of 16 ms add about 71 to the 50 that were dragged.
    EXPECT_GT(scrolled, 100);
    Pointer(P::Down, {100, 100});
    const float stopped = scrolled;
    Test.RunSeconds(0.2f);
    EXPECT_EQ(scrolled, stopped);

    // A new press replaces the pointer that was followed before, so the move of the first finger
    // is ignored.
    Pointer(P::Down, {300, 100}, 2);
    Pointer(P::Move, {90, 100});
    EXPECT_EQ(scrolled, stopped) << "the other finger has taken over";
    Pointer(P::Cancel, {300, 100}, 2);
    // A cancelled press reports an end although no drag had started, with a speed of zero.
    EXPECT_EQ(ends, 2);
    EXPECT_EQ(speed.x, 0);

    Pointer(P::Down, {100, 100});
    Pointer(P::Move, {120, 100});
    // Removing the map in the middle of a drag ends it, which is the third end. The pointer is
    // forgotten, so it cannot go on scrolling once the map is back.
    map->RemoveFromHierarchy();
    Panel.Root().Add(map);
    Test.Application.Run(2);
    const float left = scrolled;
    Pointer(P::Move, {140, 100});
    EXPECT_EQ(scrolled, left) << "the element was detached";
    EXPECT_EQ(ends, 3);
}

TEST_F(Inputs, ADraggedElementFollowsThePointer) {
    const auto cube = std::make_shared<toolkit::Element>();
    cube->InlineStyle().SetPosition(toolkit::Position::Absolute);
    cube->InlineStyle().SetWidth(toolkit::Length(40));
    cube->InlineStyle().SetHeight(toolkit::Length(40));
    Panel.Root().Add(cube);
    Test.Application.Run(2);
    ScreenSpaceDragger dragger;
    std::string calls;
    dragger.OnDragStartCallback = [&](Vector2) { calls += "start "; };
    dragger.OnDragMoveCallback = [&](Vector2, Vector2, Vector2 distance) {
        calls += std::to_string(static_cast<int>(distance.x)) + " ";
    };
    dragger.OnDragEndCallback = [&](Vector2) { calls += "end "; };
    dragger.SetTarget(cube.get());
    for (int i = 0; i < 2; ++i) {  // the second drag must not continue the first one
        const Vector2 on = cube->WorldBound().Center();
        Pointer(P::Down, on);
        // A second finger on the element must neither restart the drag nor, when lifted below, end
        // it.
        Pointer(P::Down, on, 2);
        Pointer(P::Move, on + Vector2{30, 0});
        Pointer(P::Up, on + Vector2{30, 0}, 2);
        Pointer(P::Up, on + Vector2{30, 0});
    }
    EXPECT_EQ(calls, "start 30 end start 30 end ");
    // Each drag adds 30 to the position the previous one left behind.
    EXPECT_EQ(cube->TransformPosition().x, 60);
    Pointer(P::Down, cube->WorldBound().Center());
    dragger.CancelDrag();
    Test.Application.Run(1);
    // Cancelling adds no "end", even after a frame in which events could still arrive.
    EXPECT_EQ(calls, "start 30 end start 30 end start ");
    // Detached first, because the next manipulator uses the same element and both would move it.
    dragger.SetTarget(nullptr);

    DraggableManipulator mover;
    mover.SetTarget(cube.get());
    const Vector2 on = cube->WorldBound().Center();
    // A release without a press must have no effect.
    Pointer(P::Up, on);
    Pointer(P::Down, on);
    Pointer(P::Move, on + Vector2{5, 7});
    Pointer(P::Up, on + Vector2{5, 7});
    // This manipulator sets left and top, while the 60 from before is a transform and does not
    // appear in the layout.
    EXPECT_EQ(cube->Layout().x, 5);
    EXPECT_EQ(cube->Layout().y, 7);
}

}  // namespace
}  // namespace ui
