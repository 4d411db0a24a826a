#include "ui/foundation/InputScript.h"

#include <gtest/gtest.h>

#include "engine/core/World.h"
#include "toolkit/core/Event.h"
#include "ui/foundation/InterfaceTesting.h"
#include "ui/foundation/screens/ScreenManager.h"

namespace ui {
namespace {

TEST(InputScript, RepeatsATapThatIsCoveredBeforeTheFingerIsLifted) {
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

TEST(InputScript, RepeatsATapWhoseTargetIsMadeAnew) {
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
        click = button->On<toolkit::ClickEvent>([&](auto&) { ++clicks; });
        screens.Root()->Add(button);
    };
    make();
    bool isPressed = false;
    down = button->On<toolkit::PointerDownEvent>([&](auto&) { isPressed = true; });
    InputScript player("script-target");
    for (int frame = 0; frame < 100; ++frame) {
        if (std::exchange(isPressed, false)) make();
        player.Play(test.Application.World().Input);
        test.Application.Run(1);
    }
    EXPECT_EQ(clicks, 1);
}

}  // namespace
}  // namespace ui
