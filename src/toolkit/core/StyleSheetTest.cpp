/*
 * Checks how style sheets reach the elements of a panel: which rule wins, how tokens are replaced,
 * how classes, states and ancestors select, how transitions run and how faults are reported. Each
 * test parses sheet text, adds the sheet to an element above the styled one, and reads the
 * resolved style after ticking the panel. Two tests run a table of steps on one tree. There each
 * step builds on the classes, states and time that the steps before it left, so they can't be
 * reordered or removed on their own.
 */
#include "toolkit/core/StyleSheet.h"

#include <gtest/gtest.h>

#include "engine/device/Log.h"
#include "toolkit/core/Panel.h"

using namespace toolkit;

namespace {

// Joins the logged messages with "; ", so that a test notices a second report as well as the
// first. `all` is declared first because members are destroyed in reverse: the string outlives the
// listener that writes to it through `this`.
struct Reports {
    std::string all;
    base::Subscription listening = engine::Log::Listen([this](const engine::Log::Message& message) {
        all += (all.empty() ? "" : "; ") + message.Text;
    });
};

}  // namespace

// Among equal selectors the later rule wins. A name outweighs classes, so `#it` beats
// `.label.big.label`, and `*` loses although it comes last. `.outer > .label` leaves the width at
// 0 because `middle` lies between the two.
TEST(StyleSheet, TheMostSpecificRuleWins) {
    Panel panel({100, 100});
    const auto outer = std::make_shared<Element>(), middle = std::make_shared<Element>(),
               label = std::make_shared<Element>();
    outer->AddClass("outer");
    middle->AddClass("middle");
    label->SetName("it");
    label->AddClass("label");
    label->AddClass("big");
    panel.Root().Add(outer);
    outer->Add(middle);
    middle->Add(label);

    // The width of "it" with each of these style sheets, which are added to the outermost element.
    const std::pair<const char*, float> cases[] = {
        {".label { width: 1px }", 1},
        {"ui|Element { width: 2px }", 2},
        {"ui|Element { width: 2 } .label { width: 1 } * { width: 3 }", 1},
        {".label.big { width: 1 } .label { width: 2 }", 1},
        {"#it { width: 1 } .label.big.label { width: 2 }", 1},
        {".outer .label { width: 1 } .label { width: 2 }", 1},
        {".outer > .label { width: 1 }", 0},
        {".outer > .middle > .label, .none { width: 1 }", 1},
        {".outer .middle > #it { width: 1 }", 1},
        {".label { width: 1 } .label { width: 2 }", 2},
        {".label:hover { width: 1 }", 0},
        {".label:disabled { width: 1 }", 0},
        {"/* .label { width: 1 } */ .label { /* ; } */ width: 2 }", 2},
    };
    for (const auto& [text, width] : cases) {
        const auto holder = std::make_shared<Element>();
        holder->AddStyleSheet(StyleSheet::Parse(text, "test"));
        // Takes the same three elements out of the preceding holder, so that the label is below
        // the sheet of this case only.
        holder->Add(outer);
        panel.Root().Add(holder);
        panel.Tick(0);
        EXPECT_EQ(label->ResolvedStyle().Width.Value, width) << text;
    }
}

TEST(StyleSheet, ReplacesTokensByTheirValues) {
    const StyleSheetPtr tokens =
        StyleSheet::Parse(":root { --line: #f00; --gap: 4px; --edge: var(--gap) 8px }", "tokens");
    Panel panel({100, 100});
    const auto it = std::make_shared<Element>();
    it->AddClass("it");
    panel.Root().Add(it);
    panel.Root().AddStyleSheet(StyleSheet::Parse(R"(
        :root { --gap: 5px }
        .it { margin: var(--edge) var(--gap); color: var( --line ); --glow: var(--line) })",
                                                 "sheet", tokens->Tokens()));
    panel.Tick(0);
    const Resolved& style = it->ResolvedStyle();
    // `--edge` got its value in its own sheet, where `--gap` is 4px, so it stays "4px 8px"
    // although the second sheet sets `--gap` to 5px. The margin becomes "4px 8px 5px": top 4, left
    // and right 8, bottom 5.
    EXPECT_EQ(style.MarginTop, Length(4));
    EXPECT_EQ(style.MarginRight, Length(8));
    EXPECT_EQ(style.MarginBottom, Length(5));
    EXPECT_EQ(style.Color, (Color{1, 0, 0, 1}));
    EXPECT_EQ(it->CustomStyle<Color>("--glow"), (Color{1, 0, 0, 1}));
}

