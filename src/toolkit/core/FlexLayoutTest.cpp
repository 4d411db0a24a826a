/*
 * Lays out small element trees in a panel and checks the resulting places. Two tests run tables of
 * cases: a helper parses the markup, ticks the panel once and prints the places as text, so that
 * each case is a string comparison. A third guards against a running time that multiplies with
 * every level of nesting. The last needs no expected numbers: it changes random styles in a random
 * tree and compares the result after each change with that of laying out everything again.
 */
#include "toolkit/core/FlexLayout.h"

#include <gtest/gtest.h>

#include "toolkit/controls/Documents.h"
#include "toolkit/controls/Dump.h"
#include "toolkit/core/Panel.h"
#include "toolkit/look/Fonts.h"

using namespace toolkit;

namespace {

/// Returns the positions and sizes of the document's elements a, b, c …, in a container "root" of
/// 200 by 100.
std::string PlacesIn(const std::string& style, const std::string& content) {
    Fonts::UseFixedMetrics();
    Documents documents([](const std::string&) { return std::nullopt; });
    const auto document = documents.Parse(
        "<ui:Document><ui:Element name='root' style='width: 200; "
        "height: 100; font-size: 10; " +
            style + "'>" + content + "</ui:Element></ui:Document>",
        "test.xml");
    Panel panel({400, 400}, {.FixedScale = 1});
    const auto instance = document->Instantiate();
    panel.Root().Add(instance);
    // The tick computes the layout, so the places can only be read after it.
    panel.Tick(0.016);
    std::string places;
    instance->Q("root")->Walk([&](Element& e) {
        const Rect& r = e.Layout();
        char text[80];
        // Positions are relative to the parent: a box at 0,0 with a padding of 5 has its child at
        // 5,5. Four significant digits keep rounding errors out of the comparison.
        std::snprintf(text, sizeof text, "%s%s %.4g,%.4g %.4gx%.4g", places.empty() ? "" : "; ",
                      e.Name().c_str(), r.x, r.y, r.width, r.height);
        // The walk starts at the root, which is left out, so `places` is still empty at the first
        // child and no separator precedes it. Elements without a name are kept and print as a
        // blank and their numbers.
        if (e.Name() != "root") places += text;
        return true;
    });
    return places;
}

// The parts are joined without escaping, so a single quote in a name or style would end the
// attribute early. `inside` is markup, which lets calls be nested.
std::string Box(const std::string& name, const std::string& style, const std::string& inside = "") {
    return "<ui:Element name='" + name + "' style='" + style + "'>" + inside + "</ui:Element>";
}

std::string Text(const std::string& name, const std::string& text, const std::string& style = "") {
    return "<ui:Label name='" + name + "' text='" + text + "' style='" + style + "'/>";
}

}  // namespace

