/*
 * Simulates drags with the mouse and with a finger, on a control that captures its pointer and
 * beside it, and checks that just the drags beside the control turn the locator's pivot.
 */
#include <gtest/gtest.h>

#include "game/frontstage/FrontEndStage.h"
#include "ui/foundation/InterfaceTesting.h"
#include "ui/foundation/screens/ScreenManager.h"

using engine::Finger, engine::MouseButton, engine::TouchPhase;

namespace game {

TEST(FrontEndCharacterRotation, TurnsTheHeroUnlessAControlHoldsTheFinger) {
    ui::TestInterface test;
    toolkit::Element& root = *test.AddScreens().Root();
    const auto control = std::make_shared<toolkit::Element>();
    // Covers the left 600 pixels, so a drag from x = 100 starts on the control and one from x =
    // 1000 beside it.
    control->InlineStyle().SetWidth(600);
    control->InlineStyle().SetHeight(720);
    control->On<toolkit::PointerDownEvent>([&](auto& down) { control->Capture(down.PointerId); })
        .Keep();
    root.Add(control);
    FrontEndStageLocator locator(engine::Node::Create());
    locator.AddInteraction("FrontEndCharacterRotation");
    test.Application.Run(1);

    engine::Input& input = test.Application.World().Input;
    for (const bool isMouse : {false, true}) {
        for (const float x : {1000.f, 100.f}) {
            const engine::Vector2 from{x, 300}, halfway{x + 25, 300}, to{x + 50, 300};
            // The pivot keeps its rotation from one round to the next, so each round compares with
            // its own start.
            const auto before = locator.GetOrCreateCharacterPivot().Rotation();
            if (isMouse) input.Push(MouseButton{.Down = true, .Position = from});
            input.Push(Finger{.Position = from, .Phase = TouchPhase::Began, .IsMouse = isMouse});
            // This move arrives in the same frame as the press, when the control hasn't yet had a
            // chance to capture the pointer.
            input.Push(Finger{.Position = halfway, .Phase = TouchPhase::Moved, .IsMouse = isMouse});
            test.Application.Run(1);
            input.Push(Finger{.Position = to, .Phase = TouchPhase::Moved, .IsMouse = isMouse});
            test.Application.Run(1);
            if (isMouse) input.Push(MouseButton{.Down = false, .Position = to});
            input.Push(Finger{.Position = to, .Phase = TouchPhase::Ended, .IsMouse = isMouse});
            test.Application.Run(1);
            const bool hasTurned = locator.GetOrCreateCharacterPivot().Rotation() != before;
            EXPECT_EQ(hasTurned, x > 600) << (isMouse ? "mouse" : "finger") << " at " << x;
        }
    }
}

}  // namespace game
