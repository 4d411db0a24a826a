/*
 * Checks the pictures that panels paint by reading single pixels. Each test builds a small panel
 * with a fixed scale of 1, so that units in styles are pixels, then calls Tick to bring the
 * elements up to date and Paint to get the picture. Most expected colors are worked out by hand
 * from the styles or the drawing. The last test has none: it changes a random tree step by step
 * and compares the picture that was kept up to date with one painted as a whole.
 */
#include "toolkit/core/Renderer.h"

#include <cairo.h>
#include <gtest/gtest.h>

#include "base/Exception.h"
#include "toolkit/controls/Label.h"
#include "toolkit/controls/TextField.h"
#include "toolkit/core/DrawContext.h"
#include "toolkit/core/Panel.h"
#include "toolkit/core/StyleSheet.h"
#include "toolkit/look/Effects.h"
#include "toolkit/look/Fonts.h"
#include "toolkit/look/Image.h"

using namespace toolkit;

namespace {

// Gives the pixel as 0xAARRGGBB, since the bytes are blue, green, red and alpha and are loaded in
// little-endian order. Nothing checks x and y, so they must lie inside the picture.
uint32_t At(const Picture& picture, int x, int y) {
    uint32_t pixel;
    std::memcpy(&pixel, picture.Pixels + y * picture.Stride + x * 4, 4);
    return pixel;
}

std::shared_ptr<Element> Box(const std::string& style) {
    auto box = std::make_shared<Element>();
    EXPECT_TRUE(box->SetProperty("style", style));
    return box;
}

}  // namespace

TEST(Renderer, RendersStyles) {
    // Expects this pixel in the middle of a black panel of 20 by 20.
    struct Case {
        std::string Outer, Inner;
        uint32_t Pixel;
    };
    const std::string all = "width: 20; height: 20;";
    // Opacities multiply down the tree: red at 0.5 over black gives 0x80, and 0.5 inside 0.5 gives
    // 0.25 * 255, or 0x40. With hidden overflow, the outer box ends at 5, so pixel 11 stays black
    // although the inner box covers it. A border of 12 reaches pixel 11, while one of 3 leaves it
    // to the empty middle.
    const Case cases[] = {
        {all, all + "background-color: #f00", 0xFFFF0000},
        {all, all + "background-color: #f00; opacity: 0.5", 0xFF800000},
        {all + "opacity: 0.5", all + "background-color: #f00; opacity: 0.5", 0xFF400000},
        {all, all + "background-color: #f00; visibility: hidden", 0xFF000000},
        {all, "width: 5; height: 5; background-color: #f00; translate: 10 10", 0xFFFF0000},
        {all, "width: 5; height: 5; background-color: #f00; scale: 9", 0xFFFF0000},
        {all, "width: 20; height: 4; background-color: #f00; rotate: 90deg; top: 8", 0xFFFF0000},
        {"width: 5; height: 5; overflow: hidden",
         "flex-shrink: 0;" + all + "background-color: #f00", 0xFF000000},
        {all + "overflow: hidden; border-radius: 99px", all + "background-color: #f00", 0xFFFF0000},
        {all + "grayscale: 1", all + "background-color: #f00", 0xFF4C4C4C},
        {all + "blur: 3", "width: 9; height: 20; background-color: #f00", 0xFF3E0000},
        {all, all + "background-color: #f00; material: swap _By 1", 0xFF0000FF},
        {all, all + "border-width: 12; border-color: #0f0", 0xFF00FF00},
        {all, all + "border-width: 3; border-color: #0f0", 0xFF000000},
    };
    // Only swaps the colors if _By has arrived as 1, so the case also fails when the number is
    // lost between the style and the effect.
    SetMaterialEffect("swap", [](const Material& material, const LayerPixels& layer) {
        // Stride counts whole pixels here, as Pixels is indexed in steps of uint32_t, while the
        // stride of a Picture counts bytes.
        for (int i = 0; i < layer.Height * layer.Stride; ++i) {
            uint32_t& pixel = layer.Pixels[i];
            if (material.Floats.at("_By") == 1 && pixel == 0xFFFF0000) pixel = 0xFF0000FF;
        }
    });
    for (const Case& one : cases) {
        Panel panel({20, 20}, {.FixedScale = 1});
        panel.Root().InlineStyle().SetBackgroundColor(Color::Black);
        const auto outer = Box(one.Outer);
        outer->Add(Box(one.Inner));
        panel.Root().Add(outer);
        panel.Tick(0);
        EXPECT_EQ(At(panel.Paint(), 11, 11), one.Pixel) << one.Outer << " / " << one.Inner;
    }
}

