/*
 * Checks the item widgets from the outside: a case puts a widget on the fixture's panel, feeds it
 * data and reads back classes, label texts, image keys, resolved styles or transforms. Styles,
 * layout and animations need time, so those cases run the fixture for a while before reading.
 * Reusing one widget for several inputs shows that nothing of the previous content stays behind.
 * Calls to LeaveAndComeBack check that state and subscriptions outlast a detached widget's return
 * to the panel.
 */
#include <gtest/gtest.h>

#include "base/Clock.h"
#include "heroes/gears/GearWithState.h"
#include "platform/testing/Parse.h"
#include "pursuits/username/TrovPlayerProfile.h"
#include "toolkit/controls/Dump.h"
#include "toolkit/controls/Label.h"
#include "toolkit/core/StyleSheet.h"
#include "trov/assets/gears/common/gears.pb.h"
#include "ui/widgets/WidgetTesting.h"
#include "ui/widgets/base/ParallaxComponent.h"
#include "ui/widgets/base/RarityLook.h"
#include "ui/widgets/base/TrovImage.h"
#include "ui/widgets/buttons/ShapeButtons.h"
#include "ui/widgets/gears/GearTesting.h"
#include "ui/widgets/items/Avatar.h"
#include "ui/widgets/items/BuffInfo.h"
#include "ui/widgets/items/BuffsListView.h"
#include "ui/widgets/items/Cost.h"
#include "ui/widgets/items/EventModifier.h"
#include "ui/widgets/items/GearElement.h"
#include "ui/widgets/items/HeroClassElement.h"
#include "ui/widgets/items/ItemCard.h"
#include "ui/widgets/items/ItemRow.h"
#include "ui/widgets/items/RarityTag.h"
#include "ui/widgets/items/ResourceBar.h"
#include "ui/widgets/items/RewardCard.h"
#include "ui/widgets/items/Tag.h"
#include "zek/services/buffs/common/buffs.pb.h"

