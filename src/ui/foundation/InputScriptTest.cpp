/*
 * Plays short scripts on a `TestInterface` with a few simple elements and checks which events
 * reach them. Each loop first lets the script push its input and then runs one frame, in which the
 * elements receive it. The first two tests disturb a tap between press and release, the third
 * covers drags and malformed lines, and the last one types text.
 */
#include "ui/foundation/InputScript.h"

#include <gtest/gtest.h>

#include <cmath>

#include "base/Exception.h"
#include "engine/core/World.h"
#include "toolkit/controls/TextField.h"
#include "toolkit/core/Event.h"
#include "ui/foundation/InterfaceTesting.h"
#include "ui/foundation/screens/ScreenManager.h"

namespace ui {
namespace {

// The first press puts a cover over the button, so the release misses it and the tap is queued
// again. It can't be repeated until the cover goes in frame 50. That makes two presses, but only
// one click.
TEST(InputScript, RepeatsATapIfItsTargetIsCoveredBeforeTheRelease) {
    TestInterface test;
    ScreenManager& screens = test.AddScreens();
    const auto add = [&](const char* name) {
        const auto element = std::make_shared<toolkit::Element>();
        element->SetName(name);
        element->AddClass("layer");
        screens.Root()->Add(element);
        return element;
    };
    const auto button = add("script-target");
    toolkit::ElementPtr cover;
    int presses = 0, clicks = 0;
    const auto down = button->On<toolkit::PointerDownEvent>([&](auto&) {
        if (++presses == 1) cover = add("cover");
    });
    const auto click = button->On<toolkit::ClickEvent>([&](auto&) { ++clicks; });
    InputScript player("script-target");
    for (int frame = 0; frame < 100; ++frame) {
        if (frame == 50 && cover) cover->RemoveFromHierarchy();
        player.Play(test.Application.World().Input);
        test.Application.Run(1);
    }
    EXPECT_EQ(presses, 2);
    EXPECT_EQ(clicks, 1);
}

TEST(InputScript, RepeatsATapIfItsTargetIsRecreated) {
    TestInterface test;
    ScreenManager& screens = test.AddScreens();
    toolkit::ElementPtr button;
    int clicks = 0;
    base::Subscription down, click;
    const auto make = [&] {
        if (button) button->RemoveFromHierarchy();
        button = std::make_shared<toolkit::Element>();
        button->SetName("script-target");
        button->AddClass("layer");
        // The assignment replaces the subscription to the previous button, so clicks are counted
        // on the current one.
        click = button->On<toolkit::ClickEvent>([&](auto&) { ++clicks; });
        screens.Root()->Add(button);
    };
    make();
    bool isPressed = false;
    // Only the first button sets the flag. The second press hits its successor, which is then left
    // in place and gets the click.
    down = button->On<toolkit::PointerDownEvent>([&](auto&) { isPressed = true; });
    InputScript player("script-target");
    for (int frame = 0; frame < 100; ++frame) {
        // The button is replaced here, between two frames, and not inside the handler of its own
        // event.
        if (std::exchange(isPressed, false)) make();
        player.Play(test.Application.World().Input);
        test.Application.Run(1);
    }
    EXPECT_EQ(clicks, 1);
}

TEST(InputScript, DragsFromOneElementToAnother) {
    TestInterface test;
    ScreenManager& screens = test.AddScreens();
    std::string trace;
    const auto add = [&](const char* name, float left) {
        const auto element = std::make_shared<toolkit::Element>();
        element->SetName(name);
        toolkit::Style& style = element->InlineStyle();
        style.SetPosition(toolkit::Position::Absolute);
        style.SetLeft(left);
        style.SetWidth(100);
        style.SetHeight(100);
        element
            ->On<toolkit::PointerDownEvent>(
                [&, name](auto&) { trace += std::string("from ") + name; })
            .Keep();
        element
            ->On<toolkit::PointerUpEvent>([&, name](auto& up) {
                // The elements are 100 wide, so the local position is also the percentage of the
                // width: a place of 0.9 gives 90. Rounding keeps a value just below 90 from
                // becoming 89.
                const int share = static_cast<int>(std::lround(up.LocalPosition().x));
                trace += std::string(" to ") + name + " " + std::to_string(share) + "; ";
            })
            .Keep();
        screens.Root()->Add(element);
        return element;
    };
    // The hero spans 20 to 120 and the slot 500 to 600, so they don't overlap and each release has
    // one clear receiver.
    add("hero", 20);
    add("slot", 500);
    const std::pair<const char*, const char*> cases[] = {
        {"drag hero slot", "from hero to slot 50; "},
        {"drag hero > 0.1 0.5 to slot > 0.9 0.5", "from hero to slot 90; "},
        {"drag slot to > 0.1 0.5", "from slot to slot 10; "},
        {"then drag hero slot\nthen slot", "from hero to slot 50; from slot to slot 50; "},
    };
    // 200 frames are enough for the slowest case, the last: each of its "then" lines waits for a
    // second, or 60 frames, and the second starts to wait only when the drag is over.
    for (const auto& [script, done] : cases) {
        InputScript player(script);
        for (int frame = 0; frame < 200; ++frame) {
            player.Play(test.Application.World().Input);
            test.Application.Run(1);
        }
        // Empties the trace for the next case.
        EXPECT_EQ(std::exchange(trace, ""), done) << script;
    }
    // In turn: no target, nothing after "to", no element to start from, and a point with just one
    // coordinate.
    for (const char* const script : {"drag hero", "drag hero to", "drag to slot", "hero > 0.1"}) {
        EXPECT_THROW(InputScript player(script), base::FormatError) << script;
    }

    // A drag that is obstructed at first starts over.
    toolkit::ElementPtr cover;
    int presses = 0;
    // The cover appears exactly over the hero at the first press. The script notices before the
    // first move and lifts the finger there, hence "to cover 50" in the trace.
    const auto down = screens.Root()->Q("hero")->On<toolkit::PointerDownEvent>([&](auto&) {
        if (++presses == 1) cover = add("cover", 20);
    });
    InputScript player("drag hero slot");
    for (int frame = 0; frame < 200; ++frame) {
        // By now the first press must have happened, or `cover` would still be null.
        if (frame == 50) cover->RemoveFromHierarchy();
        player.Play(test.Application.World().Input);
        test.Application.Run(1);
    }
    EXPECT_EQ(trace, "from hero to cover 50; from hero to slot 50; ");
}

TEST(InputScript, TypesIntoAField) {
    TestInterface test;
    const auto field = std::make_shared<toolkit::TextField>();
    field->SetName("field");
    field->AddClass("layer");
    test.AddScreens().Root()->Add(field);
    // The quoted text contains spaces and follows "then", so this also checks that it is cut out
    // before the line is split into words. The second of waiting takes 60 of the 100 frames.
    InputScript player("then \"Is it you?\" field");
    for (int frame = 0; frame < 100; ++frame) {
        player.Play(test.Application.World().Input);
        test.Application.Run(1);
    }
    EXPECT_EQ(field->Value(), "Is it you?");
}

}  // namespace
}  // namespace ui
