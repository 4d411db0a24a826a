/*
 * Tests how a panel delivers events, input, scheduled items and binding updates, and how it
 * scales. Most event tests use a Stage, whose nested boxes append each event to a text that is
 * compared with the expected order. Input is only queued when pushed, so a test has to run a frame
 * before it can see the effect. Other tests build their own panels to check the scale and the
 * choice between stacked panels.
 */
#include <gtest/gtest.h>

#include "base/Exception.h"
#include "base/Unhandled.h"
#include "toolkit/core/Panel.h"
#include "toolkit/core/PanelStack.h"
#include "toolkit/core/StyleSheet.h"

using namespace toolkit;

namespace {

/// A panel with two nested boxes, which record their events.
struct Stage {
    // Declared before the panel and so destroyed after it, because handlers may still write here
    // while the panel removes its elements.
    std::string trace;
    Panel panel{{200, 200}, {.FixedScale = 1}};
    // In panel units, P covers 20 to 120 and C, whose position is relative to P, covers 40 to 80
    // on both axes.
    std::shared_ptr<Element> p = Box("P", {20, 20, 100, 100});
    std::shared_ptr<Element> c = Box("C", {20, 20, 40, 40});

    Stage() { p->Add(c); }

    std::shared_ptr<Element> Box(const char* name, Rect rect) {
        auto box = std::make_shared<Element>();
        box->SetName(name);
        Style& style = box->InlineStyle();
        style.SetPosition(Position::Absolute);
        style.SetLeft(rect.x), style.SetTop(rect.y);
        style.SetWidth(rect.width), style.SetHeight(rect.height);
        Note<AttachEvent>(*box, "attach");
        Note<DetachEvent>(*box, "detach");
        Note<GeometryEvent>(*box, "geometry");
        Note<PointerEnterEvent>(*box, "enter");
        Note<PointerLeaveEvent>(*box, "leave");
        Note<PointerDownEvent>(*box, "down-trickle", Phase::Trickle);
        Note<PointerDownEvent>(*box, "down");
        Note<PointerUpEvent>(*box, "up-trickle", Phase::Trickle);
        Note<PointerUpEvent>(*box, "up");
        Note<PointerCancelEvent>(*box, "cancel");
        Note<PointerCaptureOutEvent>(*box, "capture-out");
        Note<ClickEvent>(*box, "click");
        return box;
    }

    // The element is captured by reference, because a shared pointer in its own handler would keep
    // it alive forever.
    template <class E>
    void Note(Element& element, std::string what, Phase phase = Phase::Bubble) {
        element
            .On<E>([this, &element, what](
                       E&) { trace += (trace.empty() ? "" : ", ") + what + " " + element.Name(); },
                   phase)
            .Keep();
    }

    void Pointer(PointerInput::Kind what, Vector2 at) {
        panel.Push(PointerInput{what, 1, PointerType::Touch, at});
        panel.Tick(0.016);
    }
    // Clears the trace, so that the expected texts start after the events of attaching and the
    // first layout.
    void Show() {
        panel.Root().Add(p);
        panel.Tick(0.016);
        trace.clear();
    }
};

constexpr Vector2 inC{50, 50}, outside{150, 150};

}  // namespace

TEST(PanelEvents, AFingerStaysOnAButtonThatShrinksUnderIt) {
    // Each case changes the stage between press and release and says whether C is still clicked.
    // Shrinking alone keeps the click, whatever lies behind C. Moving C to 70 or hiding it loses
    // the click.
    const std::pair<std::function<void(Stage&)>, bool> cases[] = {
        {[](Stage& s) {
             s.c->SetTransformScale({0.5f, 0.5f, 1});
         },
         true},
        {[](Stage& s) {
             s.p->SetPicking(Picking::Ignore);  // nothing is below the button
             s.c->SetTransformScale({0.5f, 0.5f, 1});
         },
         true},
        {[](Stage& s) {
             s.p->Insert(0, s.Box("behind", {0, 0, 100, 100}));
             s.c->SetTransformScale({0.5f, 0.5f, 1});
         },
         true},
        {[](Stage& s) {
             // Added after C and so above it. It covers 40 to 45 in the panel, which includes the
             // finger at 42.
             s.p->Add(s.Box("in front", {20, 20, 5, 5}));
             s.c->SetTransformScale({0.5f, 0.5f, 1});
         },
         false},
        {[](Stage& s) { s.c->InlineStyle().SetLeft(50); }, false},
        {[](Stage& s) { s.c->InlineStyle().SetDisplay(Display::None); }, false}};
    for (const auto& [change, isClicked] : cases) {
        Stage s;
        s.Show();
        s.Pointer(PointerInput::Down, {42, 42});  // the corner of C
        change(s);
        // Applies the change in a frame of its own, before the release arrives.
        s.panel.Tick(0.016);
        s.trace.clear();
        s.Pointer(PointerInput::Up, {42, 42});
        EXPECT_EQ(s.trace.find("click C") != std::string::npos, isClicked) << s.trace;
    }
}

