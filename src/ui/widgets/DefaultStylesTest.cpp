/*
 * Checks the looks and sizes that widgets have by default, by laying out small documents and
 * measuring the result. Put builds a document around a piece of markup and runs the application so
 * that styles and layout are resolved. The tests then read resolved styles and bounds, either from
 * a table of cases or after changing a widget's data.
 */
#include <algorithm>

#include "toolkit/controls/Label.h"
#include "toolkit/controls/ScrollView.h"
#include "ui/widgets/WidgetTesting.h"
#include "ui/widgets/base/IconImage.h"
#include "ui/widgets/base/NotificationBadge.h"
#include "ui/widgets/buttons/StandardButton.h"
#include "ui/widgets/heroes/Badges.h"
#include "ui/widgets/items/ItemRow.h"
#include "ui/widgets/texts/ComicBubble.h"

namespace ui {
namespace {

using toolkit::Element;

// Holds one document at a time in the panel of WidgetTest.
class DefaultStyles : public WidgetTest {
protected:
    /// Shows `content` in a box of 300 × 100. The content can instantiate `document` as "Template".
    Element& Put(const std::string& content, const std::string& document = "StandardButton") {
        // The document of an earlier call is removed first, as it would otherwise take up space
        // and shift the positions that are measured. Elements found in it shouldn't be used after
        // the next call.
        if (Document) Document->RemoveFromHierarchy();
        Document = Test.Interface.Documents()
                       .Parse("<ui:Document><ui:Template name='Template' src='" + document +
                                  "'/><ui:Element name='place' style='width: 300px; height: 100px; "
                                  "align-items: flex-start'>" +
                                  content + "</ui:Element></ui:Document>",
                              "test")
                       ->Instantiate();
        Panel.Root().Add(Document);
        // Styles and layout are resolved while the application runs, so measuring without this
        // would read stale values.
        Test.Application.Run(2);
        return *Document;
    }
    // Returns false for null. Only the element's own display style counts, so an element inside a
    // hidden parent can still pass as shown.
    static bool IsShown(const Element* element) {
        return element && element->ResolvedStyle().Display == toolkit::Display::Flex;
    }
};

// Defaults that documents rely on, regardless of their own style sheets.
TEST_F(DefaultStyles, ApplyWithoutOtherStyleSheets) {
    const std::string instance = "<ui:Instance template='Template'";
    // Each case reduces its check to one number. Yes or no becomes 1 or 0, so a wrong answer is
    // off by 1 and exceeds the tolerance of 0.6 used below. The tolerance also absorbs rounding to
    // whole pixels. For the tag, a height of 60 puts the center of a centered label at 30.
    const struct {
        const char* What;
        std::string Content;
        const char* Document;
        std::function<float(Element&)> Measure;
        float Expected;
    } cases[] = {
        {"a tag's label is centered",
         "<ui:Element class='tag' style='height: 60px'><ui:Label text='x'/></ui:Element>", "Tag",
         [](Element& e) { return e.Q<toolkit::Label>()->WorldBound().Center().y; }, 30},
        {"an outlined text has its parent's font size", instance + " style='font-size: 30px'/>",
         "OutlinedLabel",
         [](Element& e) { return e.Q<toolkit::Label>()->ResolvedStyle().FontSize; }, 30},
        {"a scroll bar is hidden with its view",
         "<ui:ScrollView style='height: 50px; visibility: hidden'><ui:Element style='height: "
         "500px'/></ui:ScrollView>",
         "Tag",
         [](Element& e) {
             return float(
                 e.Q<toolkit::Scroller>({}, "ui-scroller--vertical")->ResolvedStyle().Visibility ==
                 toolkit::Visibility::Hidden);
         },
         1},
        {"notification dots in a list aren't clipped",
         "<ui:ScrollView style='height: 50px'><ui:Element style='height: 40px'>" + instance +
             " class='layer'/></ui:Element></ui:ScrollView>",
         "NotificationBadge", [](Element& e) { return e.Q<NotificationBadge>()->WorldBound().y; },
         0},
        {"a free slot shows no hero", instance + "/>", "HeroCardEmptySlot",
         [](Element& e) { return e.Q("slot-head")->ResolvedStyle().Opacity; }, 0.6f},
        {"a health bar fills its container's height",
         "<ui:Element style='height: 40px'><ui:Element name='it' class='mission-card__fill'/>"
         "</ui:Element>",
         "Tag", [](Element& e) { return e.Q("it")->Layout().height; }, 40},
        {"a resource has an icon", instance + "/>", "ResourceItem",
         [](Element& e) { return e.Q("header-resource-item__icon")->Layout().width; }, 24},
        {"only an equipped skin has a check mark", instance + "/>", "CostumeCardButton",
         [](Element& e) { return float(IsShown(e.Q("costume-card__equipped-toggle"))); }, 0},
        {"filters have space in a panel",
         "<ui:Element class='panel'>" + instance + "/></ui:Element>", "FilterButtons",
         [](Element& e) { return e.Q("filter-button")->Layout().width; }, 30},
    };
    for (const auto& test : cases) {
        // Put runs anew for each case, so the cases don't depend on their order. The description
        // is printed on failure to tell which one it was.
        EXPECT_NEAR(test.Measure(Put(test.Content, test.Document)), test.Expected, 0.6f)
            << test.What;
    }
}

TEST_F(DefaultStyles, AButtonReadsItsDocumentsAttributes) {
    auto& button = *Put("<ui:Instance template='Template' button-style='Secondary' "
                        "button-size='Large'/>")
                        .Q<StandardButton>();
    // This is the data the button itself uses, so setting the icon on it below changes what is
    // shown.
    const auto data = button.GetOrCreateData();
    EXPECT_TRUE(button.HasClass("button--secondary"));
    EXPECT_TRUE(button.HasClass("button--large"));

    const auto& icon = *button.Q<IconImage>();
    const auto tintOf = [&](const char* key) {
        data->SetIcon(key);
        // Icons load asynchronously. Running before the first check gives the button time to pick
        // up the new key; otherwise the previous icon, already loaded, would end the loop at once.
        do Test.Application.Run(2);
        while (icon.IsLoading());
        return icon.ResolvedStyle().BackgroundTint;
    };
    // A plain icon is tinted dark here, so its red is below one half. A currency icon has to keep
    // its own colors, which a white tint leaves unchanged.
    EXPECT_LT(tintOf("icon-back").r, 0.5f);
    EXPECT_EQ(tintOf("icon-currencies-hard"), toolkit::Color::White);
}

TEST_F(DefaultStyles, ASpeechBubbleCanPointToEachSide) {
    auto& bubble = *Put("<ComicBubble class='bubble'><ui:Element name='bubble__holder' "
                        "class='bubble__holder'/><ui:Element class='bubble__tail'/></ComicBubble>")
                        .Q<ComicBubble>();
    // Going through the names of the enum covers its values without listing them here, and the
    // name tells which position failed.
    for (const auto& tail : EnumNamesOf(TailPosition())) {
        const auto position = static_cast<TailPosition>(tail.Value);
        bubble.SetTailPosition(position);
        Test.Application.Run(1);
        // None and Center point to no side, so the tail has to be hidden for them and shown for
        // the other positions.
        const bool hasTail = position != TailPosition::None && position != TailPosition::Center;
        EXPECT_EQ(IsShown(bubble.Q({}, "bubble__tail")), hasTail) << tail.Name;
    }
}

TEST_F(DefaultStyles, ARowHasRoomForASpecialMove) {
    auto& row =
        *Put("<ui:Instance template='Template' style='width: 300px'/>", "ItemRow").Q<ItemRow>();
    ItemRowData data;
    // An element supplied as the icon takes up room within the row, which must still keep the
    // width of 300 given in its style.
    data.IconVE = std::make_shared<Element>();
    row.SetData(data);
    Test.Application.Run(2);
    EXPECT_EQ(row.Layout().width, 300);
}

TEST_F(DefaultStyles, TheCostBadgeShowsUpToThreePips) {
    auto& badge = *Put("<ui:Instance template='Template'/>", "CostBadge").Q<CostBadge>();
    // The same badge goes from 1 to 3, so each step also checks that the count follows a change. A
    // cost of 2 must show exactly two active pips.
    for (int cost = 1; cost <= 3; ++cost) {
        badge.SetCost(cost);
        Test.Application.Run(1);
        const auto lit = badge.All<Element>({}, "cost--active");
        // Having the class isn't enough: only active pips that are displayed count.
        EXPECT_EQ(std::ranges::count_if(lit, IsShown), cost);
    }
}

}  // namespace
}  // namespace ui
