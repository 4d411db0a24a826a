/*
 * Checks the packing of icons by writing small SVG files, running the packer and decoding single
 * pixels of its pictures. One test covers size, color, style sheet, references and errors, the
 * other the cache. Within a test, each step builds on the files that the earlier ones have left,
 * so the order matters.
 */
#include "engine/assets/PackIcons.h"

#include <gtest/gtest.h>

#include "base/Exception.h"
#include "base/Files.h"
#include "base/TestFolder.h"
#include "engine/graphics/Image.h"

namespace engine {
namespace {

TEST(PackIcons, CreatesAnImageAndAStyleClassForEachIcon) {
    const base::TestFolder folder;
    constexpr const char* svg = R"(<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 24 12">
        <path id="part" fill="#f80" fill-opacity=".5" d="M0 0h12v12H0z"/></svg>)";
    base::WriteFile(folder / "icons/items/half.svg", svg);
    PackIcons(folder / "icons", folder / "out");
    const Image image = DecodeImage(base::ReadFile(folder / "out/pictures/half.ui.png"));
    EXPECT_EQ(image.Width, 72);
    EXPECT_EQ(image.Height, 36);
    // The fill #f80 is 255, 136, 0, and half opacity is 127.5, rounded to 128. The tolerance of 1
    // below allows for the rounding when colors are multiplied by alpha and divided again.
    const uint8_t orange[] = {255, 136, 0, 128};
    for (int part = 0; part < 4; ++part) EXPECT_NEAR(image.At(9, 9)[part], orange[part], 1);
    // At 3 pixels per unit, x = 60 is unit 20, outside the square, which is 12 units wide.
    EXPECT_EQ(image.At(60, 9)[3], 0);
    EXPECT_EQ(base::ReadFile(folder / "out/styles/icons.css"),
              ".half { background-image: url(\"half\"); }\n");

    // Icons may refer to other files of their folder, or to parts of them, and these may do the
    // same.
    const auto show = [&](const std::string& name, const std::string& other) {
        base::WriteFile(
            folder / ("icons/items/" + name + ".svg"),
            R"(<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 24 12">)" + other + "</svg>");
    };
    show("first", R"(<use href="half.svg#part"/>)");
    show("second", R"(<image href="first.svg" width="24" height="12"/>)");
    // Makes a chain of four files: third, second, first and a part of half. None of them adds
    // opacity, so the alpha of 128 must come through unchanged.
    show("third", R"(<image href="second.svg" width="24" height="12"/>)");
    PackIcons(folder / "icons", folder / "out");
    for (const char* const name : {"first", "second", "third"}) {
        const std::string file = std::string("out/pictures/") + name + ".ui.png";
        EXPECT_NEAR(DecodeImage(base::ReadFile(folder / file)).At(9, 9)[3], 128, 1) << name;
    }

    // The first name has no file; the second makes the icon refer to itself.
    for (const char* const missing : {"nobody", "bad"}) {
        show("bad", std::string("<image href=\"") + missing + ".svg\"/>");
        EXPECT_THROW(PackIcons(folder / "icons", folder / "out"), base::FormatError) << missing;
    }
    // Replaces the circular icon by a truncated one, so that now the parser must fail.
    base::WriteFile(folder / "icons/items/bad.svg", "<svg");
    EXPECT_THROW(PackIcons(folder / "icons", folder / "out"), base::FormatError);
}

TEST(PackIcons, RendersOnlyChangedIcons) {
    const base::TestFolder folder;
    const auto draw = [&](const std::string& name, const std::string& content) {
        base::WriteFile(
            folder / "icons" / (name + ".svg"),
            R"(<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 24 24">)" + content + "</svg>");
    };
    // Packs all icons, not just the named one, and then returns the red value of one of its
    // pixels.
    const auto redOf = [&](const std::string& name) {
        PackIcons(folder / "icons", folder / "out", folder / "cache");
        return DecodeImage(base::ReadFile(folder / "out/pictures" / (name + ".ui.png")))
            .At(9, 9)[0];
    };
    // Each distinct picture is one file in the cache, so the count tells how many have been
    // painted so far.
    const auto painted = [&] { return base::ListFiles(folder / "cache").size(); };
    draw("whole", R"(<path fill="#f00" d="M0 0h24v24H0z"/>)");
    draw("cut", R"(<image href="whole.svg" width="24" height="24"/>)");
    draw("other", "");
    EXPECT_EQ(redOf("cut"), 255);
    // The second run must find all three pictures in the cache, which then still has 3 files.
    EXPECT_EQ(redOf("cut"), 255);
    EXPECT_EQ(painted(), 3);
    draw("whole", R"(<path fill="#00f" d="M0 0h24v24H0z"/>)");
    EXPECT_EQ(redOf("cut"), 0) << "must be rendered again when an image that it refers to changes";
    // Both "whole" and "cut" have new contents while "other" is reused: 3 + 2 = 5, as the old
    // pictures remain.
    EXPECT_EQ(painted(), 5);
}

}  // namespace
}  // namespace engine