TEST(PanelEvents, EventsAreSentInTheRightOrder) {
    struct Case {
        const char* what;
        std::function<void(Stage&)> act;
        const char* expected;
    };
    const Case cases[] = {
        {"add",
         [](Stage& s) {
             s.panel.Root().Add(s.p);
             s.panel.Tick(0.016);
         },
         "attach P, attach C, geometry P, geometry C"},
        {"remove and add again",
         [](Stage& s) {
             // Removing and adding within one frame isn't merged: both boxes are told of each
             // step, and of their geometry again.
             s.Show();
             s.p->RemoveFromHierarchy();
             s.panel.Root().Add(s.p);
             s.panel.Tick(0.016);
         },
         "detach P, detach C, attach P, attach C, geometry P, geometry C"},
        {"a layout handler removes the next element and adds it again",
         [](Stage& s) {
             // The handler changes the tree while geometry events are being sent. C must get
             // exactly one, after it was attached again. The counter limits the change to the
             // first event.
             int once = 0;
             s.p->On<GeometryEvent>([&](auto&) {
                    if (once++) return;
                    s.c->RemoveFromHierarchy();
                    s.p->Add(s.c);
                })
                 .Keep();
             s.panel.Root().Add(s.p);
             s.panel.Tick(0.016);
         },
         "attach P, attach C, geometry P, detach C, attach C, geometry C"},
        {"tap",
         [](Stage& s) {
             // Trickling goes from P to C and bubbling from C to P. A finger doesn't hover, so it
             // leaves the boxes when it is lifted.
             s.Show();
             s.Pointer(PointerInput::Down, inC);
             s.Pointer(PointerInput::Up, inC);
         },
         "enter P, enter C, down-trickle P, down-trickle C, down C, down P, "
         "up-trickle P, up-trickle C, up C, up P, click C, click P, leave C, leave P"},
        {"press an element that captures the pointer, leave it, release",
         [](Stage& s) {
             // Replaces P by a box without children. The capture brings the release to B although
             // the finger is outside, but it doesn't count as a click there.
             s.p = s.Box("B", {20, 20, 40, 40});
             s.p->On<PointerDownEvent>([&](auto& e) { s.p->Capture(e.PointerId); }).Keep();
             s.Show();
             s.Pointer(PointerInput::Down, inC);
             s.Pointer(PointerInput::Move, outside);
             s.Pointer(PointerInput::Up, outside);
         },
         "enter B, down-trickle B, down B, leave B, up-trickle B, up B, capture-out B"},
        {"an ancestor captures the press of a card",
         [](Stage& s) {
             // The finger is still over C when P captures it. From then on P gets the release and
             // the click, and C is told that its press was cancelled.
             s.Show();
             s.p->On<PointerMoveEvent>([&](auto& e) { s.p->Capture(e.PointerId); }).Keep();
             s.Pointer(PointerInput::Down, inC);
             s.Pointer(PointerInput::Move, {60, 60});
             s.Pointer(PointerInput::Up, {60, 60});
         },
         "enter P, enter C, down-trickle P, down-trickle C, down C, down P, leave C, "
         "up-trickle P, up P, cancel C, cancel P, capture-out P, click P, leave P"},
        {"remove an element while it is pressed",
         [](Stage& s) {
             // C hears that it lost the pointer before it is detached. The release then goes to P,
             // which is below the finger but isn't clicked.
             s.Show();
             s.c->On<PointerDownEvent>([&](auto& e) { s.c->Capture(e.PointerId); }).Keep();
             s.Pointer(PointerInput::Down, inC);
             s.trace.clear();
             s.c->RemoveFromHierarchy();
             s.Pointer(PointerInput::Up, inC);
         },
         "leave C, capture-out C, capture-out P, detach C, up-trickle P, up P, leave P"},
        {"an overlay covers a pressed element",
         [](Stage& s) {
             // The release goes to the overlay, which was never pressed, so there is no click, and
             // the pressed boxes get a cancel instead.
             s.Show();
             s.Pointer(PointerInput::Down, inC);
             s.panel.Root().Add(s.Box("O", {0, 0, 200, 200}));
             s.panel.Tick(0.016);
             s.trace.clear();
             s.Pointer(PointerInput::Up, inC);
         },
         "leave C, leave P, enter O, up-trickle O, up O, cancel C, cancel P, leave O"},
        {"a disabled element receives no pointer events",
         [](Stage& s) {
             // C still hears the pointer enter and leave, but press, release and click are seen by
             // P alone.
             s.Show();
             s.c->SetEnabled(false);
             s.Pointer(PointerInput::Down, inC);
             s.Pointer(PointerInput::Up, inC);
         },
         "enter P, enter C, down-trickle P, down P, up-trickle P, up P, click P, leave C, leave P"},
    };
    for (const Case& one : cases) {
        Stage stage;
        one.act(stage);
        EXPECT_EQ(stage.trace, one.expected) << one.what;
    }
}