TEST(StyleSheet, StylesDependOnClassesStatesAndTheTree) {
    Panel panel({100, 100}, {.FixedScale = 1});
    const auto outer = std::make_shared<Element>(), inner = std::make_shared<Element>();
    outer->Add(inner);
    panel.Root().Add(outer);
    panel.Root().AddStyleSheet(StyleSheet::Parse(R"(
        .red { color: red; opacity: 0.5; }
        .on .inner { width: 10; }
        .inner { height: 100; }
        .inner:hover { width: 20; }
        .inner:disabled { width: 30; }
        .inner:checked { width: 40; })",
                                                 "test"));
    inner->AddClass("inner");
    // The height of 50 is inside `inner`, which is 100 high, so `x` alone decides: 5 is within its
    // width of 10, 500 is outside the panel.
    const auto hover = [&](float x) {
        panel.Push(PointerInput{.Position = {x, 50}});
        panel.Tick(0);
    };
    struct Step {
        std::function<void()> Act;
        float Red, Opacity, Width;  // of `inner`
    };
    // Disabling `outer` also makes `inner` match `:disabled`. Of the state rules that match, the
    // last one in the sheet wins: hovered, disabled and checked together give 40. The inline width
    // of 5 beats them until it is cleared. The pointer stays where it is meanwhile, so the width
    // falls back to 20, and to 10 only once the pointer has left.
    const Step steps[] = {
        {[] {}, 0, 1, 0},
        {[&] { outer->AddClass("red"); }, 1, 1, 0},  // only the color is inherited
        {[&] { inner->InlineStyle().SetColor(Color::Black); }, 0, 1, 0},
        {[&] { inner->InlineStyle().SetColor({}); }, 1, 1, 0},
        {[&] { outer->AddClass("on"); }, 1, 1, 10},
        {[&] { hover(5); }, 1, 1, 20},
        {[&] { outer->SetEnabled(false); }, 1, 1, 30},
        {[&] { inner->SetChecked(true); }, 1, 1, 40},
        {[&] { inner->InlineStyle().SetWidth(5); }, 1, 1, 5},
        {[&] { inner->InlineStyle().SetWidth({}), outer->RemoveClass("red"); }, 0, 1, 40},
        {[&] { inner->AddClass("red"), inner->SetChecked(false), outer->SetEnabled(true); }, 1, 0.5,
         20},
        {[&] { hover(500), panel.Tick(0); }, 1, 0.5, 10},
    };
    for (const Step& step : steps) {
        step.Act();
        panel.Tick(0);
        const Resolved& style = inner->ResolvedStyle();
        // The pointer difference is the index of the step, which tells the failing one apart.
        EXPECT_EQ(style.Color.r, step.Red) << &step - steps;
        EXPECT_EQ(style.Opacity, step.Opacity) << &step - steps;
        // Until `outer` has the class "on", no rule sets the width. It is auto then and counts as
        // 0.
        EXPECT_EQ(style.Width.IsAuto() ? 0 : style.Width.Value, step.Width) << &step - steps;
    }
}

