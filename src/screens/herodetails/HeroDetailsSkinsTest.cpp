/*
 * Tests the skins page inside a real screen, with a player who owns the default skin. One test
 * follows the messages and texts from preview to equipping, and the other compares the page with
 * stored pictures. Both show the page through `Show`, which connects the UI to the test client
 * first.
 */
#include "heroes/roster/CharactersManager.h"
#include "screens/ScreensTesting.h"
#include "screens/herodetails/HeroInfoDataBuilder.h"
#include "ui/core/messages/HeroMessages.h"
#include "ui/core/store/Actions.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/foundation/ShapesTesting.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/ScreenTesting.h"
#include "ui/widgets/buttons/StandardButton.h"
#include "ui/widgets/heroes/HeroCardSlot.h"
#include "ui/widgets/heroes/HeroCatalogTesting.h"
#include "ui/widgets/texts/LineHeightLabel.h"

namespace ui {
namespace {

/// Aska with the default skin, the only one that the player owns.
class SkinsOfAHero : public HeroCatalogTest {
protected:
    SkinsOfAHero() {
        Login();
        Own("cosmetic/aska");
    }
    void Own(const std::string& skin) {
        Give("itm", skin, 1);
        WaitFor([&] { return ItemQuantity(skin) == 1; });
    }
    HeroInfoScreen& Show(TestScreens& player) {
        // The page gets its `CharactersManager` from `GameUIManager`, and would stay unbound
        // without one.
        GameUIManager::Instance().Store.Dispatch(SetZEKRoot(client.Root));
        const auto all = HeroInfoDataBuilder::BuildHeroDetails(
            client.Get<heroes::CharactersManager>().CreateCharacterProxy("aska", "", {12, 1, 0}));
        all->ChoosePage("skins");
        // Passes on just the chosen page, so the screen has no others.
        return player.Show<HeroInfoScreen>(std::make_shared<HeroInfoScreenData>(
            all->Hero, std::vector{all->Pages.at(all->PageIndex)}));
    }
};

TEST_F(SkinsOfAHero, CanBePreviewedAndEquipped) {
    TestScreens player;
    std::string sent;
    // Both subscriptions precede `Show`, as the screen already sends a message to the stage when
    // it opens.
    const auto staging = GameUIManager::OnUIMessage<TrovHeroDetailsMessage>().Subscribe(
        [&](const auto& asked) { sent += asked.CosmeticId + " "; });
    const auto dressing = GameUIManager::OnUIMessage<TrovHeroCosmeticMessage>().Subscribe(
        [&](const auto& asked) { sent += "puts on " + asked.CosmeticItemId + " "; });
    HeroInfoScreen& screen = Show(player);
    const auto look = [&] {
        const auto* const equip =
            MustQFromInstance<StandardButton>(screen, "equip-button").DataSourceOfType();
        // Returns what was sent since the last look and forgets it, followed by the skin's name
        // and the state of the button. A hidden button adds nothing.
        return std::exchange(sent, "") + MustQ<LineHeightLabel>(screen, "costume-name").Text() +
               (!equip->IsVisible()  ? ""
                : equip->IsEnabled() ? ", EQUIP"
                                     : ", worn");
    };
    // The leading space comes from the opening message, which has no cosmetic ID.
    EXPECT_EQ(look(), " Aska, worn");
    // The default skin is sorted first, so index 1 is the other one.
    player.Tap(*screen.All<CostumeCardButton>().at(1));
    EXPECT_EQ(look(), "cosmetic/aska-lifeguard Lifeguard") << "the player doesn't own the skin";
    Own("cosmetic/aska-lifeguard");
    player.Run(0.1f);
    // The new item rebuilds the cards but keeps the selection, and sends nothing to the stage.
    EXPECT_EQ(look(), "Lifeguard, EQUIP");
    player.Press("equip-button");
    EXPECT_EQ(sent, "puts on cosmetic/aska-lifeguard ");
}

TEST_F(SkinsOfAHero, MatchTheirPictures) {
    EXPECT_TRUE(LooksInEachShape("screens/herodetails/testing/Skins", [&](float width) {
        TestScreens player({}, TestScreens::Outputs::Offscreen, width);
        player.Tap(*Show(player).All<CostumeCardButton>().at(1));
        // Outlasts the name's animation of 0.35 seconds, so the picture shows it at rest.
        player.Run(1);
        return player.Test.Application.ReadScreen();
    }));
}

}  // namespace
}  // namespace ui