TEST(Renderer, RecoversFromErrors) {
    struct Broken : Image {
        Vector2 Size() override { return {20, 20}; }
        cairo_surface_t* Pixels(Rect& part) override {
            part = {0, 0, 20, 20};
            // For an invalid format, cairo returns a surface in an error state rather than a null
            // pointer, so the error travels on with the surface.
            return cairo_image_surface_create(CAIRO_FORMAT_INVALID, 20, 20);
        }
    };
    Panel panel({20, 20}, {.FixedScale = 1});
    const auto layer = Box("width: 20; height: 20; grayscale: 1; background-color: #f00");
    const auto broken = Box("width: 20; height: 20");
    broken
        ->OnDraw([](DrawContext& context) {
            context.Mesh({{{0, 0}}, {{20, 0}}, {{20, 20}}}, {0, 1, 2}, std::make_shared<Broken>());
        })
        .Keep();
    layer->Add(broken);
    panel.Root().Add(layer);
    panel.Tick(0);
    panel.Paint();
    broken->RemoveFromHierarchy();
    panel.Tick(0);
    // Gray and not red: the layer must be painted again with its effect, although the only change
    // is that its broken child has gone.
    EXPECT_EQ(At(panel.Paint(), 11, 11), 0xFF4C4C4C);
}

TEST(Renderer, ClipsTextToElementsWithHiddenOverflow) {
    Fonts::UseFixedMetrics();
    Panel panel({20, 20}, {.FixedScale = 1});
    panel.Root().InlineStyle().SetBackgroundColor(Color::Black);
    const auto label = std::make_shared<Label>("xxxx");
    label->SetProperty("style", "width: 10; color: #f00; font-size: 10; white-space: nowrap");
    panel.Root().Add(label);
    // The label is 10 wide, but its text reaches past x = 15, so the clip alone decides the color
    // there. Both rounds use the same panel, so the second one must notice that nothing but the
    // overflow has changed.
    for (const auto& [overflow, pixel] :
         {std::pair{Overflow::Visible, 0xFFFF0000}, {Overflow::Hidden, 0xFF000000}}) {
        label->InlineStyle().SetOverflow(overflow);
        panel.Tick(0);
        EXPECT_EQ(At(panel.Paint(), 5, 7), 0xFFFF0000);
        EXPECT_EQ(At(panel.Paint(), 15, 7), pixel);
    }
}

TEST(Renderer, ClipsScrolledTextToTheContentOfATextField) {
    Fonts::UseFixedMetrics();
    Panel panel({20, 20}, {.FixedScale = 1});
    panel.Root().InlineStyle().SetBackgroundColor(Color::Black);
    const auto field = std::make_shared<TextField>();
    field->SetProperty("style", "width: 20; padding: 0 5; color: #f00; font-size: 10");
    field->SetValue("xxxxxxxx");
    panel.Root().Add(field);
    panel.Tick(0);
    field->Focus();  // moves the caret to the end
    panel.Tick(0);
    EXPECT_EQ(At(panel.Paint(), 10, 7), 0xFFFF0000);
    // Pixel 2 lies in the left padding of 5, where letters that were scrolled out would show
    // without the clip.
    EXPECT_EQ(At(panel.Paint(), 2, 7), 0xFF000000);
}

