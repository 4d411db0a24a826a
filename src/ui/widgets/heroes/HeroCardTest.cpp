/*
 * Tests `HeroCard` the way a player meets it: each case loads the card's layout with `Show`, feeds
 * it a test hero or pointer input, and reads back labels, styles, classes or a dump of the element
 * tree. Changes to a hero go in through `Change`, health through a mission subject and currency
 * through the global store, so the cases also check that the card follows these sources. Label
 * texts are read right after a change, whereas the badge and the health are read only after the
 * test application has run.
 */
#include "ui/widgets/heroes/HeroCard.h"

#include "economy/inventory/InventoryState.h"
#include "platform/testing/Parse.h"
#include "toolkit/controls/Dump.h"
#include "toolkit/controls/Label.h"
#include "trov/assets/fighting/common/encounters/encounters.pb.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/store/RootSelectors.h"
#include "ui/widgets/WidgetTesting.h"
#include "ui/widgets/base/NotificationBadge.h"
#include "ui/widgets/heroes/HeroCardFrame.h"
#include "ui/widgets/heroes/HeroPictures.h"
#include "ui/widgets/heroes/HeroTesting.h"
#include "ui/widgets/heroes/MissionHealth.h"

namespace ui {
namespace {

using toolkit::PointerInput;

class HeroCards : public WidgetTest {
protected:
    static std::string TextOf(HeroCard& card, const char* label) {
        return card.Q<toolkit::Label>(label)->Text();
    }
    static bool IsMarked(HeroCard& card) { return card.Q<NotificationBadge>()->IsShowing(); }
    /// Sets how much soft currency the player has.
    static void Own(double quantity) {
        using economy::InventoryResourceState;
        // The id must match the one in the rank cost of `AreMarkedOnceTheHeroCanRankUp`, or the
        // amount would not count towards it.
        const auto resource = std::make_shared<InventoryResourceState>("currency/sc");
        resource->OnRecord([&] {
            InventoryResourceState::Record record;
            record.set_quantity(quantity);
            return record;
        }());
        resource->PublishQuantity();
        GameUIManager::Instance().Store.Dispatch(
            decltype(RootSelectors::InventoryResourcesConnector)::UpsertOne(resource));
    }
};

// Without the timer each release asks for the details. With it, the time between press and release
// decides: 0.9 s is still a pick and 1.2 s opens the details, so the limit lies in between.
TEST_F(HeroCards, ATapSelectsAndAHoldOpensDetailsUnlessThePointerLeaves) {
    HeroCard& card = Show<HeroCard>("HeroCard");
    std::string asked;
    card.CardSelectedCallback = [&](HeroCardRelease release) {
        asked += release == HeroCardRelease::Pick ? "pick " : "details ";
    };
    const toolkit::Vector2 on = card.WorldBound().Center(), off = {700, 400};
    // Plays one press and returns what the card asked for during it. The pointer leaves only after
    // the whole holding time, just before the release.
    const auto press = [&](float seconds, toolkit::Vector2 until) {
        asked.clear();
        Pointer(PointerInput::Down, on);
        Test.RunSeconds(seconds);
        if (until != on) Pointer(PointerInput::Move, until);
        Pointer(PointerInput::Up, until);
        return asked;
    };
    EXPECT_EQ(press(0.1f, on), "details ") << "without a timer";
    EXPECT_EQ(press(0.1f, on), "details ") << "must work repeatedly";
    card.SetUseTimerForClick(true);
    // The 1.2 s hold that ends off the card yields nothing although it was long enough, so the
    // card must wait for the release instead of reporting once the time is up. The tap after it
    // shows that a cancelled press leaves nothing behind.
    const struct {
        float Seconds;
        toolkit::Vector2 Until;
        const char* Asked;
    } cases[] = {{0.1f, on, "pick "}, {1.2f, on, "details "}, {0.1f, on, "pick "},
                 {0.9f, on, "pick "}, {1.2f, off, ""},        {0.1f, on, "pick "},
                 {0.1f, off, ""}};
    for (const auto& test : cases) {
        EXPECT_EQ(press(test.Seconds, test.Until), test.Asked)
            << test.Seconds << (test.Until == on ? "" : " and off");
    }
    // The timer is still on, and a tap that was a pick before now asks for nothing.
    card.SetShowDetailsOnClick(false);
    EXPECT_EQ(press(0.1f, on), "");
}

TEST_F(HeroCards, FollowOnlyTheirCurrentHero) {
    const auto aska = MakeHero("aska", Rarity::T5, "agility", 3, 100);
    const auto torv = MakeHero("torv", Rarity::T2, "might", 7, 200);
    const auto level = [](heroes::LivePreviewCharacter& hero, int to) {
        hero.Change([&](heroes::CharacterValues& now) { now.LevelXP.Level = to; });
    };
    HeroCard& card = Show<HeroCard>("HeroCard");
    card.SetData(aska);
    level(*aska, 4);
    EXPECT_EQ(TextOf(card, "level-badge__label"), "4");
    card.SetData(torv);
    // The card must have let go of aska by now: her rise to 5 leaves torv's 7 in the badge.
    level(*aska, 5);
    EXPECT_EQ(TextOf(card, "level-badge__label"), "7");
    EXPECT_EQ(TextOf(card, "power-label"), "200");
    Document->RemoveFromHierarchy();
    // Torv reaches 8 while the card is detached and 9 once it is back. The 9 proves that the card
    // listens again after reattaching; the 8 is not checked by itself.
    level(*torv, 8);
    Panel.Root().Add(Document);
    level(*torv, 9);
    EXPECT_EQ(TextOf(card, "level-badge__label"), "9");
}

TEST_F(HeroCards, ShowNoPowerForPreviews) {
    HeroCard& card = Show<HeroCard>("HeroCard");
    // The last argument is the power; 0 must leave the label empty instead of showing a zero.
    card.SetData(MakeHero("torv", Rarity::T2, "might", 1, 0));
    EXPECT_EQ(TextOf(card, "power-label"), "");
}

// The mark needs a next rank, a level that has reached `LevelGate`, and enough currency, all at
// once. The hero stays at level 20, so gate 20 is met and gate 30 is not.
TEST_F(HeroCards, AreMarkedOnceTheHeroCanRankUp) {
    const auto hero = MakeHero("aska", Rarity::T5, "agility", 20);
    HeroCard& card = Show<HeroCard>("HeroCard");
    card.SetData(hero);
    const auto rank = [&](int gate, const char* cost) {
        trov::assets::characters::common::Rank next;
        auto& entry = *next.mutable_rankup_cost()->add_entries();
        entry.set_i_d("currency/sc");
        entry.set_quantity(cost);
        // Gate and cost change together, so the card does not see a new gate with an old cost.
        hero->Change([&](heroes::CharacterValues& now) {
            now.LevelGate = gate;
            now.NextRank = std::make_shared<const decltype(next)>(next);
        });
    };
    Own(1001);
    EXPECT_FALSE(IsMarked(card)) << "there is no next rank";
    // With 1001 owned, a cost of 1000 marks the card but a cost of 1001 does not, so these rows
    // expect the player to own more than the cost. The last row brings the mark back after two
    // rows without it.
    const struct {
        int Gate;
        const char* Cost;
        bool IsMarked;
    } cases[] = {{20, "1000", true}, {30, "1000", false}, {20, "1001", false}, {20, "10", true}};
    for (const auto& test : cases) {
        rank(test.Gate, test.Cost);
        Test.Application.Run(1);
        EXPECT_EQ(IsMarked(card), test.IsMarked) << test.Gate << " " << test.Cost;
    }
    // The hero keeps the cost of 10 from the last row and only the store changes, so the card has
    // to watch the player's currency as well as its hero.
    Own(5);
    Test.Application.Run(1);
    EXPECT_FALSE(IsMarked(card)) << "the player can no longer pay";
}

TEST_F(HeroCards, ShowTheHealthStoredInTheMission) {
    using trov::assets::fighting::common::encounters::FightMissionData;
    // The subject starts with null, so the card must cope with a mission that has no payload yet.
    const base::BehaviorSubject<missions::MissionPayloadPtr> mission(nullptr);
    HeroCard& card = Show<HeroCard>("HeroCard");
    card.SetData(MakeHero("torv"), HealthInMission("torv", mission));
    // Health is a fixed-point number in which 65536 is full: 16384 / 65536 gives the bar a scale
    // of 0.25. A hero without an entry counts as healthy, but an entry with an empty `health`
    // means dead. The aska entry in the second row checks that the hero is found by id and not by
    // position.
    const std::pair<const char*, const char*> cases[] = {
        {"", "1 "},
        {"team_characters {character: 'aska'} team_characters {character: 'torv' health {value: "
         "16384}}",
         "0.25 "},
        {"team_characters {character: 'torv' health {}}", "dead"},
        {"team_characters {character: 'torv' health {value: 65536}}", "1 "}};
    for (const auto& [data, shown] : cases) {
        const auto packed = std::make_shared<const zek::assets::proto2any::common::Any>(
            zek::assets::proto2any::common::Pack(platform::Parse<FightMissionData>(data)));
        mission.OnNext(std::make_shared<const missions::MissionPayload>(packed));
        Test.RunSeconds(0.5f);
        std::ostringstream text;
        const auto* const bar = card.Q("hero-card__level-bar");
        // The scale is written only while the bar is displayed, so a plain "dead" also proves that
        // the bar is hidden.
        if (bar->ResolvedStyle().Display == toolkit::Display::Flex) {
            text << card.Q("level-progress")->TransformScale().x << " ";
        }
        if (card.Q<HeroCardFrame>()->HasClass("hero-frame--dead")) text << "dead";
        EXPECT_EQ(text.str(), shown) << data;
    }
}

TEST_F(HeroCards, HiddenElementsStayHiddenAfterReattaching) {
    HeroCard& card = Show<HeroCard>("HeroCard");
    const auto isShown = [&](const toolkit::Element& part) {
        return part.ResolvedStyle().Display == toolkit::Display::Flex;
    };
    // The logo is switched off before the hero arrives, because `SetData` must not bring it back.
    card.EnableLogo(false);
    card.SetData(MakeHero("aska"));
    Test.Application.Run(1);
    EXPECT_FALSE(isShown(*card.Q<HeroLogo>()));
    card.SetTutorialState();
    LeaveAndComeBack();
    EXPECT_FALSE(isShown(*card.Q("full-container")));
    EXPECT_TRUE(isShown(*card.Q("empty-container")));
}

// `std::ranges::sort` is not stable, so the comparisons have to settle ties themselves, or equal
// cards could change places between sorts.
TEST_F(HeroCards, AreSortedConsistentlyInCaseOfATie) {
    const auto add = [&](const std::string& name, int level, int power) {
        auto& card = Show<HeroCard>("HeroCard");
        card.SetData(MakeHero(name, Rarity::T1, "might", level, power));
        return Document;
    };
    // Two heroes can have the same name.
    const std::vector<toolkit::ElementPtr> roster{add("torv", 7, 100), add("aska", 7, 100),
                                                  add("borin", 9, 50), add("aska", 3, 300)};
    // Aska and torv tie at power 100 and at level 7, and aska comes first in both directions:
    // descending order reverses the main criterion but not the tie-break. By name the two askas
    // tie, and the one with power 300 and level 3 leads both times.
    const struct {
        int (*Compare)(const HeroCard& a, const HeroCard& b, bool ascending);
        const char *Up, *Down;
    } cases[] = {{HeroCard::CompareByPower, "borin50 aska100 torv100 aska300 ",
                  "aska300 aska100 torv100 borin50 "},
                 {HeroCard::CompareByLevel, "aska300 aska100 torv100 borin50 ",
                  "borin50 aska100 torv100 aska300 "},
                 {HeroCard::CompareByName, "aska300 aska100 borin50 torv100 ",
                  "torv100 borin50 aska300 aska100 "}};
    for (const auto& test : cases) {
        for (const bool ascending : {true, false}) {
            auto cards = roster;
            std::ranges::sort(cards, [&](const auto& a, const auto& b) {
                // The direction is passed in, since swapping the arguments for a descending order
                // would reverse the ties too.
                return test.Compare(*a->template Q<HeroCard>(), *b->template Q<HeroCard>(),
                                    ascending) < 0;
            });
            std::string order;
            for (const auto& card : cards) {
                const auto& hero = *card->Q<HeroCard>()->CharacterData();
                // The power is part of the text because the id alone would not tell the two askas
                // apart.
                order += hero.ID() + std::to_string(hero.PowerLevel()) + " ";
            }
            EXPECT_EQ(order, ascending ? test.Up : test.Down) << &test - cases;
        }
    }
}

// Pins down the plain card as text, then goes through all 64 ordered pairs of the states 1 to 8 to
// show that the look depends on the last state only.
TEST_F(HeroCards, EachStateReplacesTheWholeAppearance) {
    HeroCard& card = Show<HeroCard>("HeroCard");
    card.SetData(MakeHero("torv", Rarity::T3, "might", 22, 3640));
    Test.Application.Run(2);
    EXPECT_EQ(toolkit::DumpContent(*card.Q("full-container")),
              R"(ui:TemplateInstance #full-container .layer
  ui:Element .layer
    HeroCardFrame .layer .hero-frame .hero-frame--rare
      ui:Element #hero-frame__location .hero-frame__location
      TrovImage #hero-frame__hero-portrait .hero-frame__portrait
      ui:Element #hero-frame__rarity-frame .layer .hero-frame__rim
    ui:Element #bottom .hero-card__bottom
      HeroLogo .hero-card__logo
        TrovImage #logo-asset .layer .hero-logo
      ui:Element .flex-grow
        ui:Element #power
          ui:Label #power-label .number .inked .hero-card__power "3,640"
      TrovImage #hero-card__hero-class-badge .hero-card__class
    LevelBadge .level-badge .hero-card__level .level-badge--small .level-badge--rare
      ui:Label #level-badge__label "22"
    ui:Element .layer .hero-card__sign
)");
    for (int state = 1; state <= 8; ++state) {
        card.SetState(static_cast<HeroCardState>(state));
        Test.RunSeconds(0.5f);
        // The look on first reaching a state is the reference for all later arrivals in it.
        const std::string look = toolkit::DumpContent(card);
        for (int other = 1; other <= 8; ++other) {
            // No time passes between the two calls, so the second must also undo whatever the
            // first has only just begun.
            card.SetState(static_cast<HeroCardState>(other));
            card.SetState(static_cast<HeroCardState>(state));
            Test.RunSeconds(0.5f);
            EXPECT_EQ(toolkit::DumpContent(card), look) << other << " to " << state;
        }
    }
}

}  // namespace
}  // namespace ui