namespace ui {
namespace {

using toolkit::Element;

class Items : public WidgetTest {
protected:
    // Reads the first label inside the element, so it suits widgets whose text is in that label.
    // The element must contain one, because the result of the search is used unchecked.
    static std::string TextOf(Element& element) { return element.Q<toolkit::Label>()->Text(); }
};

TEST_F(Items, ACardKeepsItsStateAfterReattaching) {
    auto& card = Show<ItemCard>();
    card.SetData("icon-chest", 5);
    auto& icon = *card.Q<TrovImage>();
    const auto opacity = [&] { return icon.ResolvedStyle().Opacity; };
    EXPECT_EQ(opacity(), 0);
    card.Show();
    // Long enough for the fade-in to begin but not to end, so the card leaves the panel halfway.
    // It must come back fully shown instead of stuck at a partial opacity.
    Test.RunSeconds(0.1f);
    LeaveAndComeBack();
    EXPECT_EQ(opacity(), 1) << "detached during the fade-in";
    EXPECT_EQ(icon.TransformScale().x, 1);
    EXPECT_EQ(icon.ImageKey(), "icon-chest");
    // The opposite state has to survive as well: coming back must not replay the earlier request
    // to show.
    card.Hide();
    LeaveAndComeBack();
    EXPECT_EQ(opacity(), 0);
    // Skipping the animation sets the final opacity at once, which is why no time passes before
    // the check.
    card.Show(true);
    EXPECT_EQ(opacity(), 1) << "shown again after it was hidden";
}

TEST_F(Items, APartOfACardStaysHiddenUntilItsAnimationBegins) {
    const auto instance = UserInterface::Current().Documents().Instantiate("RewardCard");
    auto& card = *instance->Q<RewardCard>();
    card.SetData("icon-chest", 5);
    // The card isn't on the panel yet, so the request to show has to be kept until the instance is
    // added.
    card.Show();
    Panel.Root().Add(instance);
    const auto opacity = [&] { return card.Q("label-amount")->ResolvedStyle().Opacity; };
    // By now the card's animation is running but the part for the amount has not begun. The label
    // must already be transparent, or it would flash before fading in.
    Test.RunSeconds(0.1f);
    EXPECT_EQ(opacity(), 0);
    Test.RunSeconds(2);
    EXPECT_EQ(opacity(), 1);
}

TEST_F(Items, ReusingACardReplacesAllItsContent) {
    // The two rounds cover two overloads: the empty icon arrives in a presentation entry,
    // "icon-chest" as a plain icon.
    for (const char* const icon : {"", "icon-chest"}) {
        auto& card = Show<ItemCard>();
        // A frame with a title and a description leaves traces that are easy to detect: the frame
        // class, and a tooltip when the card is pressed.
        card.SetData(economy::StandardPresentationEntry(nullptr, "frame_starter", 1, "A frame",
                                                        "It shines"));
        *icon ? card.SetData(icon)
              : card.SetData(economy::StandardPresentationEntry(nullptr, "", 2));
        card.Show(true);
        EXPECT_EQ(card.Q<TrovImage>()->ImageKey(), icon);
        EXPECT_FALSE(card.HasClass("reward--type-frame"));
        // The press is held for half a second without a release, giving a leftover tooltip time to
        // open.
        card.Send(toolkit::PointerDownEvent());
        Test.RunSeconds(0.5f);
        EXPECT_FALSE(Panel.Root().Q<TrovBasicTooltip>());
        Document->RemoveFromHierarchy();
    }

    auto& cost = Show<Cost>();
    cost.SetData(CostData{"5", "icon-currencies-hard"});
    // Having no cost at all must count as having no icon, even though the previous cost had one.
    cost.SetData(std::nullopt);
    EXPECT_TRUE(cost.HasClass("cost--no-icon"));
}

TEST_F(Items, ARewardHasItsRarityUnlessItIsAnEmblem) {
    auto& card = Show<RewardCard>();
    // Fills the card and returns the ending of the first rarity class it then carries, or an empty
    // text if it has none.
    const auto fill = [&](const char* icon) {
        card.SetData(economy::StandardPresentationEntry(nullptr, icon, 1));
        for (const RarityLook& look : RarityLooks) {
            if (card.HasClass(std::string("reward--") + look.ClassEnding)) return look.ClassEnding;
        }
        return "";
    };
    // No rarity has been set so far, so "rare" comes from the achievement icon. The plain chest
    // after it must lose that class again.
    EXPECT_STREQ(fill("achievements/first/win"), "rare");
    EXPECT_STREQ(fill("icon-chest"), "");
    card.SetRarity(Rarity::T5);
    EXPECT_STREQ(fill("frame_starter"), "legendary");
    EXPECT_TRUE(card.HasClass("reward--type-frame"));
    // T5 is still set from above, yet the emblem is "rare" again: its own look takes precedence
    // over the card's rarity.
    EXPECT_STREQ(fill("achievements/first/win"), "rare");
}

TEST_F(Items, ASmallRewardIsWideEnoughForItsAmount) {
    auto& card = Show<RewardCard>();
    card.SetSize(ItemCardSize::Small);
    // Seven digits in the small size are the tight case. The label must lie strictly between the
    // left and right edges of the body.
    card.SetData("icon-currencies-soft", 1'234'567);
    // The bounds are meaningful only after a layout pass.
    Test.RunSeconds(0.1f);
    const toolkit::Rect body = card.Q("card")->WorldBound(),
                        amount = card.Q("label-amount")->WorldBound();
    EXPECT_GT(amount.x, body.x);
    EXPECT_LT(amount.x + amount.width, body.x + body.width);
}

TEST_F(Items, AnEventModifierHasTheColorOfItsStyleSheet) {
    // The color is defined only under the multiplier class, so a red ground proves both that the
    // class was set and that the shape reads the custom property.
    Panel.Root().AddStyleSheet(toolkit::StyleSheet::Parse(
        ".event-modifier--multiplier .event-modifier__ground { --color-bg: #f00; }", "test"));
    auto& modifier = Show<EventModifier>();
    const auto& background = *modifier.Q<TrovShape>();
    // This is a copy of the color before any change, whereas the background is a reference and
    // shows the current one.
    const toolkit::Color usual = background.fillColor;
    modifier.SetMultiplier(3);
    // The color reaches the shape through style resolution, so the application must run before it
    // is read.
    Test.Application.Run(2);
    EXPECT_EQ(TextOf(modifier), "X3");
    EXPECT_EQ(background.fillColor, (toolkit::Color{1, 0, 0, 1}));
    // A multiplier of zero removes the highlight, and the ground returns to its first color.
    modifier.SetMultiplier(0);
    Test.Application.Run(2);
    EXPECT_EQ(background.fillColor, usual);
}

TEST_F(Items, AGearShowsItsRarityLevelAndWhetherItCanBeUpgraded) {
    // Builds a gear from the text form of its template. An empty text gives a template without a
    // rarity, and the maximum level is fixed at 10, so level 10 is the maximum and 9 is just below
    // it.
    const auto gear = [](const std::string& rarity, int level) {
        heroes::GearWithState::Values values;
        values.Template = std::make_shared<const heroes::GearWithState::Template>(
            platform::Parse<heroes::GearWithState::Template>(rarity));
        values.LevelProfile = std::make_shared<const heroes::GearWithState::LevelProfile>(
            platform::Parse<heroes::GearWithState::LevelProfile>("max_level: 10"));
        values.LevelXP.Level = level;
        return std::make_shared<const heroes::GearWithState>(
            "g", std::make_shared<const heroes::GearWithState::Values>(values));
    };
    auto& element = Show<GearElement>();
    auto& pips = *element.Q<GearRarityElement>();
    EXPECT_TRUE(pips.HasClass("gear-pips--t1"));
    element.SetRarity(Rarity::T4);
    EXPECT_TRUE(element.HasClass("inventory-item--epic") && pips.HasClass("gear-pips--t4"));
    EXPECT_FALSE(pips.HasClass("gear-pips--t1"));

    // With no rarity in the template, the T4 set above stays in effect. The second argument turns
    // on the notification, which the next call without it must remove.
    element.SetDataForInventory(gear("", 10), true);
    EXPECT_TRUE(element.HasClass("inventory-item--epic")) << "the config has no rarity";
    EXPECT_TRUE(element.HasClass("is-max") && element.HasNotification());
    element.SetDataForInventory(gear("", 9));
    EXPECT_FALSE(element.HasClass("is-max") || element.HasNotification());
    EXPECT_EQ(element.Q<toolkit::Label>("level-label-number")->Text(), "9");

    // This gear brings its own rarity, T3, which has to replace the epic class for as long as it
    // is shown.
    const auto rare =
        std::make_shared<const heroes::GearWithState>("r", MakeRune("r", "m", Rarity::T3)->Now());
    element.SetDataForInventory(rare);
    EXPECT_TRUE(element.HasClass("inventory-item--rare"));
    element.SetDataForInventory(gear("", 9));
    EXPECT_FALSE(element.HasClass("inventory-item--rare"))
        << "the class of the previous item must be removed";

    // The element and its pips don't change in step: for T7 the element is expected in the epic
    // class while the pips are at T1.
    element.SetRarity(Rarity::T7);
    EXPECT_TRUE(element.HasClass("inventory-item--epic") && pips.HasClass("gear-pips--t1"));
    element.SetRarity(Rarity::Unspecified);
    EXPECT_FALSE(element.HasClass("inventory-item--epic"));
}

TEST_F(Items, RaritiesWithoutANameAreNotShown) {
    auto& tag = Show<RarityTag>();
    const auto isShown = [&] { return tag.ResolvedStyle().Display == toolkit::Display::Flex; };
    // A new tag has an unspecified rarity, which has no name, so it starts hidden.
    EXPECT_FALSE(isShown());
    tag.SetRarity("legendary");
    EXPECT_TRUE(isShown() && tag.HasClass("legendary"));
    EXPECT_EQ(TextOf(tag), "OMEGA");
    // The class names are case-sensitive. "Rare" is unknown, so the call is ignored and T5 stays.
    tag.SetRarity("Rare");
    EXPECT_EQ(tag.Rarity(), Rarity::T5);
    // T6 has no name. The tag must hide and also drop the class of T5.
    tag.SetRarity(Rarity::T6);
    EXPECT_FALSE(isShown() || tag.HasClass("legendary"));
}

TEST_F(Items, AResourceSupportsTheLargestQuantity) {
    auto& resource = Show<ResourceItem>();
    // This is 2 to the power of 63, one more than a signed 64-bit integer can hold. The count must
    // stop at the largest value, ending in 807, instead of overflowing.
    resource.SetCount(0x1p63);
    EXPECT_EQ(resource.Q<toolkit::Label>("header-resource-item__count")->Text(),
              "9,223,372,036,854,775,807");
}

TEST_F(Items, BuffsBeyondTheCapAreCounted) {
    auto& list = Show<BuffsListView>();
    // The cap is 3, so 5 buffs give three icons and "+2", while exactly 3 give no counter. The
    // same list serves all cases, so the last one also checks that it reappears after having been
    // hidden.
    const struct {
        size_t Buffs;
        bool HideWhenEmpty;
        std::string Shown;
    } cases[] = {{5, true, "3 icons +2"},
                 {3, true, "3 icons"},
                 {0, false, "0 icons"},
                 {0, true, "nothing"},
                 {1, true, "1 icons"}};
    for (const auto& test : cases) {
        list.SetModifiersContent(std::vector<BuffItemData>(test.Buffs), 3, test.HideWhenEmpty);
        const auto isShown = [](Element& element) {
            return element.ResolvedStyle().Display == toolkit::Display::Flex;
        };
        std::string shown = std::to_string(list.All<TrovImage>().size()) + " icons";
        if (isShown(*list.Q("extra-modifiers"))) shown += " " + TextOf(list);
        EXPECT_EQ(isShown(list) ? shown : "nothing", test.Shown);
    }
}

TEST_F(Items, ABuffReplacesAllContentOfThePreviousOne) {
    auto& info = Show<BuffInfo>();
    const auto lasts = [](const std::string& duration) {
        return std::make_shared<const zek::services::buffs::common::BuffDuration>(
            platform::Parse<zek::services::buffs::common::BuffDuration>(duration));
    };
    // Describes the visible parts in a fixed order: time, source, then heroes and tags. The last
    // two are skipped when their common holder is hidden. The short run lets the display styles
    // resolve first.
    const auto shown = [&] {
        Test.RunSeconds(0.1f);
        std::string text;
        const auto isShown = [&](const char* part) {
            return info.Q(part)->ResolvedStyle().Display == toolkit::Display::Flex;
        };
        if (isShown("TimeContainer")) text += info.Q<toolkit::Label>("TimeLeft")->Text() + "; ";
        if (isShown("SourceText")) text += "source; ";
        if (!isShown("ActivatedForHolder")) return text;
        for (auto* const hero : info.All<TrovImage>("iconModifier")) text += hero->ImageKey() + " ";
        for (auto* const tag : info.All<toolkit::Label>("BuffTagText")) text += tag->Text() + " ";
        return text;
    };
    BuffItemData data{.Name = "Wind", .IconAddress = "icon-stat-speed"};
    data.Duration = lasts("value {duration_remaining: 3}");
    info.SetBuffData(data, {"badge-aska", "badge-tock"}, {"human"});
    EXPECT_EQ(shown(), "3 Fights; badge-aska badge-tock human ");
    // An endless buff without heroes or tags must hide every part that the previous buff filled.
    data.Duration = lasts("endless {}");
    info.SetBuffData(data);
    EXPECT_EQ(shown(), "");
    // 7000 seconds are 1 hour, 56 minutes and 40 seconds. The expected "2H" shows that the hours
    // aren't simply cut off to 1.
    data.Duration = lasts("time {end_time {seconds: " +
                          std::to_string(base::Clock::Now().UnixSeconds() + 7000) + "}}");
    info.SetBuffData(data, {}, {"robot"});
    EXPECT_EQ(shown(), "2H; robot ");
    LeaveAndComeBack();
    EXPECT_EQ(shown(), "2H; robot ");
}

TEST_F(Items, ARowsSelectorIsLimitedToTheAvailableAmount) {
    auto& row = Show<ItemRow>();
    base::BehaviorSubject<bool> isAtMax(false);
    ItemRowData data{.Icon = "icon-dust", .CurAmount = 2, .ItemSubLabel = "Dust"};
    data.HasSelector = true;
    data.IsAtMax = isAtMax;
    row.SetData(data);
    std::string steps;
    // Records the steps that the row reports. Presses at either limit must add nothing, so the
    // five presses below leave only "++-".
    row.SelectorCallback = [&](int step) { steps += step > 0 ? '+' : '-'; };
    // Returns the selected number and the label, which shows what remains. With 2 available,
    // selecting 1 gives "1 of 1".
    const auto press = [&](const char* arrow) {
        row.Q(arrow)->Q<SelectorButton>()->ButtonCallback();
        return std::to_string(row.NumSelected()) + " of " +
               row.Q<toolkit::Label>("icon-label")->Text();
    };
    constexpr const char *more = "selector-right-button", *less = "selector-left-button";
    EXPECT_EQ(press(less), "0 of 2");
    EXPECT_EQ(press(more), "1 of 1");
    EXPECT_EQ(press(more), "2 of 0");
    EXPECT_EQ(press(more), "2 of 0");
    EXPECT_EQ(press(less), "1 of 1");
    EXPECT_EQ(steps, "++-");
    // The selection of 1 must survive, and the row must follow the observable again to notice the
    // maximum that is sent next.
    LeaveAndComeBack();
    isAtMax.OnNext(true);
    Test.Application.Run(2);
    EXPECT_FALSE(row.Q(more)->Q<SelectorButton>()->IsEnabled());
    // Reaching the maximum blocks only the increase, so the selection can still be reduced.
    EXPECT_EQ(press(less), "0 of 2");

    const auto special = std::make_shared<Element>();
    row.SetData({.IconVE = special});
    EXPECT_TRUE(row.Q("icon")->Contains(*special));
    // An icon given by name must remove the element that was placed there before, not merely cover
    // it.
    row.SetData({.Icon = "icon-gift"});
    EXPECT_EQ(row.Q("icon")->ChildCount(), 0);
    EXPECT_TRUE(row.Q("icon")->HasClass("icon-gift"));
}

TEST_F(Items, ATagFollowsItsSelectionObservable) {
    base::BehaviorSubject<bool> selects(true);
    auto& tag = Show<Tag>();
    tag.Init("Human", {}, false, selects);
    EXPECT_TRUE(tag.HasClass("tag--selected"));
    LeaveAndComeBack();
    // Sent after the return to the panel, so the tag sees it only if it has subscribed again.
    selects.OnNext(false);
    EXPECT_FALSE(tag.Selected());
}

TEST_F(Items, ANewHeroClassReplacesThePreviousOne) {
    auto& element = Show<HeroClassElement>();
    // The order matters: the unknown and the empty class come after "tactics" and keep its text,
    // while the style class still changes or disappears.
    for (const auto& [heroClass, text] :
         {std::pair("might", "MIGHT"), std::pair("tactics", "TACTICS"),
          std::pair("unknown", "TACTICS"), std::pair("", "TACTICS")}) {
        element.SetHeroClass(heroClass);
        std::string classes;
        for (const auto& name : element.Classes()) classes += name.Text() + " ";
        EXPECT_EQ(classes, *heroClass ? std::string("row hero-class--") + heroClass + " " : "row ");
        EXPECT_EQ(TextOf(element), text);
    }
}

TEST_F(Items, AnAvatarFollowsItsData) {
    auto& avatar = Show<Avatar>();
    pursuits::TrovPlayerProfile player;
    player.Level = 7;
    player.SetFrame("frame_neon");
    const auto data = AvatarData::FromProfile(player);
    // The avatar keeps following this data, so the progress set in the loop below arrives without
    // another call.
    avatar.SetDataSource(data);
    Test.Application.Run(2);
    EXPECT_EQ(avatar.Q<AsyncImage>("player-avatar__portrait")->ImageKey(), "default_base_portrait");
    EXPECT_EQ(avatar.Q<AsyncImage>("player-avatar__frame")->ImageKey(), "frame_neon");
    EXPECT_EQ(avatar.Q<toolkit::Label>("level-value")->Text(), "7");
    // Progress from 0 to 1 turns the rotator from 50 to -50 degrees, with 0.5 in the middle at 0.
    // Values outside are clamped: -0.2 counts as 0 and 1.7 as 1.
    for (const auto& [progress, degrees] :
         {std::pair(-0.2f, 50), std::pair(0.5f, 0), std::pair(1.7f, -50)}) {
        data->SetProgress(progress);
        EXPECT_EQ(avatar.Q("progress-rotator")->TransformRotation().z, degrees);
    }
}

TEST_F(Items, AllLayersOfAParallaxPictureAreReplaced) {
    auto& parallax = Show<ParallaxComponent>();
    // Each key is followed by a semicolon, so a layer without a picture still appears in the text.
    const auto keys = [&] {
        std::string text;
        for (auto* const image : parallax.All<AsyncImage>()) text += image->ImageKey() + ";";
        return text;
    };
    parallax.SetParallaxImage({{"a", "b", "c"}}, false);
    EXPECT_EQ(keys(), ";;;;");
    parallax.SetParallaxImage({{"screen_bg_01", "screen_bg_04"}});
    EXPECT_EQ(keys(), "screen_bg_01;screen_bg_04;;");
    // The first layer moves 45 for each unit of position, hence 1.5 gives 67.5.
    parallax.SetParallaxPosition(1.5f);
    EXPECT_EQ(parallax.Q("parallax-layer-1")->TransformPosition().x, 67.5f);
    parallax.SetLocked(true);
    parallax.SetParallaxPosition(0);
    EXPECT_EQ(parallax.Q("parallax-layer-1")->TransformPosition().x, 67.5f)
        << "the layer is locked";
    // While locked, only the first picture is shown, on another layer. Unlocking must bring back
    // both pictures without setting them again.
    EXPECT_EQ(keys(), ";;screen_bg_01;");
    parallax.SetLocked(false);
    EXPECT_EQ(keys(), "screen_bg_01;screen_bg_04;;");
}

}  // namespace
}  // namespace ui
