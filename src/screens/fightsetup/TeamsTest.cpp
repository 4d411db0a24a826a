/*
 * Tests how teams are chosen, saved and restored, and how game modes and earlier damage alter the
 * fighters. Most of the tests run tables of cases and compare short texts, in which `IdsOf` writes
 * a team as its IDs in order. The `RosterDrawer` tests run the real drawer with simulated clicks,
 * and let time pass after each step so that the interface can react before they look at it.
 */
#include <gtest/gtest.h>

#include "base/TestFolder.h"
#include "engine/device/Preferences.h"
#include "multiplayer/assets/matchmaking/common/matchmaking.pb.h"
#include "platform/testing/Parse.h"
#include "screens/ScreensTesting.h"
#include "screens/fightsetup/DuelTeam.h"
#include "screens/fightsetup/FighterSelectFromTeamScreen.h"
#include "screens/fightsetup/MissionMapUtils.h"
#include "toolkit/core/Event.h"
#include "trov/assets/fighting/common/encounters/encounters.pb.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/store/RootSelectors.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/ScreenTesting.h"
#include "ui/widgets/heroes/HeroTesting.h"

namespace ui {
namespace {

using heroes::ICharacterPtr;
using Heroes = FighterListData::Characters;

// Each ID is followed by a space, even the last, and a null hero is written as "-". The heroes b
// and null give "b - ".
std::string IdsOf(const auto& heroes) {
    std::string ids;
    for (const auto& hero : heroes) ids += (hero ? hero->ID() : "-") + " ";
    return ids;
}

// Writes empty slots too, so a comparison covers the gaps and not just the order of the heroes.
std::string IdsOf(const FighterListData& team) {
    std::string ids;
    for (const HeroCardDataPtr& card : team.Fighters()) {
        ids += (card->Character() ? card->Character()->ID() : "-") + " ";
    }
    return ids;
}

/// Creates a hero whose template is modified by `change`.
ICharacterPtr MakeHeroWith(const std::string& id, int power, auto change) {
    const auto hero = MakeHero(id, Rarity::T3, "might", 10, power);
    // `change` gets a copy, which then replaces the hero's template. Other heroes that may share
    // the original template are unaffected.
    auto config = std::make_shared<trov::assets::characters::common::Template>(*hero->Template());
    change(*config);
    hero->Change([&](heroes::CharacterValues& now) { now.Template = config; });
    return hero;
}

TEST(GameModeOverrides, ReplaceLevelsBeforeLimitingThem) {
    const auto hero = MakeHero("aska", Rarity::T3, "might", 30, 900);
    hero->Change([](heroes::CharacterValues& now) {
        now.OversurgeLevel = 2;
        // "tide" at level 0 stands for a move that the hero lacks, which no override may raise.
        // The level of "wave" is also held in `SpecialMove1`, so the test checks it in both
        // places.
        now.SpecialMoves = {{"wave", 4}, {"tide", 0}};
        now.SpecialMove1 = heroes::SpecialMoveProgression{"wave", 4};
    });
    // A fixed level of 50 with "ml" 40 gives 40. If the limit came first, the result would be 50.
    // Alone, "ml" only lowers: 40 leaves level 30 as it is, and 20 reduces it to 20. In the same
    // way, oversurge 2 is replaced by 5 and then limited to 3. Of two values for "sl", 3 and then
    // 9, the 3 counts, and "gl" has no effect here.
    const struct {
        const char* Mode;
        int Level, Oversurge, Special;
    } cases[] = {
        {"", 30, 2, 4},
        {"fixed_level: 50", 50, 2, 4},
        {"fixed_level: 50 fixed_stats {stat_id: 'ml' value: 40}", 40, 2, 4},
        {"fixed_stats {stat_id: 'ml' value: 40}", 30, 2, 4},
        {"fixed_stats {stat_id: 'ml' value: 20}", 20, 2, 4},
        {"fixed_stats {stat_id: 'osg' value: 5} fixed_stats {stat_id: 'mosg' value: 3}", 30, 3, 4},
        {"fixed_stats {stat_id: 'sl' value: 3} fixed_stats {stat_id: 'sl' value: 9}", 30, 2, 3},
        {"fixed_stats {stat_id: 'msl' value: 1}", 30, 2, 1},
        {"fixed_stats {stat_id: 'gl' value: 9}", 30, 2, 4},
    };
    for (const auto& test : cases) {
        const auto mode = platform::Parse<GameModeOverrides::GameMode>(test.Mode);
        const auto shown = OverriddenCharacter::Apply(hero, GameModeOverrides::FromGameMode(&mode));
        const auto now = shown->Now();
        EXPECT_EQ(now->LevelXP.Level, test.Level) << test.Mode;
        EXPECT_EQ(now->OversurgeLevel, test.Oversurge) << test.Mode;
        EXPECT_EQ(now->SpecialMoves.at("wave"), test.Special) << test.Mode;
        EXPECT_EQ(now->SpecialMove1->Level, test.Special) << test.Mode;
        EXPECT_EQ(now->SpecialMoves.at("tide"), 0) << "the hero doesn't have it";
        // The three numbers are the hero's own values. If a mode changes none of them, `Apply` has
        // to return the same hero, even if the mode does contain stats.
        const bool isChanged = test.Level != 30 || test.Oversurge != 2 || test.Special != 4;
        EXPECT_EQ(shown != hero, isChanged) << test.Mode;
    }
}

TEST(FighterListData, RestoresTheAvailableHeroesOfTheLastTeam) {
    const ICharacterPtr a = MakeHero("a"), b = MakeHero("b"), c = MakeHero("c");
    const ICharacterPtr off =
        MakeHeroWith("off", 1, [](auto& hero) { hero.set_killswitched(true); });
    const Heroes mine{a, b, c, off};
    using enum RosterPosition;
    // `Restore` keeps positions: b saved on the bench goes to the second slot, and of two bench
    // heroes the later one, c, remains. `RestoreInOrder` goes by the order of the saved list, so
    // the same b goes to the first slot. A hero who is sold or switched off leaves a gap in both,
    // and the next hero doesn't move up.
    const struct {
        TeamMembers Saved;
        const char *Pair, *Mission;
    } cases[] = {
        {{}, "- - ", "- - - "},
        {{{"b", Main}, {"a", Bench}}, "b a ", "b a - "},
        {{{"b", Main}}, "b - ", "b - - "},
        {{{"b", Bench}}, "- - ", "b - - "},
        {{{"b", Bench}, {"c", Bench}}, "- c ", "b c - "},
        {{{"sold", Main}, {"a", Bench}}, "- a ", "- a - "},
        {{{"off", Main}, {"a", Bench}}, "- a ", "- a - "},
    };
    for (const auto& test : cases) {
        FighterListData pair(2), mission(3);
        pair.Restore(test.Saved, mine);
        EXPECT_EQ(IdsOf(pair), test.Pair);
        // Numbered before restoring, in the same order as on the mission screen.
        mission.Number();
        mission.RestoreInOrder(test.Saved, mine);
        EXPECT_EQ(IdsOf(mission), test.Mission);
        EXPECT_EQ(mission.Fighters()[0]->RosterPosition(), Main) << "whatever was saved";
    }
}

TEST(MissionStartHelper, RemembersATeamForEachCategory) {
    using namespace MissionStartHelper;
    // The key and the JSON below are written out in full, so that a change to the stored format
    // fails here. Teams that players have already saved depend on both.
    constexpr const char* key = "UI.Missions.LastUsedMissionCharactersByCategory.";
    const base::TestFolder folder;
    engine::Preferences::Open(folder / "preferences.json");
    // The member with a blank ID must not be stored, so the JSON below contains just "a".
    SaveSelectedTeamMembers("prg", {{"a", RosterPosition::Main}, {" ", RosterPosition::Bench}});
    engine::Preferences::Open(folder / "preferences.json");  // simulates a restart
    EXPECT_EQ(engine::Preferences::GetString(std::string(key) + "prg"),
              R"({"TeamMembers":[{"CharacterId":"a","RosterPosition":1}]})");
    EXPECT_EQ(GetSavedSelectedTeamMembers("prg", 2), (TeamMembers{{"a", RosterPosition::Main}}));
    EXPECT_TRUE(GetSavedSelectedTeamMembers("event", 2).empty());
    // Broken JSON, a list instead of an object, a missing list of members and an ID that is a
    // number must each count as no saved team, without an exception.
    for (const char* const damaged : {"{", "[]", "{}", R"({"TeamMembers":[{"CharacterId":3}]})"}) {
        engine::Preferences::SetString(std::string(key) + "prg", damaged);
        EXPECT_TRUE(GetSavedSelectedTeamMembers("prg", 2).empty()) << damaged;
    }
    // The preferences are global, so they are moved off this test's file before the next test
    // runs.
    engine::Preferences::Open({});
}

TEST(FighterSelect, InitiallySelectsTheHeroesOfTheLastFight) {
    const auto hero = [](const char* id, int power, float health) {
        return std::make_shared<const modes::CharacterWithHealth>(
            MakeHero(id, Rarity::T1, "might", 1, power), health);
    };
    // "strong" has power 9 at half health and still comes before "fair" with 5, so health doesn't
    // reduce the rank. "gone" has the highest power but no health, and never appears.
    const modes::CharactersWithHealth team{hero("weak", 1, 1), hero("strong", 9, 0.5f),
                                           hero("gone", 20, 0), hero("fair", 5, 1)};
    // Heroes of the last fight come first, in their order at that time, and the others follow by
    // power. In the third case "gone" and "sold" are skipped, which leaves "fair" in front of
    // "strong" and "weak".
    const std::pair<std::vector<std::string>, const char*> cases[] = {
        {{}, "strong fair weak "},
        {{"weak", "fair"}, "weak fair strong "},
        {{"gone", "sold", "fair"}, "fair strong weak "}};
    for (const auto& [last, order] : cases) {
        EXPECT_EQ(IdsOf(FighterSelectFromTeamScreen::InOrder(team, last)), order);
    }
}

TEST(MissionMapUtils, OpponentsKeepTheirDamage) {
    using namespace trov::assets::fighting::common::encounters;
    const auto fight = platform::Parse<FightEncounter>(
        "main_character {character_loadout {template: 'a'}} "
        "bench_character {character_loadout {template: 'b'} starting_health {value: 50}}");
    // Recorded opponents count only if the encounter's ID matches and there are some. They come
    // first, so b with 7 health left precedes a. An entry without health keeps the starting
    // health, as in b50. The unknown "who" passes its health of 3 to the remaining fighter a, and
    // the empty entry adds nobody.
    const std::pair<const char*, const char*> cases[] = {
        {"", "a b50 "},
        {"opponent_encounter_i_d: 'other' opponent_characters {character: 'b'}", "a b50 "},
        {"opponent_encounter_i_d: 'here'", "a b50 "},
        {"opponent_encounter_i_d: 'here' opponent_characters {character: 'b' health {value: 7}}",
         "b7 a "},
        {"opponent_encounter_i_d: 'here' opponent_characters {template: 'b'} "
         "opponent_characters {character: 'who' health {value: 3}} opponent_characters {}",
         "b50 a3 "}};
    for (const auto& [mission, expected] : cases) {
        const auto data = platform::Parse<FightMissionData>(mission);
        std::string shown;
        for (const auto& each : MissionMapUtils::OpponentsInMission("here", fight, &data)) {
            shown += each.character_loadout().template_();
            // The number is written only if a starting health is set, so "a" and "a0" would be
            // different results.
            if (each.has_starting_health()) {
                shown += std::to_string(each.starting_health().value());
            }
            shown += " ";
        }
        EXPECT_EQ(shown, expected) << mission;
    }
}

class RosterDrawer : public ScreenTest {
protected:
    // Teams are restored from the preferences, so one saved by an earlier test would otherwise
    // fill slots here.
    RosterDrawer() { engine::Preferences::DeleteAll(); }

