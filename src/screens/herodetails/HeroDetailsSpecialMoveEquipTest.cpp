/*
 * Runs the special moves page in a test player against a local server and compares the requests
 * that it sends. `Own` defines the hero on the server, `Show` opens the page with that hero, and
 * `TapOn` plays the player. Subscriptions made in `Begin` write requests to equip or buy into
 * `sent` as text, and keep the latest command in `last` so that a test can answer it by hand.
 * Other tests check the layout and compare pictures.
 */
#include "economy/gamestore/GamestoreManager.h"
#include "heroes/roster/CharactersManager.h"
#include "screens/ScreensTesting.h"
#include "screens/herodetails/HeroInfoDataBuilder.h"
#include "screens/herodetails/UpgradeSpecialMovesScreen.h"
#include "toolkit/controls/Label.h"
#include "trov/assets/characters/common/characters.pb.h"
#include "trov/services/characters/common/v1/characters.pb.h"
#include "trov/services/characters/game/v1/characters.methods.h"
#include "ui/core/messages/HeroMessages.h"
#include "ui/core/store/Actions.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/foundation/ShapesTesting.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/ScreenTesting.h"
#include "ui/widgets/brokerage/StandardResourceCostButton.h"
#include "ui/widgets/heroes/HeroCatalogTesting.h"
#include "ui/widgets/specialmoves/SpecialMoveCards.h"

namespace ui {
namespace {

/// Aska, who can use Rising Tide and Undertow, and High Dive unless it is locked.
class SpecialMovesOfAHero : public HeroCatalogTest {
protected:
    using Outputs = TestScreens::Outputs;

    SpecialMovesOfAHero()
        : HeroCatalogTest({platform::CreateManager<economy::GamestoreManager>}, {"gamestore"}) {
        Login();
    }

    void Begin(Outputs output, float width) {
        // Drops the subscriptions of an earlier `Begin`. Otherwise each request would be added to
        // `sent` once for each player started so far.
        following.Clear();
        player.reset();
        player.emplace(std::map<std::string, std::string>(), output, width);
        GameUIManager::Instance().Store.Dispatch(SetZEKRoot(client.Root));
        // Each request adds "first+second " to `sent`, so an empty first slot gives "+undertow ".
        // The space at the end separates requests that follow each other.
        following.Add(GameUIManager::OnUIMessage<TrovEquipSpecialMoveMessage>().Subscribe(
            [this](const auto& asked) {
                sent += asked.SpecialMove1 + "+" + asked.SpecialMove2 + " ";
            }));
        // Receives commands of all types, so a test has to use `last` before another message
        // replaces it.
        following.Add(GameUIManager::OnUIMessage().Subscribe(
            [this](const UICommand& command) { last = command; }));
        following.Add(GameUIManager::OnUIMessage<TrovBuySpecialMoveLevelMessage>().Subscribe(
            [this](const auto& asked) { sent += "buy " + asked.SpecialMoveId + " "; }));
    }
    // Builds a roster with Aska alone. `highDive` is the level of High Dive, and 0 makes it a
    // locked move.
    heroes::ICharacterPtr Own(const std::string& first, const std::string& second, int highDive) {
        using namespace trov::services::characters::game::v1;
        GetCharactersResponse all;
        auto& aska = *all.add_characters();
        aska.set_i_d("aska");
        aska.set_template_i_d("aska");
        aska.mutable_level()->set_level(12);
        auto& moves = *aska.mutable_special_moves();
        (*moves.mutable_progression())["rising-tide"] = 1;
        (*moves.mutable_progression())["undertow"] = 1;
        (*moves.mutable_progression())["high-dive"] = highDive;
        moves.set_equipped_special_move_1(first);
        moves.set_equipped_special_move_2(second);
        // The handler has to be in place before `OnLogin`, which loads the roster again. This is
        // how one test can go through several sets of equipped moves.
        client.Server.Handle(CharactersServiceMethods::GetCharacters,
                             [all](const auto&, localserver::Call&) { return all; });
        auto& roster = client.Get<heroes::CharactersManager>();
        roster.OnLogin().Get();
        return roster.TryGetCharacter("aska");
    }
    // `width` takes effect only when `Begin` runs, which is on the first call in a test or when an
    // output is requested. Later calls without an output keep the existing player.
    void Show(const std::string& first, const std::string& second, int highDive = 1,
              Outputs output = Outputs::None, float width = 1280) {
        if (!player || output != Outputs::None) Begin(output, width);
        const heroes::ICharacterPtr hero = Own(first, second, highDive);
        const auto all = HeroInfoDataBuilder::BuildHeroDetails(hero);
        all->ChoosePage("specials");
        // Passes on just the chosen page, so the screen's menu has a single entry and `PageIndex`
        // stays 0.
        const auto data =
            std::make_shared<HeroInfoScreenData>(hero, std::vector{all->Pages.at(all->PageIndex)});
        data->IgnoreDuplicates = false;
        player->Show<HeroInfoScreen>(data);
    }
    void TapOn(const std::string& part) { player->Tap(MustQ(*player->Screens->Root(), part)); }

