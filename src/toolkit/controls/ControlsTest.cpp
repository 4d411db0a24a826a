/*
 * Drives controls in a small panel through simulated pointer, key and text input and compares what
 * they report with an expected trace. Each test builds its own Stage, shows controls at fixed
 * places, and ticks the panel so that they are laid out before input is aimed at them. Event
 * handlers and callbacks write short words into the trace, and Take returns and empties it, so
 * that an expectation covers just what has happened since the previous one. Expected offsets
 * follow from the sizes in the test: content size minus view size is the furthest a list can
 * scroll.
 */
#include <gtest/gtest.h>

#include "engine/device/Device.h"
#include "toolkit/controls/DropDown.h"
#include "toolkit/controls/Dump.h"
#include "toolkit/controls/ListView.h"
#include "toolkit/controls/Slider.h"
#include "toolkit/controls/TextField.h"
#include "toolkit/core/Panel.h"
#include "toolkit/look/Fonts.h"

using namespace toolkit;

namespace {

// A panel of 300 by 300 at a fixed scale of 1, so that the sizes in styles and the positions of
// pointers use the same units.
struct Stage {
    std::string trace;
    Panel panel{{300, 300}, {.FixedScale = 1}};

    Stage() { Fonts::UseFixedMetrics(); }

    // Places a new control absolutely, so that controls shown on the same stage don't push each
    // other around. Its bounds are valid only after the next tick.
    template <class T>
    std::shared_ptr<T> Show(Rect place) {
        auto control = std::make_shared<T>();
        Style& style = control->InlineStyle();
        style.SetPosition(Position::Absolute);
        style.SetLeft(place.x), style.SetTop(place.y);
        style.SetWidth(place.width), style.SetHeight(place.height);
        panel.Root().Add(control);
        return control;
    }
    void Note(const std::string& what) { trace += (trace.empty() ? "" : ", ") + what; }
    std::string Take() { return std::exchange(trace, ""); }

    // Each call ticks the panel once, so that a press, its moves and its release fall into
    // separate frames. Tests that need several inputs in one frame push them to the panel
    // themselves.
    void Pointer(PointerInput::Kind what, Vector2 at) {
        panel.Push(PointerInput{what, 1, PointerType::Touch, at});
        panel.Tick(0.016);
    }
    void Tap(Vector2 at) {
        Pointer(PointerInput::Down, at);
        Pointer(PointerInput::Up, at);
    }
    // Moves in ten equal steps and leaves the pointer down, so that a test can look at the state
    // during the drag. A test that needs the release sends PointerInput::Up afterwards.
    void Drag(Vector2 from, Vector2 to) {
        Pointer(PointerInput::Down, from);
        for (int i = 1; i <= 10; ++i) {
            Pointer(PointerInput::Move, from + (to - from) * (float(i) / 10));
        }
    }
    void Key(int code, bool shift = false, bool control = false) {
        panel.Push(KeyInput{code, shift, control});
        panel.Tick(0.016);
    }
    void Type(const std::string& text) {
        panel.Push(TextInput{text});
        panel.Tick(0.016);
    }
};

}  // namespace

TEST(Button, IsClickedAtMostOncePerFrame) {
    Stage s;
    const auto button = s.Show<Button>({0, 0, 100, 40});
    button->OnClicked([&] { s.Note("clicked"); }).Keep();
    s.panel.Tick(0.016);
    s.Tap({50, 20});
    EXPECT_EQ(s.Take(), "clicked");
    // Starts a new frame. Otherwise the click from the tap could count for the same frame, and the
    // next events would be swallowed.
    s.panel.Tick(0.016);
    // Both events arrive without a tick in between, so the second one finds the frame number
    // already stored and sends nothing.
    button->Send(ClickEvent());
    button->Send(SubmitEvent());
    EXPECT_EQ(s.Take(), "clicked");
    s.panel.Tick(0.016);
    button->Send(SubmitEvent());
    EXPECT_EQ(s.Take(), "clicked");
    button->SetEnabled(false);
    s.panel.Tick(0.016);
    s.Tap({50, 20});
    EXPECT_EQ(s.Take(), "");
}

