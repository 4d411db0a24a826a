/*
 * Drives a panel through a whole offscreen application: pushed input events go in at one end and
 * the pixels read back from the screen come out at the other. One orange box serves both purposes.
 * It is first hit by mouse and finger presses, then moved, hidden and shown again. Each change
 * needs a frame to run before the screen is read.
 */
#include "toolkit/screen/PanelScreen.h"

#include <gtest/gtest.h>

#include "base/Files.h"
#include "toolkit/core/Element.h"

using namespace toolkit;

TEST(PanelScreen, RendersPanelsAndPassesInputToThem) {
    engine::Application application(
        {.Width = 100, .Height = 50, .Output = engine::ApplicationSettings::Outputs::Offscreen});
    engine::Shader shader("Interface", base::ReadFile("content/shaders/Interface.glsl"));
    PanelScreen screen(application, shader);
    // The screen doesn't own the panel, and the panel is declared later and so destroyed first.
    // That is why it has to be taken off the screen before the test ends.
    Panel panel({1, 1}, {.FixedScale = 1});
    screen.Add(panel);
    const auto box = std::make_shared<Element>();
    box->InlineStyle().SetWidth(20);
    box->InlineStyle().SetHeight(10);
    box->InlineStyle().SetBackgroundColor(Color{1, 0.5f, 0, 1});
    panel.Root().Add(box);
    std::string trace;
    box->On<PointerDownEvent>([&](auto& e) {
           trace += (e.PointerType == PointerType::Touch ? "finger" : "mouse") +
                    std::to_string(int(e.Position.y)) + " ";
       })
        .Keep();

    engine::Input& input = application.World().Input;
    // Input counts y from the bottom of the 50 pixel high screen, but panels count it from the
    // top. 43 thus becomes 50 - 43 = 7, inside the box's height of 10, and 20 becomes 30, below
    // the box.
    const Vector2 inBox{5, 43}, below{5, 20};
    // Input is handled in the first half of a frame. Without an earlier frame, the events would
    // reach a panel whose second half had never run.
    application.Run(1);
    input.Push(engine::MouseButton{0, true, inBox});
    input.Push(
        engine::Finger{.Position = inBox, .Phase = engine::TouchPhase::Began, .IsMouse = true});
    input.Push(engine::MouseButton{0, false, inBox});
    input.Push(
        engine::Finger{.Position = inBox, .Phase = engine::TouchPhase::Ended, .IsMouse = true});
    input.Push(engine::MouseMove{below});
    input.Push(engine::Finger{.Position = inBox, .Phase = engine::TouchPhase::Began});
    input.Push(engine::Finger{.Index = 1, .Position = below, .Phase = engine::TouchPhase::Began});
    application.Run(1);
    // The fingers marked `IsMouse` repeat the mouse's press and must not add a second entry. The
    // finger with index 1 lands at a panel y of 30 and misses the box.
    EXPECT_EQ(trace, "mouse7 finger7 ");

    const auto colorAt = [](const engine::Image& image, int x, int y) {
        const uint8_t* p = image.At(x, y);
        return std::array<int, 3>{p[0], p[1], p[2]};
    };
    EXPECT_EQ(colorAt(application.ReadScreen(), 5, 5), (std::array{255, 128, 0}));
    // The box now covers x from 50 to 69 and y from 20 to 29, so its old place must look like the
    // corner at 99, 49, which it never covers.
    box->SetTransformPosition({50, 20, 0});
    application.Run(1);
    const engine::Image after = application.ReadScreen();
    EXPECT_EQ(colorAt(after, 5, 5), colorAt(after, 99, 49))
        << "a removed panel must not stay visible";
    for (const int x : {55, 67}) {  // also where everything was transparent before
        EXPECT_EQ(colorAt(after, x, 25), (std::array{255, 128, 0}));
    }
    // Hiding must clear the box's pixels and showing must bring them back, so the comparison has
    // to equal `isThere` both times.
    for (const bool isThere : {false, true}) {
        box->InlineStyle().SetDisplay(isThere ? Display::Flex : Display::None);
        application.Run(1);
        EXPECT_EQ(colorAt(application.ReadScreen(), 55, 25) == (std::array{255, 128, 0}), isThere);
    }
    screen.Remove(panel);
}
