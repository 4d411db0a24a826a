/*
 * Upgrades, equips and ranks up heroes by scripted taps and compares the result with the data in
 * the managers. Taps only start a change, so the tests keep running frames until the hero shows
 * it. FindHero gives them access to a hero, and the second test first gives the player what it
 * needs on the local server.
 */
#include <gtest/gtest.h>

#include "base/Files.h"
#include "game/client/ZEK.h"
#include "game/startup/GameTesting.h"
#include "heroes/gears/GearsManager.h"
#include "heroes/roster/CharactersManager.h"
#include "localserver/BrokerageService.h"
#include "platform/login/LoginManager.h"
#include "platform/testing/Parse.h"
#include "trov/assets/gears/client/gears.pb.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/foundation/InputScript.h"

namespace game {
namespace {

/// Returns null if the player doesn't have this hero.
heroes::ICharacterPtr FindHero(const std::string& templateId) {
    // The list is kept in a variable because the iterator below points into it.
    const auto all = ManagerOf<heroes::CharactersManager>().Characters();
    const auto found = std::ranges::find(all, templateId, &heroes::ICharacter::TemplateID);
    return found == all.end() ? nullptr : *found;
}

TEST(Heroes, CanBeUpgradedAndEquippedByTaps) {
    TestGame game(TestGame::AtHome());
    const std::string taps = base::ReadFile("content/resources/input/Heroes.taps");
    // The script is split here so that the test can wait between the parts. Without this text in
    // the file, the first part would be the whole script and the second substr would throw.
    const size_t costumes = taps.find("then HeroInfoScreen skins");
    // The frame callback refers to this variable, so replacing its content later lets the same
    // callback play the second part.
    std::optional<ui::InputScript> player(taps.substr(0, costumes));
    game.EachFrame = [&] {
        // Don't swipe before the hero is loaded.
        const auto hero = ui::GameUIManager::Instance().Store.State()->HeroModelStatus;
        if (hero && hero->Status == ui::HeroModelStatus::Loading) return;
        player->Play(game.Application->World().Input);
    };
    // The taps are played by EachFrame, so the condition only asks whether any are left.
    EXPECT_TRUE(game.RunWhile([&] { return !player->Next().empty(); })) << player->Next();
    // Looks the hero up at each call, so that every frame sees the latest state. The hero must
    // exist, since the result isn't checked for null.
    const auto special = [] { return FindHero("aska")->Now()->SpecialMove1->SpecialMoveId; };
    // The page equips an unlocked move when the server reports it, so the player must not leave the
    // page earlier.
    EXPECT_TRUE(game.RunWhile([&] { return special() != "high-dive"; })) << special();
    // Starts the costume steps, now that the move is known to be equipped.
    player.emplace(taps.substr(costumes));
    EXPECT_TRUE(game.RunWhile([&] { return !player->Next().empty(); })) << player->Next();
    const auto costume = [] { return FindHero("aska")->Now()->CosmeticItemId; };
    EXPECT_TRUE(game.RunWhile([&] { return costume() != "cosmetic/aska-lifeguard"; })) << costume();
    const auto borin = FindHero("borin")->Now(), aska = FindHero("aska")->Now();
    EXPECT_EQ(borin->LevelXP.Level, 4);
    // The lookup throws if no gear is worn in this slot, and a level above 1 shows that the worn
    // one was upgraded.
    const auto worn = borin->EquippedGears.at("agility")->Now();
    EXPECT_GT(worn->LevelXP.Level, 1);
    const auto runes = ManagerOf<heroes::GearsManager>().PlayerGears();
    EXPECT_EQ(std::ranges::count(
                  runes, "a", [](const auto& rune) { return rune->Now()->Template->socket_tag(); }),
              2)
        << "one of three is salvaged";
    EXPECT_EQ(aska->SpecialMoves.at("high-dive"), 1);
}

TEST(Heroes, CanRankUpOnceTheyReachTheirLevelLimit) {
    TestGame game(TestGame::AtHome());
    ASSERT_TRUE(game.RunWhile([] { return GameStateManager::Instance()->IsTransitioning(); }));
    // The items are given on the server, so they reach the client in the same way as any other
    // change of the player's data.
    game.Server.Players.Run(
        ManagerOf<platform::LoginManager>().LocalEntityID(), [&](localserver::Player& me) {
            game.Server.Get<localserver::BrokerageService>().Give(
                me, platform::Parse<localserver::BrokerageService::Entries>(
                        "entries {type: 'chr' i_d: 'hedda' quantity: '1' "
                        "extras {key: 'lvl' value {number_value: 19}}}"
                        "entries {type: 'itm' i_d: 'cxp/small' quantity: '2'}"
                        "entries {type: 'itm' i_d: 'cxp/medium' quantity: '3'}"));
        });
    // The client learns of the gift some frames later. The taps need the hero in the roster, and
    // so does the pointer that is fetched below.
    ASSERT_TRUE(game.RunWhile([] { return !FindHero("hedda"); }));
    // She is the strongest hero, so she comes first.
    std::string taps = R"(
        then HomeMenuScreen button-roster
        then CharacterRoster GridHeroCard
        then HeroInfoScreen hero-details-overview__level-up-button
)";
    // Each tap needs a step of its own, so the script gets fourteen equal lines before the button
    // for levelling up.
    for (int i = 0; i < 14; ++i) taps += "then LevelUpScreen selector-right-button\n";
    ui::InputScript player(taps + R"(
        then LevelUpScreen level-up-screen__level-up-button
        then LevelUpScreen level-up-screen__rank-up-button
        then RankUpScreen rank-up-screen__rank-up-button
        then ModalConfirmation .button--primary)");
    // The loop doesn't look the hero up again, so it relies on this object showing the new rank.
    const auto hero = FindHero("hedda");
    EXPECT_TRUE(game.RunWhile([&] {
        player.Play(game.Application->World().Input);
        // The end of the script isn't enough, because the rank changes only after the last
        // confirmation has been handled.
        return hero->Rank() < 2;
    })) << player.Next();
    // She was given at level 19, so the items have raised her by one level. Ranking up then leaves
    // the level at 20 and sets the next limit to 30.
    EXPECT_EQ(hero->Level(), 20);
    EXPECT_EQ(hero->Now()->LevelGate, 30);
}

}  // namespace
}  // namespace game