TEST(Slider, MayBeRemovedWhileDragged) {
    Stage s;
    auto slider = s.Show<Slider>({0, 0, 200, 20});
    s.panel.Tick(0.016);
    slider
        ->On<ChangeEvent<float>>([&](auto&) {
            // The variable is cleared first, so that a further change event finds null and doesn't
            // remove the slider again. The test then holds no reference any more, which means that
            // the slider must survive the rest of its own event handling without the test's help.
            if (slider) std::exchange(slider, nullptr)->RemoveFromHierarchy();
        })
        .Keep();
    s.Drag({100, 10}, {150, 10});
    EXPECT_FALSE(slider);
}

TEST(ScrollView, ADragCancelsThePressOfACard) {
    Stage s;
    const auto view = s.Show<ScrollView>({0, 0, 100, 100});
    view->SetTouchScroll(TouchScroll::Clamped);
    const auto card = std::make_shared<Element>();
    card->InlineStyle().SetHeight(300);
    view->Add(card);
    card->On<PointerDownEvent>([&](auto&) { s.Note("down"); }).Keep();
    card->On<PointerLeaveEvent>([&](auto&) { s.Note("leave"); }).Keep();
    card->On<PointerUpEvent>([&](auto&) { s.Note("up"); }).Keep();
    card->On<ClickEvent>([&](auto&) { s.Note("click"); }).Keep();
    s.panel.Tick(0.016);

    s.Tap({50, 50});
    // The touch ends with the release, so the card is left only after the click.
    EXPECT_EQ(s.Take(), "down, up, click, leave");
    s.Drag({50, 90}, {50, 10});
    // The view has taken over the pointer. The card is told that the pointer left and gets neither
    // the release nor a click, which is why the trace below ends with "leave".
    EXPECT_TRUE(view->HasCapture(1));
    const float dragged = view->ScrollOffset().y;
    // The finger moves 80 in steps of 8. The expected 64 leaves two steps for recognizing the
    // drag, and the tolerance allows one step more or less.
    EXPECT_NEAR(dragged, 64, 8.1f);  // minus the distance until it is recognized as a drag
    s.Pointer(PointerInput::Up, {50, 10});
    EXPECT_EQ(s.Take(), "down, leave");
    for (int i = 0; i < 300; ++i) s.panel.Tick(0.016);
    EXPECT_GT(view->ScrollOffset().y, dragged + 10) << "scrolling must continue with inertia";
    // The card is 300 high in a view of 100, so 200 is the end that a clamped list must not pass.
    EXPECT_LE(view->ScrollOffset().y, 200);

    // From here on the card captures the pointer as soon as it is pressed, and the view must not
    // take it away.
    card->On<PointerDownEvent>([&](auto& down) { card->Capture(down.PointerId); }).Keep();
    view->SetScrollOffset({});
    s.Drag({50, 90}, {50, 10});
    EXPECT_EQ(view->ScrollOffset().y, 0) << "the card holds the pointer";
}

TEST(ScrollView, ADragWithTwoFingersClicksNothing) {
    Stage s;
    const auto view = s.Show<ScrollView>({0, 0, 100, 100});
    const auto card = std::make_shared<Element>();
    card->InlineStyle().SetHeight(300);
    view->Add(card);
    card->On<ClickEvent>([&](auto&) { s.Note("click"); }).Keep();
    s.panel.Tick(0.016);
    // Pushes both fingers before the tick, so that the view handles two pointers within the same
    // frame.
    const auto both = [&](PointerInput::Kind what, float y) {
        s.panel.Push(PointerInput{what, 1, PointerType::Touch, {20, y}});
        s.panel.Push(PointerInput{what, 2, PointerType::Touch, {80, y}});
        s.panel.Tick(0.016);
    };
    both(PointerInput::Down, 90);
    // Seven moves, from 80 down to 20, for each finger. Neither finger's release may count as a
    // click on the card.
    for (float y = 80; y > 10; y -= 10) both(PointerInput::Move, y);
    both(PointerInput::Up, 20);
    EXPECT_GT(view->ScrollOffset().y, 0);
    EXPECT_EQ(s.Take(), "");
}