TEST(Renderer, RendersCustomDrawing) {
    // The pixel that is checked has its center at x = 13.5, which the positions in these cases are
    // chosen around.
    const std::pair<std::function<void(DrawContext&)>, uint32_t> cases[] = {
        {[](DrawContext& c) {
             c.Painter.FillColor = {0, 0, 1, 1};
             c.Painter.BeginPath();
             c.Painter.Arc({10, 10}, 5, 0, 360);
             c.Painter.Fill();
         },
         0xFF0000FF},
        {[](DrawContext& c) {
             // From x = 0 to 20, the center at 13.5 lies at 0.675, between the two green stops.
             // With the ends swapped it would be partly blue.
             c.Painter.FillGradient =
                 GradientFill{{{{{0, 0, 1, 1}, 0}, {{0, 1, 0, 1}, 0.5f}, {{0, 1, 0, 1}, 1}}, {}},
                              {0, 0},
                              {20, 0}};
             c.Painter.BeginPath();
             c.Painter.Arc({10, 10}, 9, 0, 360);
             c.Painter.Fill();
         },
         0xFF00FF00},
        {[](DrawContext& c) {  // alternating black and white columns, 2 units wide
             engine::Image columns(2, 1);
             std::fill(columns.Pixels.begin(), columns.Pixels.end(), 255);
             // Clears the color bytes of the first pixel and leaves its alpha at 255, which makes
             // it opaque black.
             std::fill_n(columns.At(0, 0), 3, 0);
             // The two pixels are stretched to a width of 4, starting at -1.5. The center at 13.5
             // is 15 from there, or 3.75 repeats, which falls into the second, white half; the
             // tint turns white into magenta.
             c.Painter.FillPicture =
                 PictureFill{std::make_shared<Bitmap>(columns), {-1.5f, 0, 4, 20}, {1, 0, 1, 1}};
             c.Painter.BeginPath();
             c.Painter.Arc({10, 10}, 9, 0, 360);
             c.Painter.Fill();
             c.Keep();
         },
         0xFFFF00FF},
        {[](DrawContext& c) {
             c.Painter.LineWidth = 20;
             c.Painter.StrokeGradient =
                 Gradient{{{{1, 0, 0, 1}, 0}, {{0, 0, 1, 1}, 0.5f}}, {{1, 0}, {1, 1}}};
             c.Painter.BeginPath();
             c.Painter.MoveTo({0, 10});
             c.Painter.LineTo({20, 10});
             c.Painter.Stroke();
         },
         0xFF0000FF},
        {[](DrawContext& c) {
             const Vertex corners[] = {{{0, 0}, {0, 255, 0, 255}},
                                       {{20, 0}, {0, 255, 0, 255}},
                                       {{20, 20}, {0, 255, 0, 255}},
                                       {{0, 20}, {0, 255, 0, 255}}};
             // The two triangles share the diagonal from corner 0 to corner 2 and fill the panel.
             // Without an image, the tints alone give the color.
             c.Mesh({std::begin(corners), std::end(corners)}, {0, 1, 2, 0, 2, 3});
         },
         0xFF00FF00},
        {[](DrawContext& c) {
             engine::Image white(2, 2);
             std::fill(white.Pixels.begin(), white.Pixels.end(), 255);
             const auto image = std::make_shared<Bitmap>(white);
             const uint8_t tint[] = {255, 0, 255, 255};
             // The last pair is the position in the image, whose vertical coordinate is 1 at the
             // top edge. As the image is plain white, a flipped one would go unnoticed here.
             std::vector<Vertex> corners{{{0, 0}, {}, {0, 1}},
                                         {{20, 0}, {}, {1, 1}},
                                         {{20, 20}, {}, {1, 0}},
                                         {{0, 20}, {}, {0, 0}}};
             for (Vertex& corner : corners) std::copy(tint, tint + 4, corner.Tint);
             c.Mesh(corners, {0, 1, 2, 0, 2, 3}, image);
         },
         0xFFFF00FF},
    };
    for (const auto& [draw, pixel] : cases) {
        Panel panel({20, 20}, {.FixedScale = 1});
        panel.Root().InlineStyle().SetBackgroundColor(Color::Black);
        panel.Root().OnDraw(draw).Keep();
        panel.Tick(0);
        EXPECT_EQ(At(panel.Paint(), 13, 10), pixel) << &draw - &cases[0].first;
    }
}

TEST(Renderer, RepaintsALiveImageThatChangesTogetherWithAnElement) {
    struct Light final : Image {
        engine::Image Latest{1, 1};
        std::unique_ptr<Bitmap> Shown;
        uint64_t Changes = 0;
        // Counts the change after replacing the bitmap, so that a new version number tells the
        // renderer to fetch the pixels again. Must be called once before Pixels, because Shown
        // starts as null.
        void Turn(uint8_t gray) {
            std::fill(Latest.Pixels.begin(), Latest.Pixels.end(), gray);
            // The fill has also written the gray into alpha, so without this a gray of 0 would be
            // transparent instead of black.
            Latest.At(0, 0)[3] = 255;
            Shown = std::make_unique<Bitmap>(Latest);
            ++Changes;
        }
        Vector2 Size() override { return {1, 1}; }
        uint64_t Version() override { return Changes; }
        bool IsLive() const override { return true; }
        cairo_surface_t* Pixels(Rect& part) override { return Shown->Pixels(part); }
    };
    const auto light = std::make_shared<Light>();
    light->Turn(0);
    Panel panel({20, 20}, {.FixedScale = 1});
    panel.Root().OnDraw([&](DrawContext& context) { context.Image(light, {0, 0, 20, 20}); }).Keep();
    const auto corner = Box("width: 5; height: 5");
    panel.Root().Add(corner);
    panel.Tick(0);
    ASSERT_EQ(At(panel.Paint(), 10, 10), 0xFF000000);

    // Both changes fall into one frame, so the update for changed elements has to check live
    // images too. Pixel (10, 10) is outside the corner box, so repainting just the box would leave
    // it black.
    light->Turn(255);
    corner->InlineStyle().SetBackgroundColor(Color{1, 0, 0, 1});
    panel.Tick(0);
    EXPECT_EQ(At(panel.Paint(), 10, 10), 0xFFFFFFFF);
}

