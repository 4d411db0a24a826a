/*
 * Renders a shape into a small panel and compares single pixels, so style properties and setters
 * are checked by what ends up in the picture. A table pairs a style rule and an optional setter
 * call with one position and its color. The second test checks the text form of corner offsets
 * through ShapeLook::ParseOffsetString alone, without a panel.
 */
#include "ui/widgets/base/TrovShape.h"

#include <gtest/gtest.h>

#include "toolkit/core/Panel.h"
#include "toolkit/core/Renderer.h"
#include "toolkit/core/StyleSheet.h"

namespace ui {
namespace {

using toolkit::Vector2;

TEST(TrovShape, RendersStylesFromSheetsAndCode) {
    // `Pixel` is the color at `At` in a shape of 100 by 100 on black, as 0xRRGGBB.
    constexpr const char* gradient =
        "--shape-fill-type: gradient; --shape-gradient-top-color: #f00; "
        "--shape-gradient-bottom-color: #00f;";
    // Both top corners move down by 20, so the top edge lies at y = 20. The outline lies outside
    // that edge, which makes the pixel at y = 18 red.
    constexpr const char* frame =
        "--shape-fill-type: none; --shape-outline-width: 4; --shape-outline-color: #f00; "
        "--shape-shadow-depth: 2; --shape-offset-top-left: 0 20; --shape-offset-top-right: 0 20";
    const struct {
        std::string Style;
        // Runs after the sheet has been applied, so its values replace those from Style.
        std::function<void(TrovShape&)> Set;
        Vector2 At;
        uint32_t Pixel;
    } cases[] = {
        {"", {}, {50, 50}, 0xFFFFFF},
        {"--shape-fill-color: #0f0", {}, {50, 50}, 0x00FF00},
        {"--shape-fill-type: none", {}, {50, 50}, 0},
        {frame, {}, {50, 50}, 0},  // transparent inside
        {frame, {}, {50, 18}, 0xFF0000},
        {"--shape-offset-top-left: 60 60", {}, {30, 30}, 0},
        {"--shape-lean: 0.5", {}, {20, 20}, 0},
        {"--shape-lean: 0.5", {}, {20, 80}, 0xFFFFFF},
        {gradient, {}, {50, 99}, 0x0000FF},
        {gradient, [](auto& shape) { shape.SetGradientRevealFraction(0); }, {50, 99}, 0xFF0000},
        {gradient, [](auto& shape) { shape.SetGradientRevealFraction(0.5f); }, {50, 99}, 0x800080},
        {std::string(gradient) + "--shape-gradient-middle-color: #0f0",
         [](auto& shape) { shape.SetGradientRevealFraction(0.5f); },
         {50, 99},
         0x00FF00},
        {std::string(gradient) + "--shape-gradient-direction: horizontal", {}, {99, 2}, 0x0000FF},
        // Dots also cover the part of the shape that extends beyond the element.
        {"width: 50px; --shape-offset-top-right: -50 0; --shape-offset-bottom-right: -50 0; "
         "--shape-dots-color: #f00; --shape-dots-pitch: 10",
         {},
         {80, 0},
         0xFF0000},
        {"", [](auto& shape) { shape.FormatStroke(6, "00FF00"); }, {50, 3}, 0x00FF00},
        {"", [](auto& shape) { shape.FormatInnerStroke(4, 10, "#0000FFFF"); }, {50, 10}, 0x0000FF},
        {"--shape-outer-stroke-width: 4; --shape-outer-stroke-color: #f00",
         // The dashes start at the top right corner and run down.
         [](auto& shape) { shape.SetDashedStroke(true); },
         {99, 4},
         0xFF0000},
        {"--shape-outer-stroke-width: 4; --shape-outer-stroke-color: #f00",
         [](auto& shape) { shape.SetDashedStroke(true); },
         {99, 12},
         0xFFFFFF},
        {"--shape-outer-stroke-width: 4; --shape-outer-stroke-color: #f00",
         [](auto& shape) {
             shape.SetDashedStroke(true, {{0, 8}});
         },  // an invalid pattern gives a solid line
         {99, 12},
         0xFF0000},
    };
    for (const auto& test : cases) {
        // A fixed scale of 1 makes one layout unit one pixel, so At can index the picture
        // directly.
        toolkit::Panel panel({100, 100}, {.FixedScale = 1});
        // Black shows through where the shape is transparent, which is why such cases expect 0.
        panel.Root().InlineStyle().SetBackgroundColor(toolkit::Color::Black);
        panel.Root().AddStyleSheet(toolkit::StyleSheet::Parse(".it {" + test.Style + "}", "test"));
        const auto shape = std::make_shared<TrovShape>();
        shape->AddClass("it");
        shape->InlineStyle().SetHeight(toolkit::Length(100));
        panel.Root().Add(shape);
        // Applies the style sheet before Set runs. Otherwise the sheet's values could arrive later
        // and overwrite the setter's.
        panel.Tick(0);
        if (test.Set) test.Set(*shape);
        panel.Tick(0);
        const toolkit::Picture& picture = panel.Paint();
        // Rows are Stride bytes apart and a pixel takes four bytes, so {50, 99} is at 99 * Stride
        // + 200.
        const uint8_t* pixel =
            picture.Pixels + int(test.At.y) * picture.Stride + int(test.At.x) * 4;
        // The bytes are in the order blue, green, red, so part 0 is compared with the lowest byte
        // of Pixel. The fourth byte is ignored. The tolerance leaves room for gradients, which
        // have not quite reached their last color at y = 99.
        for (int part = 0; part < 3; ++part) {
            EXPECT_NEAR(pixel[part], test.Pixel >> part * 8 & 255, 4)
                << &test - cases << " " << test.Style;
        }
    }
}

TEST(TrovShape, ParsesOffsets) {
    // A single space separates the numbers. In "1  2" the part between the two spaces is empty and
    // gives 0 for y. A third number is ignored, and "1,2" gives zero for both because it has no
    // space and is not a number as a whole.
    const std::pair<const char*, Vector2> cases[] = {
        {"1.5 -2", {1.5f, -2}}, {"", {}}, {"1 2 3", {1, 2}}, {"1  2", {1, 0}}, {"1,2", {}}};
    for (const auto& [text, offset] : cases) {
        EXPECT_EQ(ShapeLook::ParseOffsetString(text), offset) << text;
    }
}

}  // namespace
}  // namespace ui