    std::string sent;
    UICommand last;
    std::optional<TestScreens> player;
    base::DisposableCollection following;
};

TEST_F(SpecialMovesOfAHero, AreEquippedByATap) {
    const std::string a = "rising-tide", b = "undertow", c = "high-dive";
    // `Sent` includes what the page requests on opening. In the last case both slots are empty:
    // choosing slot 0 finds Rising Tide free, and since slot 1 is empty too, it goes there
    // ("+rising-tide "). The tap on Undertow then fills slot 0 ("undertow+rising-tide "). In the
    // third case, both taps hit moves that are already equipped, so nothing is sent.
    const struct {
        std::string First, Second;
        int Slot;  // tapped first; 0 for none
        std::vector<std::string> Picks;
        std::string Sent;
    } cases[] = {
        {a, b, 0, {c}, c + "+" + b + " "},
        {a, b, 2, {c}, a + "+" + c + " "},
        {a, b, 0, {a, b}, ""},
        // Picks before the server's answer build on the moves requested last.
        {a, b, 0, {c, a}, c + "+" + b + " " + a + "+" + b + " "},
        // A pick goes to an empty slot first. A tap on an empty slot fills it.
        {a, "", 0, {c}, a + "+" + c + " "},
        {a, "", 2, {}, a + "+" + b + " "},
        {"", b, 0, {}, a + "+" + b + " "},
        {"", "", 0, {b}, "+" + a + " " + b + "+" + a + " "},
    };
    for (const auto& [first, second, slot, picks, expected] : cases) {
        SCOPED_TRACE(first + "+" + second + ", slot " + std::to_string(slot));
        // Must precede `Show`, because opening the page with an empty first slot already sends a
        // request.
        sent.clear();
        Show(first, second);
        if (slot) TapOn("hero-details-equip-specials__slot_" + std::to_string(slot));
        for (const std::string& move : picks) {
            TapOn("hero-details-equip-specials__grid__special-move-card__" + move);
        }
        EXPECT_EQ(sent, expected);
    }
}

TEST_F(SpecialMovesOfAHero, ShowTheActualSlotsAfterTheResponse) {
    for (const bool isDone : {true, false}) {
        Show("rising-tide", "undertow");
        // Slot 0 is the current one, and after the swap it holds Undertow. Success keeps that move
        // selected, while an error brings back the hero's real slots and with them Rising Tide.
        TapOn("hero-details-equip-specials__swap");
        if (isDone) {
            last.OnComplete(*last.Message);
        } else {
            last.OnError(*last.Message, {});
        }
        player->Run(0.1f);
        const auto& name =
            MustQ<toolkit::Label>(*player->Screens->Root(), "special-move-details__name");
        EXPECT_EQ(name.Text(), isDone ? "Undertow" : "Rising Tide");
    }
}

TEST_F(SpecialMovesOfAHero, OmitsMovesWithoutConfig) {
    // A copy of the template, extended by an ownable move that has no config of its own, then
    // published through the assets. The page has to skip that move and keep the cards of the other
    // three.
    auto aska = *client.Get<heroes::CharactersManager>().TemplateMap().Find("aska");
    auto& bare = *aska.add_special_moves();
    bare.set_special_move_i_d("bare");
    bare.set_ownable(true);
    client.Assets.Put("characters", "aska", aska);
    client.LoadAssets();
    Show("rising-tide", "undertow");
    const auto& grid = MustQ<SpecialMoveGrid>(*player->Screens->Root());
    EXPECT_EQ(grid.DataSourceOfType()->SpecialMoves().size(), 3);
}

TEST_F(SpecialMovesOfAHero, ADoubleTapBuysOnlyOnce) {
    Show("rising-tide", "undertow", 0);
    // At level 0, a tap on the card only selects the move. The action button then offers to unlock
    // it.
    TapOn("hero-details-equip-specials__grid__special-move-card__high-dive");
    EXPECT_EQ(sent, "") << "the move is locked";
    TapOn("hero-details-equip-specials__details-action-button");
    auto& dialog =
        dynamic_cast<UpgradeSpecialMovesScreen&>(*player->Screens->OverlayScreens().back());
    EXPECT_EQ(dialog.Data()->TitleText(), "Unlock High Dive?");
    auto& confirm = MustQ<StandardResourceCostButton>(dialog);
    // Sends both clicks straight to the button before the player runs on, so the second one
    // arrives while the dialog may still be open.
    for (int tap = 0; tap < 2; ++tap) confirm.Send(toolkit::ClickEvent());
    player->Run(1);
    EXPECT_EQ(sent, "buy high-dive ");
    EXPECT_TRUE(player->Screens->OverlayScreens().empty());
}

TEST_F(SpecialMovesOfAHero, DoNotCoverTheSwipeHintsOnAFlatScreen) {
    Show("rising-tide", "undertow", 1, Outputs::None, 1680);
    auto& root = *player->Screens->Root();
    // `Show` passes no carousel, so the screen doesn't write any swipe hints itself. The class and
    // the text are set by hand to get the footer as it looks with swipes.
    MustQ(root, "hero-info-screen__footer").AddClass("hero-info__footer--swipes");
    auto& hint = MustQ<toolkit::Label>(root, "hero-info-screen__footer-left");
    hint.SetText("< Swipe: Hedda");
    player->Run(1);
    const auto& moves = MustQ(root, "hero-details-equip-specials__grid");
    EXPECT_LT(moves.WorldBound().Bottom(), hint.WorldBound().y);
}

TEST_F(SpecialMovesOfAHero, MatchTheirPictures) {
    for (const bool isAsked : {false, true}) {
        const std::string name = isAsked ? "UpgradeSpecialMove" : "SpecialMoves";
        EXPECT_TRUE(LooksInEachShape("screens/herodetails/testing/" + name, [&](float width) {
            // Asking for an output makes `Show` start a new player each time, so each shape gets
            // its own width. High Dive is locked in these pictures, which is also what lets the
            // second one show the dialog for unlocking.
            Show("rising-tide", "undertow", 0, Outputs::Offscreen, width);
            if (isAsked) {
                TapOn("hero-details-equip-specials__grid__special-move-card__high-dive");
                TapOn("hero-details-equip-specials__details-action-button");
            }
            player->Run(2);
            return player->Test.Application.ReadScreen();
        }));
    }
}

}  // namespace
}  // namespace ui