TEST(PanelEvents, ScheduledItemsRunAfterStylesAndLayoutAreUpdated) {
    Stage s;
    s.panel.Root().AddStyleSheet(StyleSheet::Parse(".in { opacity: 0.5; --pass: 1 }", "test"));
    s.p->AddClass("in");
    s.Show();
    s.p->On<CustomStyleEvent>(
           [&](auto&) { s.trace += s.p->CustomStyle<float>("--pass") ? "with " : "without "; })
        .Keep();
    s.p->RemoveClass("in");
    // If the item ran before the styles were updated, the class would be back before its removal
    // could be noticed. The expected \"without\" shows that a style pass comes in between.
    s.p->Schedule([&](auto) { s.p->AddClass("in"); });
    for (int frame = 0; frame < 4; ++frame) s.panel.Tick(0.016);
    EXPECT_EQ(s.trace, "without with ");
}

TEST(PanelEvents, AnElementIsDetachedEvenIfAHandlerThrows) {
    std::string reported;
    // The previous handler is kept and put back before the checks, because this one refers to a
    // local variable.
    const auto handler =
        base::SetUnhandledHandler([&](const std::exception_ptr& error, std::string_view) {
            reported = base::MessageOf(error);
        });
    Stage s;
    s.Show();
    // Runs after the recording handler, which was added earlier. The exception must neither keep C
    // from being told nor stop the removal.
    s.p->On<DetachEvent>([](auto&) { throw base::InvalidOperationError("no"); }).Keep();
    s.p->RemoveFromHierarchy();
    base::SetUnhandledHandler(handler);
    EXPECT_EQ(s.trace, "detach P, detach C");
    EXPECT_EQ(s.p->Parent(), nullptr);
    EXPECT_EQ(reported, "no");
}

TEST(PanelEvents, APausedItemLivesAsLongAsItsOwner) {
    Stage s;
    s.Show();
    int runs = 0;
    // An interval of 0 repeats the item in each frame. It doesn't run while paused, and only one
    // of the two frames after resuming runs it.
    ItemPtr item = s.p->Schedule([&](auto) { ++runs; })->Every(0);
    item->Pause();
    s.panel.Tick(0.016);
    item->Resume();
    for (int frame = 0; frame < 2; ++frame) s.panel.Tick(0.016);
    EXPECT_EQ(runs, 1);
    item->Pause();
    // Gives up the test's own pointer. Nothing else may keep a paused item alive once a frame has
    // passed.
    const std::weak_ptr<ScheduledItem> left = std::exchange(item, nullptr);
    s.panel.Tick(0.016);
    EXPECT_TRUE(left.expired());
}

