/*
 * Tests rich texts on three levels: what the parser makes of single strings, whether the tags in
 * the config files are known, and how the element wraps its text and explains its keywords in a
 * running interface. The config test reads its files by relative paths, so it depends on the
 * working directory. The tests of the element share a fixture of fixed width and replace its text
 * step by step.
 */
#include <gtest/gtest.h>

#include <functional>
#include <set>
#include <sstream>

#include "base/Files.h"
#include "base/Json.h"
#include "engine/device/Log.h"
#include "toolkit/controls/Label.h"
#include "ui/foundation/InterfaceTesting.h"
#include "ui/widgets/texts/KeywordsTesting.h"
#include "ui/widgets/texts/RichTextElement.h"
#include "ui/widgets/texts/RichTextParser.h"
#include "ui/widgets/texts/TrovBasicTooltip.h"

namespace ui {
namespace {

TEST(RichTextParser, SplitsTextAtLineBreakOpportunities) {
    // Segments are separated by "|", or by "+" if the line can't break between them.
    const std::pair<const char*, const char*> cases[] = {
        {"", ""},
        {"plain text only", "plain |text |only"},
        {"Hello [fire](keyword:burn) world", "Hello |<fire keyword burn>+ |world"},
        {"([fire](keyword:burn)).", "(+<fire keyword burn>+)."},
        {"[a](keyword:k1) [b](keyword:k2)", "<a keyword k1>+ |<b keyword k2>"},
        {"敵を[燃焼](keyword:burn)。", "敵を|<燃焼 keyword burn>+。"},
        {"one\n\ntwo", "one\n|\n|two"},
        {"[no close", "[no |close"},
        {"[x] y", "[x] |y"},
        {"[x](nocolon) z", "[x]|(nocolon) |z"},
        {"[x](k:)", "<x k >"},
        {"[x](:i)", "<x  i>"},
        {"[x](a)b:c)", "<x a)b c>"},
        {"<b>two words</b> and", "<b>two |<b>words</b> |and"},
        {"a <color=red>b [x](k:i) c</color>", "a |<color=red>b |<x k i>+<color=red> |<color=red>c"},
        {"1 <2> </b>", "1 |<2> |</|b>"},
    };
    for (const auto& [text, expected] : cases) {
        std::string result;
        for (const auto& segment : RichTextParser::Parse(text)) {
            // The first segment gets no separator, whatever its flag says. After the tag in "Hello
            // [fire](keyword:burn) world" the space may not begin a line, hence "+", but "world"
            // may, hence "|".
            if (!result.empty()) result += segment.MayBeginLine ? "|" : "+";
            result += segment.Kind == SegmentKind::Plaintext
                          ? segment.Text
                          : "<" + segment.Text + " " + segment.Tag + " " + segment.Id + ">";
        }
        EXPECT_EQ(result, expected) << text;
    }
}

using Tags = std::multiset<std::pair<std::string, std::string>>;  // kinds and ids

// The order of the tags doesn't matter to the result, but a tag that occurs twice counts twice.
Tags TagsIn(const std::string& text) {
    Tags tags;
    // No tag can do without "](", so other lines skip the parser.
    if (text.find("](") == std::string::npos) return tags;
    for (const auto& segment : RichTextParser::Parse(text)) {
        if (segment.Kind == SegmentKind::Tag) tags.emplace(segment.Tag, segment.Id);
    }
    return tags;
}

void ForEachLine(const char* folder, const std::function<void(const std::string& line)>& check) {
    for (const auto& file : base::ListFiles(folder)) {
        std::istringstream lines(base::ReadFile(file.Path));
        // Since the files are checked line by line, a tag is found only if it stands whole in one
        // line.
        for (std::string line; std::getline(lines, line);) check(line);
    }
}

TEST(RichTextParser, TheConfigTextsOnlyUseKnownTags) {
    const base::Json catalog = base::ParseJson(base::ReadFile("content/config/tags.json"));
    std::set<std::string> kinds;
    ForEachLine("content/config", [&](const std::string& line) {
        for (const auto& [kind, id] : TagsIn(line)) {
            kinds.insert(kind);
            // Kinds other than "keyword" and "tag" are held to the two ids of changes. An unknown
            // kind with such an id passes here, but fails the comparison of the kinds below.
            const bool isKnown =
                kind == "keyword" ? catalog["trov.assets.tags.common.Keyword"].contains(id)
                : kind == "tag"   ? catalog["trov.assets.tags.common.Tag"].contains(id)
                                  : id == "oversurge" || id == "upgrade";
            EXPECT_TRUE(isKnown) << line;
        }
    });
    // Also fails if one of the kinds no longer occurs in the config, so the test can't pass by
    // finding no tags.
    EXPECT_EQ(kinds, (std::set<std::string>{"changeIndicator", "keyword", "tag"}));

    ForEachLine("content/config/texts", [](const std::string& line) {
        const size_t equals = line.find(" = ");
        if (equals == std::string::npos) return;
        // Both sides of the " = " must use the same tags equally often, though their order may
        // differ.
        EXPECT_EQ(TagsIn(line.substr(0, equals)), TagsIn(line.substr(equals))) << line;
    });
}

class RichText : public testing::Test {
protected:
    RichText() {
        Panel.Root().Add(Text);
        // The narrow width makes the longer texts wrap, which the expected line breaks rely on.
        Text->InlineStyle().SetWidth(toolkit::Length(200));
    }