TEST(ScrollView, DoesNotFollowTheMouseAfterAnOuterListHasScrolled) {
    Stage s;
    const auto outer = s.Show<ScrollView>({0, 0, 100, 100});
    const auto row = std::make_shared<ScrollView>();
    // The row scrolls sideways and the outer list up and down, so the vertical drag belongs to the
    // outer list although the press also lands on the row.
    row->SetMode(ScrollMode::Horizontal);
    const auto items = std::make_shared<Element>();
    items->InlineStyle().SetWidth(500), items->InlineStyle().SetHeight(300);
    row->Add(items);
    outer->Add(row);
    s.panel.Tick(0.016);
    const auto mouse = [&](PointerInput::Kind what, Vector2 at) {
        s.panel.Push(PointerInput{what, 1, PointerType::Mouse, at});
        s.panel.Tick(0.016);
    };
    mouse(PointerInput::Down, {50, 90});
    for (float y = 80; y > 30; y -= 10) mouse(PointerInput::Move, {50, y});
    mouse(PointerInput::Up, {50, 40});
    EXPECT_GT(outer->ScrollOffset().y, 0);
    // A mouse, unlike a finger, keeps sending moves after the release. The row saw the press but
    // lost the drag to the outer list, so it must not take these moves for the rest of a drag.
    for (float x = 50; x > 0; x -= 10) mouse(PointerInput::Move, {x, 40});
    EXPECT_EQ(row->ScrollOffset().x, 0) << "no button is pressed";
}

TEST(ScrollView, LeavesTheDragToAnOuterListIfEverythingFits) {
    Stage s;
    const auto outer = s.Show<ScrollView>({0, 0, 100, 100});
    const auto inner = std::make_shared<ScrollView>();
    const auto items = std::make_shared<Element>();
    items->InlineStyle().SetHeight(300);
    // The inner view has no fixed height and grows with its items to 300. It has nothing to scroll
    // itself.
    inner->Add(items);
    outer->Add(inner);
    s.panel.Tick(0.016);
    s.Drag({50, 90}, {50, 10});
    EXPECT_GT(outer->ScrollOffset().y, 0);
    // Holds only if the outer list alone has moved the items. A shift by the inner view would be
    // added to it.
    EXPECT_EQ(items->WorldBound().y, -outer->ScrollOffset().y);
}

// The finger covers 250 in five frames in both runs, 50 per frame. With 8 moves per frame each
// move is only 6.25, so a speed taken from a single move instead of the time that passed would
// give a very different glide.
TEST(ScrollView, GlidesEquallyFarWhateverTheRateOfMoves) {
    const auto glide = [](int movesPerFrame) {
        Stage s;
        const auto view = s.Show<ScrollView>({0, 0, 100, 300});
        const auto content = std::make_shared<Element>();
        // High enough that the glide doesn't run into the end at 4700, which would make both
        // results equal for the wrong reason.
        content->InlineStyle().SetHeight(5000);
        view->Add(content);
        s.panel.Tick(0.033);
        const auto push = [&](PointerInput::Kind what, float y) {
            s.panel.Push(PointerInput{what, 1, PointerType::Mouse, {50, y}});
        };
        push(PointerInput::Down, 290);
        for (int i = 1; i <= 5 * movesPerFrame; ++i) {
            push(PointerInput::Move, 290 - 50 * float(i) / float(movesPerFrame));
            if (i % movesPerFrame == 0) s.panel.Tick(0.033);
        }
        // The release isn't followed by a tick of its own. The first of the 200 ticks below
        // handles it.
        push(PointerInput::Up, 40);
        for (int i = 0; i < 200; ++i) s.panel.Tick(0.033);
        return view->ScrollOffset().y;
    };
    EXPECT_NEAR(glide(8), glide(1), 50);
}

