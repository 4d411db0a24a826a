/*
 * Checks how text is parsed, shaped, broken into lines and mapped to positions. Most checks pass a
 * string through `RichText::Parse` and `ShapedText`, and those about lines or positions go on to a
 * `TextBlock` at font size 10. The choice between fixed and real font metrics is global state, so
 * a test sets the one it needs before it shapes text. Expected widths and rectangles rest on 5
 * units per character and 12 per line.
 */
#include "toolkit/look/TextBlock.h"

#include <gtest/gtest.h>

using namespace toolkit;

namespace {

// Turns real font metrics on for one scope. The destructor restores the fixed ones even when a
// failed `ASSERT` leaves the test early.
struct RealFonts {
    RealFonts() { Fonts::UseFixedMetrics(false); }
    ~RealFonts() { Fonts::UseFixedMetrics(); }
};

std::shared_ptr<ShapedText> Shape(const std::string& text, bool tags = false) {
    return std::make_shared<ShapedText>(RichText::Parse(text, tags), TextStyle());
}

/// Returns the lines as they are displayed, from left to right.
std::string Lines(const std::string& text, float width, WhiteSpace space = WhiteSpace::Normal) {
    TextStyle style;
    style.FontSize = 10;
    style.WhiteSpace = space;
    const TextBlock block(Shape(text), width, style);
    std::string result;
    for (const TextBlock::Line& line : block.Lines()) {
        // Comparing addresses puts the separator between lines even if a line has no glyphs, so
        // "a\n\nb" gives "a||b".
        if (&line != &block.Lines().front()) result += '|';
        for (const auto& placed : line.Runs) {
            const GlyphRun& run = block.Shaped().Runs()[placed.Run];
            for (uint32_t i = placed.First; i < placed.Last; ++i) {
                size_t at = run.Glyphs[i].At;
                // Copies the character's first byte and then its UTF-8 continuation bytes, which
                // have the form 10xxxxxx. A glyph that stood for several characters would add only
                // the first.
                do result += text[at++];
                while (at < text.size() && (text[at] & 0xC0) == 0x80);
            }
        }
    }
    return result;
}

}  // namespace

TEST(TextBlock, BreaksLines) {
    Fonts::UseFixedMetrics();  // 5 units per character
    // Text, width and expected lines. At width 15 three characters fit, so "three" has to be split
    // into "thr" and "ee". Right-to-left results list the last letter first, while the digits of a
    // number keep their order.
    const std::tuple<std::string, float, std::string> cases[] = {
        {"one two three", 100, "one two three"},
        {"one two three", 35, "one two|three"},
        {"one two three", 40, "one two|three"},  // a space may exceed the width
        {"one two three", 15, "one|two|thr|ee"},
        {"a\n\nb", 100, "a||b"},
        {"漢字仮名", 10, "漢字|仮名"},
        {"港の首位に立つのは", 30, "港の首位に|立つのは"},  // not broken within a phrase
        {"相棒を選ぼう", 20, "相棒を|選ぼう"},
        {"二度目の必殺技", 30, "二度目の|必殺技"},
        {"灰を捧げましょう", 35, "灰を|捧げましょう"},
        {"もう一度お試しください", 40, "もう一度|お試しください"},
        {"どれもみんなすきだ", 40, "どれも|みんなすきだ"},
        {"石をよこした", 20, "石を|よこした"},
        {"返事は「はい」と", 25, "返事は|「はい」と"},
        {"段階は（現在5）", 35, "段階は|（現在5）"},
        {"おめでとう", 20, "おめでと|う"},  // a word that is longer than a line
        {"", 10, ""},
        // Right-to-left text, with a number and parts in the other direction
        {"אבג דהו", 100, "והד גבא"},
        {"אבג דהו", 20, "גבא|והד"},
        {"a אב 12 b", 100, "a 12 בא b"},
    };
    for (const auto& [text, width, lines] : cases) EXPECT_EQ(Lines(text, width), lines) << text;
    // Only the newline ends a line here, although width 10 holds just two characters.
    EXPECT_EQ(Lines("one two\nthree", 10, WhiteSpace::Pre), "one two|three");
}

TEST(TextBlock, ParsesTags) {
    const std::tuple<std::string, std::string, std::string> cases[] = {
        {"a<b>b<u>c</u></b>d", "abcd", "0-1 1-2b 2-3bu 3-4"},
        {"<link=\"x\">go</link>", "go", "0-2 x"},
        {"<color=#f00>r</color>", "r", "0-1 red"},
        {"1 < 2 <c> </b> <color=none>", "1 < 2 <c> </b> <color=none>", "0-27"},
        {"<b>open", "open", "0-4b"},
    };
    for (const auto& [text, plain, spans] : cases) {
        const RichText rich = RichText::Parse(text, true);
        std::string found;
        for (const TextSpan& span : rich.Spans) {
            // Writes a span as its byte range plus its formatting, such as "1-2b". " red" only
            // shows that some color is set, not which one.
            found += (found.empty() ? "" : " ") + std::to_string(span.Begin) + "-" +
                     std::to_string(span.End) + (span.Bold ? "b" : "") +
                     (span.Underlined ? "u" : "") + (span.Color ? " red" : "") +
                     (span.Link.empty() ? "" : " " + span.Link);
        }
        EXPECT_EQ(rich.Plain, plain);
        EXPECT_EQ(found, spans) << text;
    }
    EXPECT_EQ(RichText::Parse("<b>x</b>", false).Plain, "<b>x</b>");
    std::string nested;
    for (int i = 0; i < 100; ++i) nested += "<b>";
    // The first 32 nested tags are applied, and the other 68 stay in the text as they are.
    EXPECT_EQ(RichText::Parse(nested, true).Plain, nested.substr(3 * 32));
    // Each of these could begin a tag that never ends.
    EXPECT_EQ(RichText::Parse(std::string(1 << 20, '<'), true).Plain.size(), 1 << 20);
}