TEST(PanelEvents, ABindingIsUpdatedWhenItsSourceOrItsHashChanges) {
    struct Source : DataSource {
        int64_t hash = 1;
        int64_t GetViewHashCode() const override { return hash; }
    };
    struct Counting : Binding {
        int updates = 0;
        BindingResult Update(const BindingContext&) override {
            ++updates;
            return {};
        }
    };
    Stage s;
    const auto binding = std::make_shared<Counting>();
    const auto first = std::make_shared<Source>(), second = std::make_shared<Source>();
    s.p->SetDataSource(first);
    s.c->SetBinding("x", binding);
    s.Show();
    // The numbers are totals, and the first update has happened in Show. Setting the same source
    // again, or setting on C the one it inherits from P, changes nothing. A new hash or another
    // source adds one update. The last step would fall back to P's source, but the binding is
    // removed before the next frame.
    const std::pair<std::function<void()>, int> steps[] = {
        {[&] {}, 1},
        {[&] { s.p->SetDataSource(first); }, 1},
        {[&] { first->hash = 2; }, 2},
        {[&] { s.c->SetDataSource(first); }, 2},
        {[&] { s.c->SetDataSource(second); }, 3},
        {[&] { s.c->SetDataSource(nullptr), s.c->SetBinding("x", nullptr); }, 3},
    };
    for (const auto& [act, updates] : steps) {
        act();
        s.panel.Tick(0.016);
        EXPECT_EQ(binding->updates, updates) << &act - &steps[0].first;
    }
}

// The square picture is below the width limit, so its scale is 1650 / 825 = 2 and both sides
// measure 825 units.
TEST(Panel, FitsIntoScreensThatAreWiderThanAnyPhone) {
    const std::pair<Vector2, Vector2> cases[] = {
        {{825, 375}, {825, 375}}, {{1650, 1650}, {825, 825}}, {{3240, 729}, {1650, 371.25f}}};
    for (const auto& [pixels, units] : cases) {
        Panel panel(pixels, {});
        panel.Tick(0);
        EXPECT_NEAR(panel.Root().Layout().width, units.x, 0.1f);
        EXPECT_NEAR(panel.Root().Layout().height, units.y, 0.1f);
    }
}

TEST(PanelEvents, InputGoesToTheTopmostPanelWithAnElementThere) {
    std::string trace;
    Panel low({200, 200}, {.FixedScale = 1, .SortOrder = 1});
    // Added to the stack before the lower panel, so the result depends on SortOrder and not on the
    // order of adding.
    Panel high({200, 200}, {.FixedScale = 2, .SortOrder = 2});
    PanelStack stack;
    stack.Add(high);
    stack.Add(low);
    const auto fill = [&](Panel& panel, const char* name, float width) {
        auto box = std::make_shared<Element>();
        box->InlineStyle().SetWidth(width);
        box->InlineStyle().SetHeight(200);
        box->On<PointerDownEvent>(
               [&, name](auto& e) { trace += name + std::to_string(int(e.Position.x)) + " "; })
            .Keep();
        box->On<PointerUpEvent>([&, name](auto&) { trace += std::string(name) + "up "; }).Keep();
        box->On<PointerLeaveEvent>([&, name](auto&) { trace += std::string(name) + "out "; })
            .Keep();
        panel.Root().Add(box);
    };
    fill(low, "low", 200);
    fill(high, "high", 50);  // 100 pixels
    const auto push = [&](PointerInput::Kind what, float x) {
        stack.Push(PointerInput{what, 0, PointerType::Mouse, {x, 20}});
        stack.Begin(0);
        stack.Finish();
    };
    push(PointerInput::Move, 0);
    // Pixel 80 is unit 40 in the upper panel, inside its box of 50. Pixel 150 is unit 75, outside
    // the box, so the release only causes a leave, and the next press falls through to the lower
    // panel.
    push(PointerInput::Down, 80);
    push(PointerInput::Up, 150);  // a pressed pointer stays with its panel
    push(PointerInput::Down, 150);
    push(PointerInput::Up, 150);
    EXPECT_EQ(trace, "high40 highout low150 lowup ");

    // A panel that opens below a mouse that doesn't move receives the next press.
    trace.clear();
    Panel opened({200, 200}, {.FixedScale = 1, .SortOrder = 3});
    stack.Add(opened);
    fill(opened, "opened", 200);
    // Lays out the new panel, so that its box has a size before the press looks for an element.
    opened.Tick(0);
    push(PointerInput::Down, 150);
    push(PointerInput::Up, 150);
    EXPECT_EQ(trace, "lowout opened150 openedup ");
    // The panel is declared after the stack and is destroyed first, so the stack must let go of
    // it.
    stack.Remove(opened);
}
