/*
 * Tests the text widgets in a panel: time is advanced by frames or seconds, and then labels,
 * classes or places on the screen are compared. Widgets are loaded from their layouts with Show or
 * created directly and added to the panel. Several tests take a widget out of the panel, and some
 * put it back, since countdowns and animations have to cope with both.
 */
#include "economy/objectives/ObjectiveWithState.h"
#include "platform/testing/Parse.h"
#include "toolkit/controls/Dump.h"
#include "toolkit/controls/Label.h"
#include "ui/widgets/WidgetTesting.h"
#include "ui/widgets/texts/AnimatedContainer.h"
#include "ui/widgets/texts/AnimatedValueLabel.h"
#include "ui/widgets/texts/ComicBurst.h"
#include "ui/widgets/texts/Requirement.h"
#include "ui/widgets/texts/StatElement.h"
#include "ui/widgets/texts/TimerLabel.h"
#include "ui/widgets/texts/TrovBasicTooltip.h"
#include "zek/services/objectives/game/v1/objectives.pb.h"

namespace ui {
namespace {

using namespace std::chrono_literals;

class TextWidgets : public WidgetTest {
protected:
    // The label must exist in the current document, as the result of the lookup is used directly.
    std::string TextOf(const char* label) { return Document->Q<toolkit::Label>(label)->Text(); }
};

TEST_F(TextWidgets, ATimerContinuesAfterReattaching) {
    auto& timer = Show<TimerLabel>("TimerLabel");
    // 29 hours are 1 day and 5 hours. The extra 30 minutes keep the hour from changing while the
    // test runs.
    timer.SetTimerData(
        {AvailabilityWindow::ServerNow() + 29h + 30min, TimerLabelState::URGENT, "In"});
    EXPECT_EQ(TextOf("label"), "In 1D 5H");
    Document->RemoveFromHierarchy();
    // Attaching starts a new countdown from the stored data.
    Panel.Root().Add(Document);
    EXPECT_EQ(TextOf("label"), "In 1D 5H");
    // Replaces the whole data, so the prefix goes too, and without an expiry no countdown starts.
    timer.SetTimerData({.State = TimerLabelState::EXPIRED});
    EXPECT_EQ(TextOf("label"), "");
    EXPECT_TRUE(timer.HasClass("expired") && !timer.HasClass("urgent"));
}

TEST_F(TextWidgets, ANumberCountsUpToItsNewValue) {
    auto& value = Show<AnimatedValueLabel>("AnimatedValueLabel");
    const auto countTo = [&](const char* text) {
        value.SetValue(text);
        std::string shown = TextOf("value-label");
        // Follows the label for 60 frames and adds its text unless the collected string already
        // ends with it, so a number that stays for several frames appears once.
        for (int frame = 0; frame < 60; ++frame) {
            Test.Application.Run(1);
            if (const auto now = TextOf("value-label"); !shown.ends_with(now)) shown += " " + now;
        }
        return shown;
    };
    value.SetValue("0", true);
    EXPECT_EQ(countTo("10"), "0 2 4 6 8 10");
    // A lower value is shown at once, without counting, and the difference 7 - 10 appears in a
    // label of its own.
    EXPECT_EQ(countTo("7"), "10 7");
    EXPECT_EQ(TextOf("decrease-label"), "-3");
    // A text that isn't a number leaves the old value on display.
    EXPECT_EQ(countTo("many"), "7");
    EXPECT_TRUE(countTo("-2000000000").ends_with(" -2000000000"));
    value.SetValue("5");
    // Removal before the counting is over must leave the final value, not an intermediate one.
    Document->RemoveFromHierarchy();
    EXPECT_EQ(TextOf("value-label"), "5");
}

TEST_F(TextWidgets, ABurstRemovesItself) {
    auto& burst = Show<ComicBurst>("ComicBurst");
    EXPECT_TRUE(burst.HasClass("hidden"));
    // The label of the first call comes back with the fourth, after two others.
    EXPECT_EQ(
        std::string(burst.GetLabel()) + burst.GetLabel() + burst.GetLabel() + burst.GetLabel(),
        "3213");
    burst.DoRemoveOnComplete = true;
    burst.Show();
    // The animation ends between 0.9 s and 1.1 s, and the whole document leaves the panel with it.
    Test.RunSeconds(0.9f);
    EXPECT_TRUE(Document->GetPanel());
    Test.RunSeconds(0.2f);
    EXPECT_FALSE(Document->GetPanel());
}

TEST_F(TextWidgets, RequirementsShowWhetherTheyAreMetOrTheirProgress) {
    const auto list = std::make_shared<RequirementList>();
    Panel.Root().Add(list);
    list->SetData({{true, "Win", ""}, {false, "", "3/5"}});
    Test.Application.Run(2);
    // The check mark appears in the met row alone, and the status in the row that was given one.
    EXPECT_EQ(toolkit::DumpContent(*list), R"(RequirementList
  ui:TemplateInstance .requirement-row
    Requirement .row
      ui:Element .requirement__box
        ui:Element #check .requirement__check .icon-check
      ui:Element #requirement-label .requirement__label
        RichTextElement
          ui:Element .rich-text__line
            RichTextSegmentPlaintext
              ui:Label #label .rich-plaintext "Win"
  ui:TemplateInstance
    Requirement .row
      ui:Element .requirement__box
      ui:Element #requirement-label .requirement__label
        RichTextElement
      ui:Label #requirement-status .number "3/5"
)");
    // Empty data must remove the rows of the previous data.
    list->SetData({});
    EXPECT_EQ(list->ChildCount(), 0);

    const auto all = std::make_shared<economy::objectives::ObjectivesById>();
    economy::objectives::ObjectiveWithState objective("c/win", all);
    // With 3 of 5 steps the objective is incomplete, and its status holds both numbers as coloured
    // rich text.
    objective.OnState(std::make_shared<const zek::services::objectives::game::v1::ObjectiveState>(
        platform::Parse<zek::services::objectives::game::v1::ObjectiveState>(
            "num_steps: 5 num_completed_steps: 3")));
    objective.WorkOut(true);
    const auto requirement = RequirementData::FromObjective(objective);
    EXPECT_FALSE(requirement.IsComplete);
    EXPECT_EQ(requirement.RequirementStatus, "<color=#86FFCC>3</color><color=#B5D3FF>/5</color>");
}

TEST_F(TextWidgets, StatsAreTruncatedOrShownAsPercentages) {
    // The case of -3.7 tells cutting towards zero from rounding down, which would give -4.
    const std::tuple<float, bool, const char*> cases[] = {
        {12.9f, false, "12"}, {-3.7f, false, "-3"}, {12.46f, true, "12.5 %"}};
    for (const auto& [value, isShare, expected] : cases) {
        EXPECT_EQ(StatElement::ConvertValue(value, isShare), expected);
    }
    auto& stat = Show<StatElement>("StatElement");
    stat.SetData({.StatValue = 5, .StatTitle = "Critical", .UsePercentages = true});
    // Sets the value alone, so the title and the percent sign must remain from the first call.
    stat.SetData({.StatValue = 6});
    EXPECT_EQ(TextOf("stat-element__stat-label"), "6 %");
    EXPECT_TRUE(stat.HasClass("stat-element--display-title"));
}

TEST_F(TextWidgets, ATooltipStaysOnTheScreenNextToItsTarget) {
    // The targets are 40 wide and high, so those at 1240 or 680 touch the right or bottom edge of
    // the 1280 by 720 screen, where some sides have no room for a tooltip.
    for (const toolkit::Vector2 at :
         {toolkit::Vector2(0, 0), {1240, 0}, {0, 680}, {1240, 680}, {600, 300}}) {
        const auto target = std::make_shared<toolkit::Element>();
        target->InlineStyle().SetPosition(toolkit::Position::Absolute);
        target->InlineStyle().SetWidth(toolkit::Length(40));
        target->InlineStyle().SetHeight(toolkit::Length(40));
        target->SetTransformPosition({at.x, at.y, 0});
        Panel.Root().Add(target);
        for (const UIPosition side :
             {UIPosition::Top, UIPosition::Bottom, UIPosition::Left, UIPosition::Right}) {
            for (const char* const document : {"TrovBasicTooltip", "RuneTooltip"}) {
                auto& tooltip = Show<TrovBasicTooltip>(document);
                TrovTooltipData data;
                data.Title = "Why";
                data.Description = "Because it was so all along, and nobody has ever asked.";
                data.Position = side;
                tooltip.SetData(data);
                tooltip.Show(*target);
                // Longer than the slide of 0.2 s, so that the final place is measured.
                Test.RunSeconds(0.3f);
                const toolkit::Rect place = tooltip.Q("background")->WorldBound();
                EXPECT_FALSE(place.Overlaps(target->WorldBound())) << at.x << " " << at.y;
                EXPECT_TRUE(place.x >= 0 && place.y >= 0 && place.x + place.width <= 1280 &&
                            place.y + place.height <= 720)
                    << document << " " << at.x << " " << at.y;
                Document->RemoveFromHierarchy();
            }
        }
        target->RemoveFromHierarchy();
    }
}

TEST_F(TextWidgets, AContainerRepeatsItsAnimationWhenReattachedOrChanged) {
    const auto container = std::make_shared<AnimatedContainer>();
    const auto content = std::make_shared<toolkit::Element>();
    container->Add(content);
    const auto expectPop = [&](float from) {
        // A frame has already run, so the scale may have moved a little from its start.
        EXPECT_NEAR(content->TransformScale().x, from, 0.2f);
        EXPECT_LT(content->ResolvedStyle().Opacity, 0.5f);
        Test.RunSeconds(0.5f);
        EXPECT_EQ(content->TransformScale().x, 1);
        EXPECT_EQ(content->ResolvedStyle().Opacity, 1);
    };
    for (int i = 0; i < 2; ++i) {
        Panel.Root().Add(container);
        Test.Application.Run(1);
        expectPop(0.25f);
        container->SetScaleInFrom(0.6f);
        Test.Application.Run(1);
        expectPop(0.6f);
        container->RemoveFromHierarchy();
        // Set while detached, so the second round must start from it after attaching.
        container->SetScaleInFrom(0.25f);
    }
}

TEST_F(TextWidgets, ABackgroundCanHaveAScrim) {
    auto& ground = Show<ScreenBackground>("ScreenBackground");
    // Waits for changes of opacity to end, then gives one character for the image and one for the
    // scrim: x if visible, otherwise a dash.
    const auto shown = [&] {
        Test.RunSeconds(0.5f);
        std::string parts;
        for (const char* part : {"background-image", "scrim"}) {
            auto* const element = ground.Q(std::string("loading-screen-background__") + part);
            parts += element->ResolvedStyle().Opacity > 0 ? 'x' : '-';
        }
        return parts;
    };
    EXPECT_EQ(shown(), "--");
    ground.Show();
    EXPECT_EQ(shown(), "x-");
    ground.ShowScrim();
    EXPECT_EQ(shown(), "xx");
    ground.Hide();
    EXPECT_EQ(shown(), "--");
    ground.Show();
    // Hiding the background doesn't cancel the scrim, so both come back.
    EXPECT_EQ(shown(), "xx");
    Document->RemoveFromHierarchy();
    Panel.Root().Add(Document);
    EXPECT_EQ(shown(), "xx");
    ground.HideScrim();
    EXPECT_EQ(shown(), "x-");
}

}  // namespace
}  // namespace ui
