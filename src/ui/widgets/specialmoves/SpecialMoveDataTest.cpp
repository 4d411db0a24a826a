/*
 * Checks that cards, slots and details follow a test hero through changes of level, slot and
 * chosen id. Each test binds the data first and then changes the hero or the id, so the
 * expectations cover the updates that arrive through the subscription as well as the first value.
 * The moves and their milestones come from `MakeHeroWithMoves`.
 */
#include "ui/widgets/specialmoves/SpecialMoveData.h"

#include <gtest/gtest.h>

#include "ui/core/lattix/LattixAssetLoader.h"
#include "ui/widgets/specialmoves/SpecialMoveTesting.h"

namespace ui {
namespace {

using heroes::CharacterValues;

// Writes one line per row, with "+" for unlocked and "-" for locked, such as "+LVL 2: Soaks
// whoever it hits", so that a single comparison covers order, state and text.
std::string RowsOf(const SpecialMoveDetailsData& details) {
    std::string all;
    for (int i = 0; i < details.Rows()->Count(); ++i) {
        // The cast to a reference throws if a row has another type, which fails the test.
        const auto& row = dynamic_cast<const LevelRowData&>(*details.Rows()->At(i));
        all += (row.Unlocked() ? "+" : "-") + row.LevelText() + ": " + row.Description() + "\n";
    }
    return all;
}

TEST(SpecialMoveData, DependsOnTheMovesLevel) {
    const auto hero = MakeHeroWithMoves({});
    // The moves have milestones at 1, 2 and 4. Level 3 lies between two of them and unlocks only
    // the row for 2, while level 5 lies past the last one.
    const struct {
        int Level;
        bool IsLocked;
        const char *LevelText, *Rows;
    } cases[] = {{0, true, "", "-LVL 2: Soaks whoever it hits\n-LVL 4: Reaches further\n"},
                 {1, false, "LEVEL 1", "-LVL 2: Soaks whoever it hits\n-LVL 4: Reaches further\n"},
                 {3, false, "LEVEL 3", "+LVL 2: Soaks whoever it hits\n-LVL 4: Reaches further\n"},
                 {5, false, "LEVEL 5", "+LVL 2: Soaks whoever it hits\n+LVL 4: Reaches further\n"}};
    SpecialMoveCardData card;
    SpecialMoveDetailsData details;
    card.BindToCharacterSpecialMove(hero, "undertow");
    details.BindToCharacter(hero, base::Constant<std::string>("undertow"));
    for (const auto& [level, isLocked, levelText, rows] : cases) {
        hero->Change([&](CharacterValues& now) { now.SpecialMoves = {{"undertow", level}}; });
        EXPECT_EQ(card.IsLocked(), isLocked) << level;
        // The cost is there even at level 0: a move that the hero doesn't own is still a move and
        // not null.
        EXPECT_EQ(card.SpecialMove()->EnergyCost(), 2);
        EXPECT_EQ(details.ShowLevelLock(), isLocked) << level;
        EXPECT_EQ(details.LevelText(), levelText);
        EXPECT_EQ(details.LevelScalingDamageText(), "Deals 240 damage in 3 hits");
        EXPECT_EQ(RowsOf(details), rows) << level;
    }
}

TEST(SpecialMoveData, ASlotFollowsItsLatestHero) {
    const auto first = MakeHeroWithMoves({{"undertow", 1}}), second = MakeHeroWithMoves({});
    const auto equip = [](const TestHeroPtr& hero, const char* move) {
        hero->Change([&](CharacterValues& now) {
            // Emptying the slot first lets a null `move` stand for taking the move off.
            now.SpecialMove1.reset();
            if (move) now.SpecialMove1 = {move, 1};
        });
    };
    SpecialMoveSlotData slot;
    slot.BindTo(first->SpecialMove1AsObservable(), first);
    EXPECT_EQ(slot.SpecialMoveId(), "");
    // The hero owns "undertow" at level 1, but the slot is empty, and a card without a move counts
    // as locked.
    EXPECT_TRUE(slot.IsLocked());
    equip(first, "undertow");
    EXPECT_EQ(slot.SpecialMoveId(), "undertow");
    EXPECT_EQ(slot.Name(), "Undertow");
    EXPECT_FALSE(slot.IsLocked());
    slot.BindTo(second->SpecialMove1AsObservable(), second);
    // The second hero's slot is empty, and binding delivers that at once, which clears the first
    // hero's move.
    EXPECT_EQ(slot.Name(), "");
    // This must not reach the slot, since the second binding ended the first.
    equip(first, "rising-tide");
    EXPECT_EQ(slot.SpecialMoveId(), "");
    equip(second, "rising-tide");
    slot.UnbindSpecialMove();
    equip(second, nullptr);
    // The slot was emptied after unbinding, so the last move stays.
    EXPECT_EQ(slot.SpecialMoveId(), "rising-tide");
}

TEST(SpecialMoveData, DetailsShowTheLatestMoveWithTheTagsOfItsAttack) {
    struct Assets : ILattixAssetLoader {
        std::optional<BasicAttackInfoAsset> FindBasicAttackInfo(std::string_view) override {
            return {};
        }
        std::optional<SpecialAttackAsset> FindSpecialAttack(std::string_view guid) override {
            // The test hero's moves use their id as the guid of their asset, so only "undertow"
            // has tags here.
            if (guid != "undertow") return {};
            return SpecialAttackAsset{.Tags = {"strike", "area"}};
        }
    };
    LattixAssetLoader::SetLoader(std::make_shared<Assets>());
    const base::BehaviorSubject<std::string> chosen("undertow");
    SpecialMoveDetailsData details;
    details.BindToCharacter(MakeHeroWithMoves({}), chosen);
    EXPECT_EQ(details.Tags(), (std::vector<std::string>{"strike", "area"}));
    // An empty id yields a null move, which the details ignore, so the name stays.
    chosen.OnNext("");
    EXPECT_EQ(details.DisplayName(), "Undertow");
    chosen.OnNext("rising-tide");
    EXPECT_EQ(details.DisplayName(), "Rising Tide");
    // The loader finds nothing for this move, and the tags of the previous one must not remain.
    EXPECT_TRUE(details.Tags().empty());
    // The loader is set through a static function, so it is removed again for the tests that
    // follow. Failed `EXPECT`s don't leave the test early and still get here.
    LattixAssetLoader::SetLoader(nullptr);
}

}  // namespace
}  // namespace ui