    /// Returns the visible text, with "/" between its lines.
    std::string Shown() {
        Test.Application.Run(2);
        std::string shown;
        float bottom = 0;
        for (const auto* const label : Text->All<toolkit::Label>()) {
            const toolkit::Rect place = label->WorldBound();
            // A label at or below the bottom of the current line opens a new line, whose bottom is
            // that of this first label. Empty labels count too, so "one\n\ntwo" comes out as
            // "one//two".
            if (place.y >= bottom) {
                if (bottom > 0) shown += "/";
                bottom = place.y + place.height;
            }
            shown += label->Text();
        }
        return shown;
    }

    // Declared before the interface, so the keywords exist when it is constructed and are
    // destroyed after it.
    TestKeywords Keywords;
    TestInterface Test;
    toolkit::Panel& Panel = Test.Interface.PanelOf({.FixedScale = 1});
    std::shared_ptr<RichTextElement> Text = std::make_shared<RichTextElement>();
};

TEST_F(RichText, FlowsAroundItsKeywords) {
    Text->SetRichText(
        "An attack that sets its target on [fire](keyword:burn), and [more](ghost:x)");
    // The kind "ghost" is unknown, so "more" disappears while the text around it stays.
    EXPECT_EQ(Shown(), "An attack that sets its target on /fire, and ");
    Text->SetRichText("敵の攻撃を避けると[燃焼](keyword:burn)が溜まり、次の一撃が強くなる。");
    // This text has no spaces, so the line has to break between its characters. Where it does is
    // left open.
    EXPECT_NE(Shown().find('/'), std::string::npos);
    Text->SetRichText("one\n\ntwo");
    EXPECT_EQ(Shown(), "one//two");
    Text->SetRichText("");
    EXPECT_EQ(Text->ChildCount(), 0);
}

TEST_F(RichText, KeywordsHaveTooltips) {
    std::string complaints;
    // Collects the logged errors: a known keyword must cause none, an unknown one must be named in
    // them.
    const auto listening = engine::Log::Listen([&](const engine::Log::Message& message) {
        if (message.Type == engine::LogType::Error) complaints += message.Text;
    });
    // Presses the first label and returns the title of the tooltip, or an empty text if there is
    // none. The title is read while the pointer is still down, and the run after its release gives
    // the tooltip time to close before the next press.
    const auto press = [&] {
        Test.Application.Run(2);
        const toolkit::Vector2 at = Text->Q<toolkit::Label>()->WorldBound().Center();
        Test.Touch(Panel, toolkit::PointerInput::Down, at);
        Test.RunSeconds(0.3f);
        auto* const tooltip = Panel.Root().Q<TrovBasicTooltip>();
        const std::string title = tooltip ? tooltip->Q<toolkit::Label>("title")->Text() : "";
        Test.Touch(Panel, toolkit::PointerInput::Up, at);
        Test.RunSeconds(0.3f);
        return title;
    };
    Text->SetRichText("[fire](keyword:burn)");
    EXPECT_EQ(press(), "Burn");
    // The color "FF7A59" is 255, 122 and 89 in decimal, so its red part is 1.
    EXPECT_EQ(Text->Q<toolkit::Label>()->ResolvedStyle().Color,
              (toolkit::Color{1, 122 / 255.f, 89 / 255.f, 1}));
    // Attaching the element again must leave the keyword with a working tooltip and log no error.
    Text->RemoveFromHierarchy();
    Panel.Root().Add(Text);
    EXPECT_EQ(press(), "Burn") << "after reattaching";
    EXPECT_EQ(complaints, "");

    // An unknown keyword keeps its text but gets no tooltip.
    Text->SetRichText("[water](keyword:flood)");
    EXPECT_EQ(press(), "");
    EXPECT_EQ(Shown(), "water");
    EXPECT_NE(complaints.find("'flood'"), std::string::npos);
}

}  // namespace
}  // namespace ui