    void Own(const Heroes& heroes) {
        GameUIManager::Instance().Store.Dispatch(
            decltype(RootSelectors::CharactersConnector)::AddAll(heroes));
        Test.RunSeconds(0.1f);
    }
    void Tap(const std::string& hero) {
        // The drawer must be the last overlay when this is called, as the card is looked up there.
        const auto drawer = Screens->OverlayScreens().back();
        Element(*drawer, "hero-roster-selection-content__" + hero).Send(toolkit::ClickEvent());
        Test.RunSeconds(0.1f);
    }
    static toolkit::Element& Element(toolkit::Element& drawer, const std::string& name) {
        toolkit::Element* const card = drawer.Q(name);
        // Makes a test fail with the name it looked for, instead of on a null pointer.
        if (!card) throw base::InvalidOperationError("no " + name);
        return *VisualElementFromTemplate(card);
    }
};

TEST_F(RosterDrawer, AddsHeroesToTheFirstFreeSlotAndRemovesThem) {
    // "aska" and "deep" get the same name and rarity but keep different IDs, which makes them two
    // variants of one Legend.
    const auto variant = [](auto& hero) {
        hero.set_name_key("aska");
        hero.set_rarity(3);
    };
    Own({MakeHeroWith("aska", 5, variant), MakeHeroWith("deep", 4, variant), MakeHero("borin"),
         MakeHero("torv"),
         MakeHeroWith("off", 1, [](auto& hero) { hero.set_killswitched(true); })});
    const auto team = std::make_shared<DuelTeam>(nullptr);
    int changes = 0;
    const auto following = team->Follow([&] { ++changes; });
    team->OpenDrawer(DrawerSide::Right);
    Test.RunSeconds(0.5f);
    // "off" can't be added, and the first tap on "torv" finds the team full. Removing "aska"
    // leaves slot 0 empty with "borin" still in slot 1, so the second tap on "torv" fills slot 0.
    const std::pair<const char*, const char*> taps[] = {
        {"aska", "aska - "},     {"off", "aska - "},   {"borin", "aska borin "},
        {"torv", "aska borin "}, {"aska", "- borin "}, {"torv", "torv borin "}};
    for (const auto& [hero, expected] : taps) {
        Tap(hero);
        EXPECT_EQ(IdsOf(*team->Fighters), expected) << hero;
    }
    // Frees slot 0 first, so the team has a gap when the store changes. Reloading the saved team
    // at this point would undo the player's choice.
    Tap("torv");
    GameUIManager::Instance().Store.Dispatch(
        decltype(RootSelectors::CharactersConnector)::UpsertOne(MakeHero("hedda")));
    Test.RunSeconds(0.1f);
    EXPECT_EQ(IdsOf(*team->Fighters), "- borin ")
        << "the heroes change while the player is choosing";
    Tap("aska");
    // Frees a slot before "deep" is tapped, so that the hero is refused as a duplicate and not for
    // lack of space.
    Tap("borin");
    Tap("deep");
    EXPECT_EQ(IdsOf(*team->Fighters), "aska - ")
        << "two variants of the same Legend aren't allowed";
    EXPECT_EQ(Screens->TopOfOverlayStackID(), "ModalConfirmation");
    // The taps alter the team 7 times: aska, borin, aska off, torv, torv off, aska and borin off.
    EXPECT_GT(changes, 5);

    // A second team that never opens a drawer can only get its heroes from what the first one
    // saved.
    const auto next = std::make_shared<DuelTeam>(nullptr);
    const auto loading = next->Follow([] {});
    Test.RunSeconds(0.1f);
    EXPECT_EQ(IdsOf(*next->Fighters), "aska - ") << "the selection is restored";
}

TEST_F(RosterDrawer, ScrollsManyHeroesAboveItsButton) {
    Own({MakeHero("hero")});
    const auto team = std::make_shared<DuelTeam>(nullptr);
    team->OpenDrawer(DrawerSide::Right);
    Test.RunSeconds(0.5f);
    // Looks the button up again on each call, so the position is the current one even if the
    // drawer has rebuilt its elements.
    const auto button = [&] {
        auto& done =
            Element(*Screens->OverlayScreens().back(), "hero-roster-selection-content__done");
        return done.WorldBound();
    };
    const toolkit::Rect before = button();
    Heroes many;
    for (int i = 0; i < 100; ++i) many.push_back(MakeHero("hero" + std::to_string(i)));
    Own(many);
    // A grid that grew with its 100 cards instead of scrolling would push the button down or
    // squeeze it.
    EXPECT_EQ(button().y, before.y);
    EXPECT_EQ(button().height, before.height);
}

}  // namespace
}  // namespace ui
