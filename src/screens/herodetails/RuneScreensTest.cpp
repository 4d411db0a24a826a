/*
 * Tests the screens for equipping, upgrading and selling runes, and the prompts of the hero
 * level-up screen. A typical test gives the player items, waits until they have arrived, opens a
 * screen, taps its controls and compares the texts, states or requests that result. Some tests
 * record the requests and answer them by hand, which lets them check what the screen does before
 * the answer, after a success and after an error. Others change the player's belongings through
 * the managers, to check that an open screen follows.
 */
#include "screens/herodetails/EquipGearScreen.h"
#include "screens/herodetails/HeroScreensTesting.h"
#include "screens/herodetails/LevelUpScreen.h"
#include "screens/herodetails/UpgradeGearScreen.h"
#include "toolkit/controls/Label.h"
#include "ui/core/messages/EconomyMessages.h"
#include "ui/core/messages/HeroMessages.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/buttons/ShapeButtons.h"
#include "ui/widgets/buttons/StandardButton.h"
#include "ui/widgets/gears/GearRow.h"

namespace ui {
namespace {

using heroes::GearPtr, heroes::ICharacterPtr;

// Adds to the common hero fixture a recorder for requests and helpers that turn a label or button
// into one string. A single comparison can then cover the text, the price and the enabled state.
class RuneScreens : public HeroScreens {
protected:
    /// Records the requests, so that the test can answer them.
    void Listen() {
        asked.clear();
        // Only commands that carry a completion callback are kept. Messages that expect no answer
        // would otherwise spoil the checks for exactly one request.
        _listening = GameUIManager::OnUIMessage().Subscribe([this](const UICommand& command) {
            if (command.OnComplete) asked.push_back(command);
        });
    }
    // Equips through the roster instead of the screen, then waits until the rune itself names the
    // hero as its wearer. Tests can rely on the new state as soon as this returns.
    void Wear(const ICharacterPtr& hero, const GearPtr& rune, const char* socket) {
        roster.EquipGear(hero->ID(), rune->ID(), socket, false).Get();
        WaitFor([&] { return rune->Now()->Equip.EquipId == hero->ID(); });
    }
    std::string TextOf(const char* label) {
        return MustQ<toolkit::Label>(*player->Screens->CurrentScreen(), label).Text();
    }
    // Joins the label, the price if there is one, and a mark if the button can't be pressed. A
    // button with the label "LEVEL UP +2" and a cost of 120 gives "LEVEL UP +2 for 120", and a
    // disabled one without a cost gives "Upgrade (off)".
    std::string ButtonText(StandardButton& button) {
        const auto data = button.GetOrCreateData();
        return data->LabelText() + (data->Cost() ? " for " + data->Cost()->Cost : "") +
               (data->CanBePressed() ? "" : " (off)");
    }