TEST(FlexLayout, PlacesElements) {
    const std::string small = "width: 40; height: 20";
    // In a row of 200 these boxes leave 120 free. With space-around each box gets 60, half of it
    // on either side, so they start at 30 and 130. With space-evenly there are three gaps of 40,
    // so they start at 40 and 120.
    const std::string two = Box("a", small) + Box("b", small);
    const std::string row = "flex-direction: row;";
    struct Case {
        std::string Style, Content, Expected;
    };
    // Limits are applied before the rest is shared out: two boxes of 150 exceed the row by 100 and
    // would shrink to 100 each, but a minimum of 120 fixes the first, and the second takes the
    // remaining 80. Percentages refer to the space inside the padding: 50% of 100 - 2 * 10 is 40.
    // Insets of absolute elements count from the inner side of the border and ignore the padding:
    // with a border of 2 and a left inset of 20, x is 22, and the width is 200 - 4 - 10 - 20 =
    // 166.
    const Case cases[] = {
        // Direction, justification, alignment
        {"", Box("a", "height: 10") + Box("b", "height: 20"), "a 0,0 200x10; b 0,10 200x20"},
        {"flex-direction: column-reverse", two, "a 0,80 40x20; b 0,60 40x20"},
        {row, two, "a 0,0 40x20; b 40,0 40x20"},
        {"flex-direction: row-reverse", two, "a 160,0 40x20; b 120,0 40x20"},
        {row + "justify-content: center", two, "a 60,0 40x20; b 100,0 40x20"},
        {row + "justify-content: flex-end", two, "a 120,0 40x20; b 160,0 40x20"},
        {row + "justify-content: space-between", two, "a 0,0 40x20; b 160,0 40x20"},
        {row + "justify-content: space-around", two, "a 30,0 40x20; b 130,0 40x20"},
        {row + "justify-content: space-evenly", two, "a 40,0 40x20; b 120,0 40x20"},
        {row + "align-items: center", Box("a", small) + Box("b", small + "; align-self: flex-end"),
         "a 0,40 40x20; b 40,80 40x20"},
        // Growing and shrinking, up to a limit
        {row, Box("a", "flex-grow: 1") + Box("b", "flex-grow: 3"), "a 0,0 50x100; b 50,0 150x100"},
        {row, Box("a", "flex: 1; max-width: 30") + Box("b", "flex: 1"),
         "a 0,0 30x100; b 30,0 170x100"},
        {row, Box("a", "width: 150") + Box("b", "width: 150; flex-shrink: 0"),
         "a 0,0 50x100; b 50,0 150x100"},
        {row, Box("a", "width: 150; min-width: 120") + Box("b", "width: 150"),
         "a 0,0 120x100; b 120,0 80x100"},
        // Edges: a size includes padding and border
        {"padding: 10 20", Box("a", "height: 50%; margin: 5; padding: 3; border-width: 1"),
         "a 25,15 150x40"},
        {row, Box("a", small + "; margin-left: auto"), "a 160,0 40x20"},
        {row, Box("a", small + "; left: 5; top: -5"), "a 5,-5 40x20"},
        // Sizes determined by the content
        {"align-items: flex-start", Box("a", "padding: 5", Box("b", small)),
         "a 0,0 50x30; b 5,5 40x20"},
        {"align-items: flex-start",
         "<ui:Label name='a' text='four'/><ui:Label name='b' text='a b' style='width: 10'/>",
         "a 0,0 20x12; b 0,12 10x24"},
        {row,
         "<ui:Label name='a' text='thirty letters and some blanks and one more'/>" +
             Box("b", "width: 80; flex-shrink: 0"),
         "a 0,0 120x100; b 120,0 80x100"},
        // Wrapping
        {row + "flex-wrap: wrap", Box("a", "width: 150; height: 20") + two.substr(0),
         "a 0,0 150x20; a 150,0 40x20; b 0,20 40x20"},
        {row + "flex-wrap: wrap; align-content: center; justify-content: flex-end",
         Box("a", "width: 150; height: 20") + Box("b", "width: 60; height: 30"),
         "a 50,25 150x20; b 140,45 60x30"},
        // Absolute elements
        {"padding: 10; border-width: 2", Box("a", "position: absolute; inset: 5 10 15 20"),
         "a 22,7 166x76"},
        {"", Box("a", small + "; position: absolute; right: 10%; bottom: 0"), "a 140,80 40x20"},
        {"align-items: center; justify-content: center",
         Box("a", "position: absolute", Box("b", small)) + Box("c", "width: 10; height: 10"),
         "a 80,40 40x20; b 0,0 40x20; c 95,45 10x10"},
    };
    for (const Case& one : cases) {
        // A failed case doesn't stop the others. Its style and content are printed because all
        // cases share this line.
        EXPECT_EQ(PlacesIn(one.Style, one.Content), one.Expected) << one.Style << "\n"
                                                                  << one.Content;
    }
}

TEST(FlexLayout, FollowsTheRulesOfFlexbox) {
    const std::string row = "flex-direction: row;", rows = "flex-direction: row; flex-wrap: wrap;";
    // Without this, items are stretched across the container, which would hide the width that
    // follows from their content.
    const std::string start = "align-items: flex-start;";
    const std::string small = "width: 40; height: 20";
    struct Case {
        std::string Style, Content, Expected;
    };
    // 'Resume' is 30 wide, so its label stops shrinking there although the whole text would take
    // 60. Shrinking is weighted by the width without padding: boxes of 150 with 50 and 150 inside
    // share an excess of 100 as 25 and 75, which leaves 125 and 75. Shrink factors that add up to
    // less than 1 remove only that part of the excess: 300 in a row of 200 with a factor of 0.5
    // becomes 250.
    const Case cases[] = {
        // Words are never cut: not in a row, in a descendant of one, or in an absolute element.
        // Elements that clip their content may be narrower.
        {row, Text("a", "Resume 1,250") + Box("b", "width: 400"), "a 0,0 30x100; b 30,0 170x100"},
        {row, Box("a", "", Text("b", "1,250")) + Box("c", "width: 300"),
         "a 0,0 25x100; b 0,0 25x12; c 25,0 175x100"},
        {row, Text("a", "1,250", "flex: 1") + Box("b", "flex: 30"), "a 0,0 25x100; b 25,0 175x100"},
        {"", Box("a", "width: 5; height: 12", Text("b", "1,250", "position: absolute")),
         "a 0,0 5x12; b 0,0 25x12"},
        {row, Text("a", "Resume", "overflow: hidden") + Box("b", "width: 200; flex-shrink: 0"),
         "a 0,0 0x100; b 0,0 200x100"},
        // Reversed directions keep margins on their sides, but swap start and end
        {"flex-direction: row-reverse", Box("a", small + "; margin: 0 3 0 10") + Box("b", small),
         "a 157,0 40x20; b 107,0 40x20"},
        {"flex-direction: row; flex-wrap: wrap-reverse",
         Box("a", small) + Box("b", "width: 10; height: 30") +
             Box("c", "width: 10; height: 5; align-self: flex-end"),
         "a 0,80 40x20; b 40,70 10x30; c 50,70 10x5"},
        // An item may be higher than its row
        {row + "align-items: center", Box("a", "", Box("b", "width: 10; height: 140; flex: none")),
         "a 0,-20 10x140; b 0,0 10x140"},
        // The basis also counts in automatic sizes, unless it is a percentage
        {start, Box("a", "", Box("b", "flex-basis: 30; width: 5")), "a 0,0 5x30; b 0,0 5x30"},
        {start, Box("a", "", Box("b", "flex: 1; width: 5", Box("c", "height: 8"))),
         "a 0,0 5x8; b 0,0 5x8; c 0,0 5x8"},
        // Padding and border never shrink, and don't affect how much an item shrinks
        {row + start, Box("a", "width: 4; height: 4; padding: 5; border-width: 1"), "a 0,0 12x12"},
        {row, Box("a", "width: 150; padding: 0 50") + Box("b", "width: 150"),
         "a 0,0 125x100; b 125,0 75x100"},
        {row, Box("a", "width: 300; flex-shrink: 0.5"), "a 0,0 250x100"},
        // Heights are computed at the final width
        {start, Box("a", "max-width: 25", Text("b", "four four")), "a 0,0 25x24; b 0,0 25x24"},
        {row + start, Box("a", "", Box("b", "height: 100%", Box("c", small)) + Box("d", small)),
         "a 0,0 40x40; b 0,0 40x20; c 0,0 40x20; d 0,20 40x20"},
        // Margins
        {start, Box("a", row, Box("b", small + "; margin-right: -10") + Box("c", small)),
         "a 0,0 70x20; b 0,0 40x20; c 30,0 40x20"},
        {"", Box("a", small + "; position: absolute; inset: 0; margin: auto"), "a 80,40 40x20"},
    };
    for (const Case& one : cases) {
        EXPECT_EQ(PlacesIn(one.Style, one.Content), one.Expected) << one.Style << "\n"
                                                                  << one.Content;
    }
}