TEST(ScrollView, ADragContinuesFromAnOffsetSetInTheMeantime) {
    Stage s;
    const auto view = s.Show<ScrollView>({0, 0, 100, 100});
    const auto content = std::make_shared<Element>();
    content->InlineStyle().SetHeight(5000);
    view->Add(content);
    s.panel.Tick(0.016);
    view->SetScrollOffset({0, 500});
    s.Drag({50, 10}, {50, 60});
    const float added = 2000;  // for example by older messages above the visible ones
    const float offset = view->ScrollOffset().y + added;
    // Jumps by 2000 while the finger is still down, as if content had been inserted above.
    view->SetScrollOffset({0, offset});
    s.Pointer(PointerInput::Move, {50, 65});
    // The finger moves down by 5, so the offset falls by 5 from the new place. A drag that kept
    // counting from its starting offset would jump back by about 2000.
    EXPECT_NEAR(view->ScrollOffset().y, offset - 5, 0.1f);
    s.Pointer(PointerInput::Up, {50, 65});
    for (int i = 0; i < 300; ++i) s.panel.Tick(0.016);
    // The jump must not be mistaken for the finger's speed, or the list would glide much further
    // than 300.
    EXPECT_NEAR(view->ScrollOffset().y, offset, 300) << "glides only as fast as the finger moved";
}

TEST(ScrollView, ATapOnlyStopsAListThatStillScrolls) {
    Stage s;
    const auto view = s.Show<ScrollView>({0, 0, 100, 100});
    const auto card = std::make_shared<Element>();
    card->InlineStyle().SetHeight(5000);
    view->Add(card);
    card->On<PointerDownEvent>([&](auto&) { s.Note("down"); }).Keep();
    card->On<ClickEvent>([&](auto&) { s.Note("click"); }).Keep();
    s.panel.Tick(0.016);
    s.Drag({50, 90}, {50, 10});
    // The release leaves the list gliding, and ten frames later it is still on its way.
    s.Pointer(PointerInput::Up, {50, 10});
    for (int i = 0; i < 10; ++i) s.panel.Tick(0.016);
    // Drops what the drag itself has noted, so that the next expectation is about the tap alone.
    s.Take();
    const float before = view->ScrollOffset().y;
    s.Tap({50, 50});
    // The card gets neither the press nor the click, because the tap is used up by stopping the
    // list.
    EXPECT_EQ(s.Take(), "");
    for (int i = 0; i < 10; ++i) s.panel.Tick(0.016);
    EXPECT_NEAR(view->ScrollOffset().y, before, 10);
    // The list now rests, so the same tap reaches the card as usual.
    s.Tap({50, 50});
    EXPECT_EQ(s.Take(), "down, click");
}

TEST(ScrollView, MovesBackFromBeyondItsEndDespiteATap) {
    Stage s;
    const auto view = s.Show<ScrollView>({0, 0, 100, 100});
    const auto card = std::make_shared<Element>();
    card->InlineStyle().SetHeight(200);
    view->Add(card);
    s.panel.Tick(0.016);
    // Pulls the content down by 80 while it is already at its top, and so beyond it.
    s.Drag({50, 10}, {50, 90});
    s.Pointer(PointerInput::Up, {50, 90});
    s.panel.Tick(0.016);
    // Taps while the list is still moving back. Stopping it there, as a tap does with a glide,
    // would leave a gap above the card.
    s.Tap({50, 50});
    for (int i = 0; i < 100; ++i) s.panel.Tick(0.016);
    EXPECT_EQ(card->WorldBound().y, 0);
}