TEST(TextBlock, ShapesComplexScripts) {
    const RealFonts real;
    // Letters that are joined or reordered when they are adjacent, which changes their glyphs.
    const std::pair<std::string, std::string> cases[] = {
        {"\u0628\u0628", "\u0628"},        // Arabic
        {"\u0915\u094D\u0937", "\u0915"},  // Devanagari
    };
    for (const auto& [together, alone] : cases) {
        const auto text = Shape(together), one = Shape(alone);
        ASSERT_FALSE(text->Runs().empty());
        EXPECT_NE(text->Runs()[0].Glyphs[0].Id, one->Runs()[0].Glyphs[0].Id) << together;
    }
    for (const std::string name :
         {"Zoë", "Łukasz", "Иван", "李小龙", "김민준", "أحمد", "דוד", "สมชาย", "अमित"}) {
        const auto text = Shape(name);
        for (const GlyphRun& run : text->Runs()) {
            ASSERT_NE(run.Font, nullptr);
            // Glyph 0 is the one a font shows for characters it lacks.
            for (const Glyph& glyph : run.Glyphs) EXPECT_NE(glyph.Id, 0u) << name;
        }
    }
}

TEST(TextBlock, StaysInItsLine) {
    const RealFonts real;
    std::string marks = "a";
    for (int i = 0; i < 50; ++i) marks += "\u0301\u0323";
    const auto text = Shape(marks);
    // Some of the 100 marks must remain, or the limit on their offsets would prove little.
    EXPECT_GT(text->Runs()[0].Glyphs.size(), 4u);
    for (const Glyph& glyph : text->Runs()[0].Glyphs) EXPECT_LE(std::abs(glyph.y), 0.5f);
    EXPECT_EQ(Shape("a\tb\r")->Text().Plain, "a b ");
}

TEST(TextBlock, DrawsAnEllipsisInTheFontOfTheTextBeforeIt) {
    const RealFonts real;
    EXPECT_EQ(Shape("敗北…")->Runs().size(), 1u);
}

TEST(TextBlock, ConvertsBetweenPositionsAndCharacters) {
    Fonts::UseFixedMetrics();
    TextStyle style;
    style.FontSize = 10;
    // At width 40 the plain text "abc def ghi" wraps before "ghi", which starts at byte 8.
    const TextBlock block(Shape("abc def <link=x>ghi</link>", true), 40, style);
    const Vector2 box{60, 24};
    EXPECT_EQ(block.ByteAt({11, 3}, box, TextAlign::UpperLeft), 2u);
    EXPECT_EQ(block.ByteAt({500, 3}, box, TextAlign::UpperLeft), 8u);
    EXPECT_EQ(block.CaretAt(1, box, TextAlign::UpperLeft), (Rect{5, 0, 0, 12}));
    // "ghi" is 15 wide and starts at 45 in the box of 60, so the caret before "h" is at 50.
    EXPECT_EQ(block.CaretAt(9, box, TextAlign::UpperRight), (Rect{50, 12, 0, 12}));
    const TextSpan* link = block.SpanAt({50, 15}, box, TextAlign::UpperRight);
    ASSERT_NE(link, nullptr);
    EXPECT_EQ(link->Link, "x");
    EXPECT_EQ(block.SpanAt({5, 15}, box, TextAlign::UpperRight), nullptr);
}

TEST(TextBlock, FindsTheAreasOfSelectedText) {
    Fonts::UseFixedMetrics();
    TextStyle style;
    style.FontSize = 10;
    // Text, first byte, end byte and expected areas. Hebrew letters take two bytes each. In the
    // last case bytes 1 to 5 are "b", the space and the first Hebrew letter, which is displayed at
    // the far right, so one range gives two areas.
    const std::tuple<std::string, uint32_t, uint32_t, std::vector<Rect>> cases[] = {
        {"abc def ghi", 8, 10, {{0, 12, 10, 12}}},
        {"abc def ghi", 4, 9, {{20, 0, 15, 12}, {0, 12, 5, 12}}},
        {"אבג", 0, 6, {{0, 0, 15, 12}}},
        {"אבג", 0, 2, {{10, 0, 5, 12}}},
        {"ab אבג", 1, 5, {{5, 0, 10, 12}, {25, 0, 5, 12}}},
    };
    for (const auto& [text, begin, end, areas] : cases) {
        const TextBlock block(Shape(text), 40, style);
        EXPECT_EQ(block.AreasOf(begin, end, {40, 24}, TextAlign::UpperLeft), areas) << text;
    }
}