// If each level laid out its child just twice, 40 levels would need 2^40 passes, about a trillion.
// There is no time limit here, so such a regression shows as a test that doesn't finish.
TEST(FlexLayout, NestedPercentagesDoNotTakeExponentialTime) {
    std::string nested = Box("a", "height: 10");
    for (int level = 0; level < 40; ++level) nested = Box("", "padding-left: 1%", nested);
    // Each level leaves 99% of the width to the next, so the innermost padding, and with it the x
    // of a, is 2 * 0.99^39, about 1.351.
    EXPECT_NE(PlacesIn("", nested).find("a 1.3"), std::string::npos);
}

TEST(FlexLayout, IncrementalLayoutMatchesAFullLayout) {
    Fonts::UseFixedMetrics();
    Panel panel({400, 400}, {.FixedScale = 1});
    std::vector<ElementPtr> all{panel.Root().shared_from_this()};
    // The fixed seed makes every run use the same tree and changes, so a failing round can be
    // reproduced.
    uint32_t random = 1;
    const auto next = [&](uint32_t below) {
        // The product wraps around at 32 bits, which is well defined for unsigned numbers. The
        // upper half is used because the low bits of such a generator repeat after short periods.
        random = random * 1664525 + 1013904223;
        return (random >> 16) % below;
    };
    for (int i = 0; i < 60; ++i) {
        all.push_back(std::make_shared<Element>());
        // The new element is already the last in the list, so the range excludes it. Its parent is
        // thus an earlier element, which rules out cycles and connects everything to the root at
        // index 0.
        all[next(all.size() - 1)]->Add(all.back());
    }
    for (int round = 0; round < 200; ++round) {
        // Skips the root, whose style stays untouched. Changes are never undone, so later rounds
        // work on increasingly mixed styles.
        const ElementPtr& one = all[1 + next(all.size() - 1)];
        Style& style = one->InlineStyle();
        switch (next(9)) {
            case 0:
                style.SetWidth(float(next(100)));
                break;
            case 1:
                style.SetHeight(Length::Percent(next(100)));
                break;
            case 2:
                style.SetFlexGrow(next(3));
                break;
            case 3:
                style.SetFlexDirection(static_cast<FlexDirection>(next(4)));
                break;
            case 4:
                style.SetDisplay(next(3) ? Display::Flex : Display::None);
                break;
            case 5:
                style.SetPadding(float(next(10)));
                break;
            case 6:
                style.SetPosition(next(4) ? Position::Relative : Position::Absolute);
                break;
            case 7:
                style.SetAlignItems(static_cast<Align>(1 + next(4)));
                break;
            case 8:
                style.SetInset(float(next(20)));
                break;
        }
        panel.Tick(0.016);
        // Must be taken before everything is marked, as the next tick overwrites the incremental
        // result.
        const std::string kept = Dump(panel.Root());
        for (const ElementPtr& element : all) element->MarkForLayout();
        panel.Tick(0.016);
        // Stops at the first mismatch and prints its round.
        ASSERT_EQ(kept, Dump(panel.Root())) << round;
    }
}