TEST(StyleSheet, TransitionsLeadToTheNewStyle) {
    Panel panel({100, 100}, {.FixedScale = 1});
    const auto box = std::make_shared<Element>();
    panel.Root().AddStyleSheet(StyleSheet::Parse(R"(
        .box { transition: opacity 1s Linear 0.5s, width 200ms Linear; }
        .gone { opacity: 0; width: 50px; height: 10px }
        .wide { width: 100px; })",
                                                 "test"));
    box->AddClass("box");
    box->AddClass("wide");
    panel.Root().Add(box);
    struct Step {
        std::function<void()> Act;
        double Seconds;
        float Opacity, Width, Height;
    };
    // The seconds add up over the steps. The width runs from 0 to 0.2 s, so it is 75 at 0.1 s. The
    // opacity waits until 0.5 s, then is 0.5 at 1 s and 0.25 at 1.25 s. Adding "other" doesn't
    // change the target values, so nothing may restart. Removing "gone" leads back from 0.25 to 1,
    // which takes 1.5 s with the delay and fits into the last 2 s. The height isn't in the list
    // and jumps.
    const Step steps[] = {
        {[] {}, 0, 1, 100, 0},  // no transition to the initial style
        {[&] { box->AddClass("gone"), box->RemoveClass("wide"); }, 0, 1, 100, 10},
        {[] {}, 0.1, 1, 75, 10},
        {[&] { box->AddClass("other"); }, 0.4, 1, 50, 10},
        {[] {}, 0.5, 0.5, 50, 10},
        {[&] { box->InlineStyle().SetWidth(7); }, 0.25, 0.25, 7, 10},
        {[&] { box->RemoveClass("gone"); }, 0, 0.25, 7, 0},
        {[] {}, 2, 1, 7, 0},
    };
    for (const Step& step : steps) {
        step.Act();
        panel.Tick(step.Seconds);
        const Resolved& style = box->ResolvedStyle();
        EXPECT_NEAR(style.Opacity, step.Opacity, 1e-4) << &step - steps;
        EXPECT_NEAR(style.Width.Value, step.Width, 1e-3) << &step - steps;
        EXPECT_EQ(style.Height.Of(0), step.Height) << &step - steps;
    }
}

TEST(StyleSheet, ReportsErrorsWithTheirLineAndKeepsTheRest) {
    // Lines count from 1. A missing "}" is reported at the line where the text ends, and the
    // declarations before it still apply.
    const std::pair<const char*, const char*> cases[] = {
        {".a { width: 10em; height: 5 }", "x.css:1: \"10em\" isn't a valid value for \"width\""},
        {".a {\n  widht: 10;\n height: 5 }", "x.css:2: unknown style \"widht\""},
        {"\n.a > { width: 1 } .a { height: 5 }", "x.css:2: \".a >\" isn't a valid selector"},
        {".a:hoover { } .a { height: 5 }", "x.css:1: \".a:hoover\" isn't a valid selector"},
        {".a { height: 5; \n", "x.css:2: a \"}\" is missing"},
        {".a { height: 5 }\n.b", "x.css:2: \".b\" has no \"{\""},
        {".a { color: #12345; height: 5 }",
         "x.css:1: \"#12345\" isn't a valid value for \"color\""},
        {".a { width: var(--b); height: 5 }", "x.css:1: unknown token \"--b\""},
    };
    for (const auto& [text, fault] : cases) {
        // Has to listen before `Parse`, which reports while it reads. A new one for each case
        // starts with an empty text.
        Reports reports;
        const StyleSheetPtr sheet = StyleSheet::Parse(text, "x.css");
        EXPECT_EQ(reports.all, fault);
        Panel panel({100, 100});
        const auto a = std::make_shared<Element>();
        a->AddClass("a");
        panel.Root().AddStyleSheet(sheet);
        panel.Root().Add(a);
        panel.Tick(0);
        // Each text also sets a height of 5 outside its faulty part, which must survive.
        EXPECT_EQ(a->ResolvedStyle().Height, Length(5)) << text;
    }
}