TEST(ScrollView, ThumbStaysVisibleBesideALongList) {
    Stage s;
    const auto view = s.Show<ScrollView>({0, 0, 100, 100});
    Scroller& bar = view->VerticalScroller();
    bar.InlineStyle().SetPosition(Position::Absolute);
    bar.InlineStyle().SetTop(0), bar.InlineStyle().SetHeight(100);
    const auto items = std::make_shared<Element>();
    // A thumb in proportion to the view would be 100 * 100 / 50'000 = 0.2 high and could not be
    // seen or grasped.
    items->InlineStyle().SetHeight(50'000);
    view->Add(items);
    s.panel.Tick(0.016);
    const Element& thumb = *bar.Q({}, "ui-scroller__thumb");
    EXPECT_EQ(thumb.WorldBound().y, 0);
    EXPECT_GE(thumb.WorldBound().height, 10);
    // More than the possible 49'900, so the list stops at its end. The enlarged thumb must then
    // end exactly at the bar's end, which means that its travel has to take its real height into
    // account.
    view->SetScrollOffset({0, 50'000});
    s.panel.Tick(0.016);
    EXPECT_NEAR(thumb.WorldBound().Bottom(), 100, 0.1);
}

TEST(ScrollView, KeepsItsOffsetInsideTheContent) {
    Stage s;
    const auto view = s.Show<ScrollView>({0, 0, 100, 100});
    view->SetMode(ScrollMode::VerticalAndHorizontal);
    const auto inside = std::make_shared<Element>();
    // Together with the 20 of the last element the content is 250 wide and 150 high. In a view of
    // 100 by 100 this allows offsets up to {150, 50}.
    inside->InlineStyle().SetWidth(250), inside->InlineStyle().SetHeight(130);
    view->Add(inside);
    const auto last = std::make_shared<Element>();
    last->InlineStyle().SetHeight(20), last->InlineStyle().SetWidth(20);
    view->Add(last);
    view->VerticalScroller()
        .On<ChangeEvent<float>>([&](auto& change) {
            s.Note(std::to_string(int(change.Old)) + ">" + std::to_string(int(change.New)));
        })
        .Keep();
    s.panel.Tick(0.016);
    // Each case starts from the offset that the previous one left. The second only changes x, so
    // the vertical scroller reports nothing, and the third goes from 20 to the limit of 50.
    const std::tuple<Vector2, Vector2, std::string> cases[] = {
        {{10, 20}, {10, 20}, "0>20"}, {{-5, 20}, {0, 20}, ""}, {{999, 999}, {150, 50}, "20>50"}};
    for (const auto& [wanted, expected, changes] : cases) {
        view->SetScrollOffset(wanted);
        EXPECT_EQ(view->ScrollOffset(), expected);
        EXPECT_EQ(s.Take(), changes);
    }
    view->SetScrollOffset({});
    // The last element reaches from 130 to 150, so the view has to scroll by 50 until its lower
    // edge is at 150.
    view->ScrollTo(*last);
    EXPECT_EQ(view->ScrollOffset(), (Vector2{0, 50}));
    // The content is now 90 + 20 = 110 high, which leaves 10 to scroll. The old offset of 50 has
    // to shrink without anyone setting it.
    inside->InlineStyle().SetHeight(90);
    s.panel.Tick(0.016);
    EXPECT_EQ(view->ScrollOffset(), (Vector2{0, 10})) << "the content became smaller";
}

TEST(ListView, ReusesRowsThatLeaveTheView) {
    Stage s;
    const auto list = s.Show<ListView>({0, 0, 100, 100});
    list->SetItemHeight(20);
    int made = 0;
    list->MakeItem = [&] {
        auto row = std::make_shared<Element>();
        // Names the rows a, b, c and so on in the order they are made, so that the trace shows
        // which row is used again for which item.
        row->SetName(std::string(1, char('a' + made++)));
        return row;
    };
    list->BindItem = [&](Element& row, int i) { s.Note("bind " + row.Name() + std::to_string(i)); };
    list->UnbindItem = [&](Element& row, int i) {
        s.Note("unbind " + row.Name() + std::to_string(i));
    };
    list->SetItemsSource(MakeItems(100));
    s.panel.Tick(0.016);
    // Five rows of 20 fill the view of 100. The sixth is there for offsets at which the first and
    // the last row are both cut off.
    EXPECT_EQ(s.Take(), "bind a0, bind b1, bind c2, bind d3, bind e4, bind f5");

    ScrollView& scroll = *list->Q<ScrollView>();
    scroll.SetScrollOffset({0, 20});
    // Rows are exchanged as soon as the offset changes, without a tick. Row a leaves with item 0
    // and returns with item 6.
    EXPECT_EQ(s.Take(), "unbind a0, bind a6");
    s.panel.Tick(0.016);
    EXPECT_EQ(list->RowAt(6)->WorldBound().y, 100);
    scroll.SetScrollOffset({0, 1e6});
    // 100 items of 20 are 2000 high, minus the view's 100. Even this long jump gets by with the
    // six rows made at first.
    EXPECT_EQ(scroll.ScrollOffset().y, 1900);
    EXPECT_EQ(made, 6);
    s.Take();

    list->On<SelectionChangedEvent>([&](auto& e) { s.Note("select " + std::to_string(e.Index)); })
        .Keep();
    s.panel.Tick(0.016);
    s.Tap({50, 50});
    // The tap is at 1900 + 50 = 1950 in the content, and 1950 / 20 falls into item 97.
    EXPECT_EQ(s.Take(), "select 97");
    // Far fewer items than the offset and the selection refer to. The list has to return to its
    // top and drop the selection of item 97.
    list->SetItemsSource(MakeItems(2));
    s.panel.Tick(0.016);
    EXPECT_EQ(list->RowAt(2), nullptr);
    EXPECT_EQ(list->RowAt(1)->WorldBound().y, 20);
    EXPECT_EQ(list->SelectedIndex(), -1);
}

TEST(ListView, ACallbackMayScrollTheList) {
    Stage s;
    const auto list = s.Show<ListView>({0, 0, 100, 100});
    list->SetItemHeight(20);
    list->MakeItem = [] { return std::make_shared<Element>(); };
    list->BindItem = [&](Element&, int index) {
        // Scrolls in the middle of binding the first rows, so the list changes its set of rows
        // while it is still filling it.
        if (index == 3) list->ScrollTo(50);
    };
    list->SetItemsSource(MakeItems(100));
    s.panel.Tick(0.016);
    ASSERT_TRUE(list->RowAt(50));
    // Item 50 ends at 51 * 20 = 1020, and the list scrolls only until that edge meets the view's
    // lower edge.
    EXPECT_EQ(list->RowAt(50)->WorldBound().Bottom(), 100);
}

TEST(TextField, AcceptsKeyboardInput) {
    Stage s;
    const auto field = s.Show<TextField>({0, 0, 200, 40});
    field->On<ChangeEvent<std::string>>([&](auto& c) { s.Note(c.Old + ">" + c.New); }).Keep();
    s.panel.Tick(0.016);
    // Nothing has the focus yet, so this text must not turn up in the field.
    s.Type("lost");
    s.Tap({20, 20});
    EXPECT_EQ(s.panel.FocusedElement(), field.get());
    constexpr int backspace = 8, left = 276, home = 278, forward = 127;
    // Each step continues with the text and caret of the one before. In the fifth the caret is
    // before "nn" and the limit is 4, so only two of the three characters fit. The limit counts
    // characters and not bytes, as these take three bytes each in UTF-8.
    const std::tuple<std::function<void()>, std::string, std::string> steps[] = {
        {[&] { s.Type("Ann"); }, "Ann", ">Ann"},
        {[&] { s.Key(left), s.Type("ä"); }, "Anän", "Ann>Anän"},
        {[&] { s.Key(backspace); }, "Ann", "Anän>Ann"},
        {[&] { s.Key(home), s.Key(forward); }, "nn", "Ann>nn"},
        {[&] { field->SetMaxLength(4), s.Type("日本語"); }, "日本nn", "nn>日本nn"},
        {[&] { field->SelectAll(), s.Type("x"); }, "x", "日本nn>x"},
        {[&] { field->SetValue("x"), field->SetValueWithoutNotify("y"); }, "y", ""},
        {[&] { field->SetReadOnly(true), s.Type("z"), s.Key(backspace); }, "y", ""},
        {[&] {
             // The tap lands outside the field and takes the focus away, so the field ignores the
             // text although it can be edited again.
             field->SetReadOnly(false), s.Tap({250, 250}), s.Type("z");
         },
         "y", ""},
    };
    for (const auto& [act, value, changes] : steps) {
        act();
        EXPECT_EQ(field->Value(), value);
        EXPECT_EQ(s.Take(), changes) << value;
    }
}

TEST(TextField, AcceptsTextOnlyWhileItHasTheFocus) {
    Stage s;
    auto& accept = engine::Device::Current().AcceptText;
    // Records the calls instead of passing them to the device. The function refers to the stage
    // and the device outlives the test, so the old one has to be put back at the end.
    const auto before = std::exchange(accept, [&](bool on) { s.Note(on ? "begin" : "end"); });
    s.Show<TextField>({0, 0, 200, 40});
    const auto other = s.Show<TextField>({0, 50, 200, 40});
    s.panel.Tick(0.016);
    s.Tap({20, 20});
    EXPECT_EQ(s.Take(), "begin");
    s.Tap({20, 70});
    // The old field has to finish before the new one begins, or its "end" would switch off the
    // input for the new one.
    EXPECT_EQ(s.Take(), "end, begin");
    other->RemoveFromHierarchy();
    EXPECT_EQ(s.Take(), "end");
    accept = before;
}

TEST(TextField, CopiesCutsAndPastes) {
    Stage s;
    const auto field = s.Show<TextField>({0, 0, 200, 40});
    field->SetValue("Ann");
    s.panel.Tick(0.016);
    s.Tap({20, 20});
    constexpr int end = 279;
    const auto press = [&](char key) { s.Key(key, false, true); };
    // The End key drops the selection that copying leaves in place. Without it the paste would
    // replace "Ann" by itself.
    field->SelectAll(), press('c'), s.Key(end), press('v');
    EXPECT_EQ(field->Value(), "AnnAnn");
    field->SelectAll(), press('x');
    EXPECT_EQ(field->Value(), "");
    press('v');
    EXPECT_EQ(field->Value(), "AnnAnn");
    engine::Device::Current().SetClipboard("one\r\ntwo\n");
    field->SelectAll(), press('v');
    // In a field with a single line, the "\r\n" becomes one space and the break at the end leaves
    // nothing behind.
    EXPECT_EQ(field->Value(), "one two");
}

TEST(TextField, MovesTheCaretWithTheArrowKeys) {
    Stage s;
    const auto field = s.Show<TextField>({0, 0, 200, 40});
    s.panel.Tick(0.016);
    s.Tap({20, 20});
    constexpr int right = 275, left = 276;
    // The text, both ends of the selection, the key, and the text after "|" was typed at the
    // caret. Positions are bytes, so 2 is behind the first Hebrew letter. Left moves forward in
    // Hebrew text, from 2 to 4. With a selection the caret goes to the edge on that side,
    // whichever end was set first: 2 and 0 with Right give 2.
    const std::tuple<std::string, uint32_t, uint32_t, int, std::string> cases[] = {
        {"abc", 1, 1, right, "ab|c"},    {"abc", 1, 1, left, "|abc"}, {"abc", 1, 3, left, "a|bc"},
        {"abc", 2, 0, right, "ab|c"},    {"אבג", 2, 2, left, "אב|ג"}, {"אבג", 2, 2, right, "|אבג"},
        {"אב 12", 0, 4, left, "אב| 12"},
    };
    for (const auto& [text, from, to, key, expected] : cases) {
        field->SetValue(text);
        field->Select(from, to);
        s.Key(key), s.Type("|");
        EXPECT_EQ(field->Value(), expected);
    }
}

TEST(TextField, AMultilineFieldWrapsAndGrows) {
    Stage s;
    const auto column = s.Show<Element>({0, 0, 100, 200});
    const auto field = std::make_shared<TextField>();
    field->SetMultiline(true);
    field->SetSelectAllOnFocus(false);
    column->Add(field);
    int submits = 0;
    field->On<SubmitEvent>([&](auto&) { ++submits; }).Keep();
    s.panel.Tick(0.016);
    // The height of the empty field with its one line, from which the steps below measure the
    // growth.
    const float one = field->Layout().height;
    field->Focus();
    constexpr int enter = 13, up = 273, down = 274, home = 278, end = 279;
    // The steps build on each other. Up goes from behind "you" to the same column of the line
    // above, behind "Hel". The long text has no line break and gets its second line by wrapping at
    // the width of 100.
    const std::tuple<std::function<void()>, std::string, int> steps[] = {
        {[&] { s.Type("Hello"), s.Key(enter), s.Type("you"); }, "Hello\nyou", 2},
        {[&] { s.Key(up), s.Type("!"); }, "Hel!lo\nyou", 2},
        {[&] { s.Key(end), s.Type("."), s.Key(down), s.Key(home), s.Type("-"); }, "Hel!lo.\n-you",
         2},
        {[&] { field->SetValue("aaaaaa bbbbbb cccccc"), s.Key(end); }, "aaaaaa bbbbbb cccccc", 2},
        {[&] { field->SetEnterSubmits(true), s.Key(enter); }, "aaaaaa bbbbbb cccccc", 2},
    };
    for (const auto& [act, value, lines] : steps) {
        act();
        s.panel.Tick(0.016);
        EXPECT_EQ(field->Value(), value);
        EXPECT_NEAR(field->Layout().height - one,
                    (lines - 1) * field->ResolvedStyle().FontSize * 1.2f, 0.1f)
            << value;
    }
    // Only the last step's Enter submits. The one in the first step inserts a line break instead.
    EXPECT_EQ(submits, 1);
}

TEST(Fields, SendEventsOnlyForRealChanges) {
    Stage s;
    const auto slider = s.Show<Slider>({0, 0, 200, 40});
    const auto toggle = s.Show<Toggle>({0, 50, 200, 40});
    const auto choice = s.Show<DropDown>({0, 100, 200, 40});
    slider->On<ChangeEvent<float>>([&](auto& c) { s.Note(std::to_string(int(c.New))); }).Keep();
    toggle->On<ChangeEvent<bool>>([&](auto& c) { s.Note(c.New ? "on" : "off"); }).Keep();
    choice->On<ChangeEvent<std::string>>([&](auto& c) { s.Note(c.New); }).Keep();
    choice->SetChoices({"one", "two", "three"});
    s.panel.Tick(0.016);
    // The steps share the controls' values. The drag moves by 5 of 200, which is 2.5 in value, and
    // the trace cuts off the fraction: 52.5 is noted as 52. The release at the same place adds no
    // event.
    const std::pair<std::function<void()>, std::string> steps[] = {
        {[&] {
             s.Drag({100, 20}, {150, 20}), s.Pointer(PointerInput::Up, {150, 20});
         },
         "50, 52, 55, 57, 60, 62, 65, 67, 70, 72, 75"},
        {[&] { slider->SetValue(75), slider->SetHigh(50), slider->SetValueWithoutNotify(3); },
         "50"},
        {[&] {
             // Only the tap changes the value with notice. The toggle is already on when it is set
             // to true, and the last call is silent.
             s.Tap({10, 70}), toggle->SetValue(true), toggle->SetValueWithoutNotify(false);
         },
         "on"},
        {[&] { choice->SetIndex(2), choice->SetIndex(2); }, "three"},
        {[&] {
             s.Tap({50, 120}), s.Tap({50, 170});
         },
         "two"},
        {[&] {
             s.Tap({50, 120}), s.Tap({250, 20}), s.Tap({50, 170});
         },
         ""},
        // The list closes when its choices change, so the second tap selects nothing.
        {[&] {
             s.Tap({50, 120}), choice->SetChoices({"two", "four"}), s.Tap({50, 170});
         },
         ""},
    };
    for (const auto& [act, changes] : steps) {
        act();
        EXPECT_EQ(s.Take(), changes) << changes << "\n" << Dump(s.panel.Root());
    }
}
