/*
 * Feeds synthetic touch and wheel input through a 1000 by 1000 panel and checks the zoom and
 * offset that a controller writes into a plain view. The test is one continuous session: its steps
 * build on the fingers, offset and zoom left by earlier ones, so they can't be reordered freely.
 */
#include "ui/foundation/tween/PanAndZoom.h"

#include <gtest/gtest.h>

#include "base/Exception.h"
#include "toolkit/core/Panel.h"

namespace ui {
namespace {

using toolkit::PointerInput;
using toolkit::Vector2;

struct Map : IPanAndZoomable {
    float Is = 1;
    Vector2 At;
    float Zoom() const override { return Is; }
    void SetZoom(float zoom) override { Is = zoom; }
    Vector2 Offset() const override { return At; }
    void SetOffset(Vector2 offset) override { At = offset; }
};

TEST(PanAndZoom, FollowsFingersAndTheWheel) {
    toolkit::Panel panel({1000, 1000}, {.FixedScale = 1});
    const auto element = std::make_shared<toolkit::Element>();
    element->InlineStyle().SetFlexGrow(1);
    panel.Root().Add(element);
    panel.Tick(0);
    Map map;
    EXPECT_THROW(PanAndZoomController(*element, map, 2, 1, 1), base::ArgumentError);
    PanAndZoomController controller(*element, map, 0.5f, 2, 1);
    const auto finger = [&](PointerInput::Kind what, int id, Vector2 at) {
        panel.Push(PointerInput{
            .What = what, .Id = id, .Type = toolkit::PointerType::Touch, .Position = at});
        panel.Tick(0.01);
    };

    finger(PointerInput::Down, 1, {100, 100});
    finger(PointerInput::Move, 1, {105, 100});
    // The pan of 5 already reaches the view, although it is below the capture distance of 7.
    EXPECT_EQ(map.At, Vector2(5, 0));
    EXPECT_FALSE(element->HasCapture(1)) << "the pointer hasn't moved far enough for a drag";
    finger(PointerInput::Move, 1, {110, 100});
    EXPECT_TRUE(element->HasCapture(1));

    finger(PointerInput::Down, 2, {210, 100});
    finger(PointerInput::Move, 2, {260, 100});
    EXPECT_TRUE(element->HasCapture(2));
    // The distance between the fingers grows from 100 to 150, and 50 * 0.01 adds 0.5 to the zoom.
    EXPECT_FLOAT_EQ(map.Is, 1.5f);
    EXPECT_EQ(map.At, Vector2(10, 0));
    finger(PointerInput::Move, 2, {900, 100});
    // A distance of 790 would give 1 + 690 * 0.01 = 7.9, which the maximum of 2 cuts off.
    EXPECT_FLOAT_EQ(map.Is, 2);

    finger(PointerInput::Up, 2, {900, 100});
    finger(PointerInput::Move, 1, {110, 130});
    EXPECT_EQ(map.At, Vector2(10, 30)) << "the remaining finger continues the drag";
    finger(PointerInput::Up, 1, {110, 130});

    // A button on the map may stop the propagation of its events.
    const auto button = std::make_shared<toolkit::Element>();
    button->InlineStyle().SetHeight(100);
    button->On<toolkit::PointerUpEvent>([](auto& up) { up.StopPropagation(); }).Keep();
    element->Add(button);
    panel.Tick(0);
    // The press lands on the button, which keeps the release from bubbling up to the element. The
    // move after it still must not pan.
    finger(PointerInput::Down, 1, {50, 50});
    finger(PointerInput::Up, 1, {50, 50});
    finger(PointerInput::Move, 1, {90, 50});
    EXPECT_EQ(map.At, Vector2(10, 30));

    panel.Push(toolkit::WheelInput{{500, 500}, {0, 3}});
    panel.Tick(0.01);
    // The wheel takes 3 * 0.3 = 0.9 from the zoom of 2.
    EXPECT_FLOAT_EQ(map.Is, 1.1f) << "scrolling down zooms out";
}

}  // namespace
}  // namespace ui
