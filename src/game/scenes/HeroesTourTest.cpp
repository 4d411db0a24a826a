#include <gtest/gtest.h>

#include "base/Files.h"
#include "game/client/ZEK.h"
#include "game/startup/GameTesting.h"
#include "game/states/GameStateHome.h"
#include "heroes/gears/GearsManager.h"
#include "heroes/roster/CharactersManager.h"
#include "trov/assets/gears/client/gears.pb.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/foundation/InputScript.h"

namespace game {
namespace {

TEST(Heroes, CanBeUpgradedAndEquippedByTaps) {
    TestGame game(
        {{"FirstGameState", GameStateHome::StateName}, {"Debug", {{"SkipTutorials", true}}}});
    ui::InputScript player(base::ReadFile("content/resources/input/Heroes.taps"));
    game.EachFrame = [&] {
        // Don't swipe before the hero is loaded.
        const auto hero = ui::GameUIManager::Instance().Store.State()->HeroModelStatus;
        if (hero && hero->Status == ui::HeroModelStatus::Loading) return;
        player.Play(game.Application->World().Input);
    };
    EXPECT_TRUE(game.RunWhile([&] { return !player.Next().empty(); })) << player.Next();
    const auto find = [](const char* templateId) {
        const auto heroes = ManagerOf<heroes::CharactersManager>().Characters();
        return *std::ranges::find(heroes, templateId, &heroes::ICharacter::TemplateID);
    };
    const auto torv = find("torv")->Now(), aska = find("aska")->Now();
    EXPECT_EQ(torv->LevelXP.Level, 20);
    EXPECT_EQ(torv->Rank, 2);
    const auto worn = torv->EquippedGears.at("agility")->Now();
    EXPECT_GT(worn->LevelXP.Level, 1);
    const auto runes = ManagerOf<heroes::GearsManager>().PlayerGears();
    EXPECT_EQ(std::ranges::count(
                  runes, "a", [](const auto& rune) { return rune->Now()->Template->socket_tag(); }),
              2)
        << "one of three is salvaged";
    EXPECT_EQ(aska->SpecialMoves.at("high-dive"), 1);
    EXPECT_EQ(aska->SpecialMove1->SpecialMoveId, "high-dive");
    EXPECT_EQ(aska->CosmeticItemId, "cosmetic/aska-lifeguard");
}

}  // namespace
}  // namespace game