    std::vector<UICommand> asked;

private:
    // Declared after `asked`, so it is destroyed before the vector that its callback fills.
    base::Subscription _listening;
};

// Covers the three states a rune can have for Aska: worn by her, worn by Borin and worn by nobody.
// Each state has its own button text, and swapping sends the same kind of message as equipping.
TEST_F(RuneScreens, ARuneCanBeEquippedRemovedOrTakenFromAnotherHero) {
    const ICharacterPtr aska = Own("aska"), borin = Own("borin");
    const GearPtr own = OwnRune("rune/harbour/might"), others = OwnRune("rune/single/might"),
                  free = OwnRune("rune/single/might"), sold = OwnRune("rune/single/might");
    Wear(aska, own, "might");
    Wear(borin, others, "might");
    Begin();
    auto& screen =
        player->Show<EquipGearScreen>(std::make_shared<EquipGearScreenData>(aska, "might", own));
    // Starts after the setup, so `asked` holds only what the taps below cause.
    Listen();
    const struct {
        GearPtr Rune;
        const char* Button;
        bool IsTakenOff;
    } cases[] = {{own, "UNEQUIP", true}, {others, "SWAP", false}, {free, "EQUIP", false}};
    auto& equip = MustQFromInstance<StandardButton>(screen, "equipButton");
    for (const auto& [rune, button, isTakenOff] : cases) {
        SCOPED_TRACE(button);
        // Rows are found by the rune's ID, so the test doesn't depend on their order.
        for (GearRow* const row : screen.All<GearRow>()) {
            if (row->GearID == rune->ID()) player->Tap(*row);
        }
        player->Run(0.5f);
        EXPECT_EQ(ButtonText(equip), button);
        asked.clear();
        player->Tap(equip);
        player->Tap(equip);
        ASSERT_EQ(asked.size(), 1) << "the second tap must be ignored until the response";
        const IUIMessage& message = *asked[0].Message;
        if (isTakenOff) {
            // A cast to a reference throws if the message has another type, so a wrong kind of
            // request fails the test too.
            EXPECT_EQ(dynamic_cast<const TrovGearUnequipMessage&>(message).GearId, rune->ID());
        } else {
            const auto& worn = dynamic_cast<const TrovGearEquipMessage&>(message);
            EXPECT_EQ(worn.GearId + worn.CharacterId + worn.SocketId,
                      rune->ID() + aska->ID() + "might");
        }
        // The button ignores taps until the request is answered, so the next case needs this
        // answer.
        asked[0].OnComplete(message);
        player->Run(0.5f);
    }

    // The screen follows updates from the server.
    Wear(aska, free, "might");
    player->Run(0.5f);
    EXPECT_EQ(ButtonText(equip), "UNEQUIP");
    Give("ger", "rune/single/might", 1);
    // The four runes from the start and the new one make five rows.
    WaitFor([&] { return screen.All<GearRow>().size() == 5; });
}

// Both loops answer with an error first and a success second. The order matters: an error leaves
// the selection or the screen in place for the second pass, while a success clears the one and
// closes the other.
TEST_F(RuneScreens, UpgradingKeepsTheSelectedItemsUntilItSucceedsAndASaleClosesTheScreen) {
    const ICharacterPtr aska = Own("aska");
    const GearPtr rune = OwnRune("rune/harbour/might");
    Give("itm", "gxp/rune/small", 30);
    Give("rss", "currency/sc", 100000);
    WaitFor([&] {
        return ItemQuantity("gxp/rune/small") == 30 && ResourceQuantity("currency/sc") == 100000;
    });
    Begin();
    player->Show<EquipGearScreen>(std::make_shared<EquipGearScreenData>(aska, "might", rune));
    auto& screen = player->Show<UpgradeGearScreen>(std::make_shared<UpgradeGearScreenData>(rune));
    Listen();
    // The buttons are told apart by their order on the screen, so moving them in the layout breaks
    // this test.
    StandardButton *const salvage = screen.All<StandardButton>()[0],
                          *const upgrade = screen.All<StandardButton>()[1];
    // Puts the selected quantity in front of the button's text, so one string shows both.
    const auto look = [&] { return TextOf("selector__label") + " " + ButtonText(*upgrade); };
    EXPECT_EQ(look(), "0 Upgrade (off)");
    for (int i = 0; i < 6; ++i) player->Tap(MustQ(screen, "selector-right-button"));
    player->Run(0.5f);
    const std::string chosen = look();
    // Six items cost 120, which is 20 for each, and are enough for two levels.
    EXPECT_EQ(chosen, "6 LEVEL UP +2 for 120");

    for (const bool isEaten : {false, true}) {
        asked.clear();
        player->Tap(*upgrade);
        player->Tap(*upgrade);
        ASSERT_EQ(asked.size(), 1);
        const auto& meal = dynamic_cast<const TrovGearUpgradeMessage&>(*asked[0].Message);
        // The second pass must send the same six items, which shows that the error didn't touch
        // the selection.
        EXPECT_EQ(meal.ConsumedItems, (std::vector<Feeding::UseXPItem>{{"gxp/rune/small", 6}}));
        if (isEaten) {
            asked[0].OnComplete(meal);
        } else {
            asked[0].OnError(meal, {});
        }
        player->Run(0.5f);
        EXPECT_EQ(look(), isEaten ? "0 Upgrade (off)" : chosen);
    }

    for (const bool isSold : {false, true}) {
        asked.clear();
        player->Tap(*salvage);
        player->Run(1);
        // Selling asks for confirmation in an overlay. The last button of the topmost overlay
        // confirms, and only then is the request sent.
        player->Tap(*player->Screens->OverlayScreens().back()->All<StandardButton>().back());
        player->Run(1);
        ASSERT_EQ(asked.size(), 1);
        const auto& sale = dynamic_cast<const TrovGamestoreSellMessage&>(*asked[0].Message);
        EXPECT_EQ(sale.PriceQuantities.size(), 1);
        if (isSold) {
            asked[0].OnComplete(sale);
        } else {
            asked[0].OnError(sale, {});
        }
        player->Run(2);
        // The upgrade screen was opened on top of the equip screen, so closing it leads back
        // there.
        EXPECT_EQ(player->Screens->ActiveScreen(),
                  isSold ? "EquipGearScreen" : "UpgradeGearScreen");
    }
}

// The stock of 3000 leaves plenty to choose from. After a jump to the maximum, the right button
// must be off, and one step back must turn it on again.
TEST_F(RuneScreens, NoMoreMaterialsCanBeSelectedThanTheLastLevelNeeds) {
    const GearPtr rune = OwnRune("rune/harbour/might");
    Give("itm", "gxp/rune/small", 3000);
    WaitFor([&] { return ItemQuantity("gxp/rune/small") == 3000; });
    Begin();
    auto& screen = player->Show<UpgradeGearScreen>(std::make_shared<UpgradeGearScreenData>(rune));
    const auto& more = *MustQ(screen, "selector-right-button").Q<SelectorButton>();
    EXPECT_TRUE(more.IsEnabled());
    player->Tap(MustQ(screen, "selector-max-button"));
    EXPECT_FALSE(more.IsEnabled());
    player->Tap(MustQ(screen, "selector-left-button"));
    EXPECT_TRUE(more.IsEnabled());
}

TEST_F(RuneScreens, NoMaterialsAreOfferedForARuneAtItsLastLevel) {
    const GearPtr rune = OwnRune("rune/single/might");
    Give("itm", "gxp/rune/large", 3);
    Give("rss", "currency/sc", 10000);
    // Feeds the rune directly through the manager to level 10 with 0 XP. One of the three items is
    // left over, so the hidden row below can't be explained by an empty stock.
    gears.UseXPItems(rune->ID(), {{"gxp/rune/large", 2}}, 10, 0).Get();
    WaitFor([&] { return rune->Now()->LevelXP.Level == 10; });
    Begin();
    auto& screen = player->Show<UpgradeGearScreen>(std::make_shared<UpgradeGearScreenData>(rune));
    EXPECT_EQ(TextOf("drawer-description"), "Hot Rivet has reached the highest level");
    EXPECT_EQ(MustQ(screen, "item-row-container").ResolvedStyle().Display, toolkit::Display::None);
}

// The screen gets an error although the sale then really takes place. It has to stay open after
// the error, and close once the rune is gone from the player's belongings.
TEST_F(RuneScreens, TheScreenClosesIfTheRuneWasSoldButTheResponseWasLost) {
    const GearPtr rune = OwnRune("rune/harbour/might");
    Begin();
    player->Show<EquipGearScreen>(
        std::make_shared<EquipGearScreenData>(Own("aska"), "might", rune));
    auto& screen = player->Show<UpgradeGearScreen>(std::make_shared<UpgradeGearScreenData>(rune));
    Listen();
    player->Tap(*screen.All<StandardButton>()[0]);
    player->Run(1);
    player->Tap(*player->Screens->OverlayScreens().back()->All<StandardButton>().back());
    player->Run(1);
    ASSERT_EQ(asked.size(), 1);
    const auto& sale = dynamic_cast<const TrovGamestoreSellMessage&>(*asked[0].Message);
    asked[0].OnError(sale, {});
    player->Run(1);
    EXPECT_EQ(player->Screens->ActiveScreen(), "UpgradeGearScreen");
    // Sells with the quantities from the recorded request, so exactly what the screen asked for is
    // sold.
    client.Get<economy::GamestoreManager>().Sell(sale.PriceQuantities).Get();
    WaitFor([&] {
        // The screen needs frames to react, so the player is run inside the wait.
        player->Run(0.1f);
        return player->Screens->ActiveScreen() == "EquipGearScreen";
    });
}

TEST_F(RuneScreens, TheHeadingKeepsItsHeightAboveManyRunes) {
    const ICharacterPtr aska = Own("aska");
    OwnRune("rune/single/might");
    // Each call begins anew and opens the screen again, so both heights are measured after a fresh
    // layout.
    const auto height = [&] {
        Begin();
        auto& screen = player->Show<EquipGearScreen>(
            std::make_shared<EquipGearScreenData>(aska, "might", nullptr));
        player->Run(1);
        return MustQ(screen, "gears-rows-header").WorldBound().height;
    };
    const float alone = height();
    Give("ger", "rune/single/might", 50);
    // The one rune from the start and the 50 new ones make 51.
    WaitFor([&] { return gears.PlayerGears().size() == 51; });
    EXPECT_EQ(height(), alone);
}

// Checks the prompts for a player without materials on both upgrade screens, and the notice for a
// socket without fitting runes.
TEST_F(RuneScreens, SayThatThereIsNothingToChooseFrom) {
    const ICharacterPtr aska = Own("aska");
    const GearPtr rune = OwnRune("rune/sea-glass");
    Begin();
    player->Show<LevelUpScreen>(std::make_shared<LevelUpScreenData>(aska));
    const std::string sources = ".\nYou can get some in missions and in the store.";
    EXPECT_EQ(TextOf("level-up__prompt-label"), "You have no Materials to level up Aska" + sources);
    player->Show<UpgradeGearScreen>(std::make_shared<UpgradeGearScreenData>(rune));
    EXPECT_EQ(TextOf("drawer-description"),
              "You have no Materials to level up Sea Glass" + sources);
    // The only rune is a Sea Glass, which fits the agility socket. The notice must therefore
    // appear for might and stay hidden for agility.
    for (const auto& [socket, isEmpty] : {std::pair("might", true), std::pair("agility", false)}) {
        Begin();
        auto& screen = player->Show<EquipGearScreen>(
            std::make_shared<EquipGearScreenData>(aska, socket, nullptr));
        player->Run(1);
        EXPECT_EQ(MustQ(screen, "no-runes").ResolvedStyle().Display == toolkit::Display::Flex,
                  isEmpty)
            << socket;
    }
    // A single item is enough to replace the notice with the normal prompt.
    Give("itm", "cxp/small", 1);
    WaitFor([&] { return ItemQuantity("cxp/small") == 1; });
    player->Show<LevelUpScreen>(std::make_shared<LevelUpScreenData>(aska));
    EXPECT_EQ(TextOf("level-up__prompt-label"), "Choose Materials to Level Up Aska");
}

TEST_F(RuneScreens, SayHowManyCoinsAreMissing) {
    const ICharacterPtr aska = Own("aska");
    Give("itm", "cxp/small", 2);
    Give("rss", "currency/sc", 30);
    WaitFor(
        [&] { return ItemQuantity("cxp/small") == 2 && ResourceQuantity("currency/sc") == 30; });
    Begin();
    auto& screen = player->Show<LevelUpScreen>(std::make_shared<LevelUpScreenData>(aska));
    for (int i = 0; i < 2; ++i) player->Tap(MustQ(screen, "selector-right-button"));
    // Two items cost 50 Coins, 25 for each, and the player has 30, so 20 are missing.
    EXPECT_EQ(TextOf("level-up__prompt-label"), "You need 20 more Coins to use these Materials");
}

// Sets up runes that are worn by Aska, worn by Borin and worn by nobody, so the picture of the
// equip screen contains each kind of row.
TEST_F(RuneScreens, MatchTheirPictures) {
    const ICharacterPtr aska = Own("aska"), borin = Own("borin");
    const GearPtr worn = OwnRune("rune/harbour/might"), chosen = OwnRune("rune/harbour/might");
    Wear(aska, worn, "might");
    Wear(aska, OwnRune("rune/sea-glass"), "agility");
    Wear(borin, OwnRune("rune/single/might"), "might");
    OwnRune("rune/single/might");
    Give("itm", "gxp/rune/small", 30);
    Give("itm", "gxp/rune/medium", 2);
    Give("itm", "gxp/rune/large", 1);
    Give("rss", "currency/sc", 100000);
    WaitFor([&] { return ResourceQuantity("currency/sc") == 100000; });
    // The level and XP that are sent along with the item are calculated from the rune's current
    // state, and the wait below expects the same level.
    const auto raised = gears.EvaluateNewLevelXP(*chosen, 800);
    gears.UseXPItems(chosen->ID(), {{"gxp/rune/large", 1}}, raised->NewLevel, raised->NewXP).Get();
    WaitFor([&] { return chosen->Now()->LevelXP.Level == raised->NewLevel; });
    const std::pair<const char*, std::function<void()>> screens[] = {
        {"EquipRune",
         [&] {
             player->Show<EquipGearScreen>(
                 std::make_shared<EquipGearScreenData>(aska, "might", chosen));
         }},
        {"UpgradeRune", [&] {
             auto& screen =
                 player->Show<UpgradeGearScreen>(std::make_shared<UpgradeGearScreenData>(chosen));
             for (int i = 0; i < 6; ++i) player->Tap(MustQ(screen, "selector-right-button"));
         }}};
    // A picture that differs doesn't end the loop, so one run reports on both screens.
    for (const auto& [name, show] : screens) EXPECT_TRUE(Look(name, show));
}

}  // namespace
}  // namespace ui