TEST(Renderer, PartialRepaintingMatchesAFullRepaint) {
    Fonts::UseFixedMetrics();
    Panel panel({80, 80}, {.FixedScale = 1});
    // The seed is fixed, so each run makes the same tree and the same changes, and a failing round
    // can be repeated.
    uint32_t random = 7;
    const auto next = [&](uint32_t below) {
        // A linear congruential generator that wraps around at 32 bits. The low bits of such a
        // sequence repeat quickly, so the result is taken from the upper 16.
        random = random * 1664525 + 1013904223;
        return (random >> 16) % below;
    };
    const auto color = [&] { return Color{next(5) / 4.f, next(5) / 4.f, next(5) / 4.f, 1}; };
    std::vector<ElementPtr> all{panel.Root().shared_from_this()};
    for (int i = 0; i < 40; ++i) {
        all.push_back(next(3) ? std::make_shared<Element>() : std::make_shared<Label>("text"));
        Style& style = all.back()->InlineStyle();
        style.SetPosition(Position::Absolute);
        style.SetLeft(float(next(60))), style.SetTop(float(next(60)));
        style.SetWidth(float(10 + next(50))), style.SetHeight(float(10 + next(50)));
        style.SetBackgroundColor(color());
        if (next(2)) all.back()->OnDraw([](DrawContext& context) { context.Keep(); }).Keep();
        // The new element is the last one, and size() - 1 leaves it out, so the parent is an older
        // element and no cycle can arise.
        all[next(all.size() - 1)]->Add(all.back());
    }
    for (int round = 0; round < 100; ++round) {
        // Skips the root at index 0. The vector also keeps the element alive while case 10 has it
        // out of the tree.
        const ElementPtr& one = all[1 + next(all.size() - 1)];
        Style& style = one->InlineStyle();
        switch (next(11)) {
            case 0:
                style.SetBackgroundColor(color());
                break;
            case 1:
                style.SetTranslate(Translation{float(next(20)), float(next(20))});
                break;
            case 2:
                style.SetOpacity(next(4) / 3.f);
                break;
            case 3:
                style.SetWidth(float(next(60)));
                break;
            case 4:
                style.SetOverflow(static_cast<Overflow>(next(2)));
                break;
            case 5:
                one->SendToBack();
                break;
            case 6:
                style.SetDisplay(static_cast<Display>(next(4) == 0));
                break;
            case 7:
                style.SetRotate(Vector3{0, 0, 90.f * next(4)});
                break;
            case 8:
                style.SetBlur(float(next(3)));
                break;
            case 9:
                style.SetGrayscale(float(next(2)));
                break;
            case 10: {
                const ElementPtr parent = one->Parent()->shared_from_this();
                one->RemoveFromHierarchy();
                panel.Tick(0);
                // If this paint is left out, two updates come before the next one, and the areas
                // affected by both must be repainted together.
                if (next(2)) panel.Paint();
                parent->Add(one);
                break;
            }
        }
        panel.Tick(0);
        const Picture& kept = panel.Paint();
        // Copied, because the panel's picture is painted again before the comparison.
        const std::vector<uint8_t> pixels(kept.Pixels, kept.Pixels + kept.Height * kept.Stride);
        // The old picture doesn't fit another size, so going to 81 and back gives one that is
        // painted as a whole.
        panel.SetPixels({81, 80});
        panel.Tick(0);
        panel.Paint();
        panel.SetPixels({80, 80});
        panel.Tick(0);
        const Picture& whole = panel.Paint();
        for (int i = 0; i < whole.Height * whole.Stride; ++i) {
            // The message turns the byte's index into a pixel: with a stride of 320, i = 1000 is x
            // = 1000 % 320 / 4 = 10 and y = 3.
            ASSERT_NEAR(pixels[i], whole.Pixels[i], 2)
                << round << " at " << i % whole.Stride / 4 << ", " << i / whole.Stride;
        }
    }
}
