#include "heroes/roster/CharactersManager.h"
#include "screens/ScreensTesting.h"
#include "screens/herodetails/HeroInfoDataBuilder.h"
#include "toolkit/controls/Label.h"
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

/// Aska in her own look, which the player has.
class SkinsOfAHero : public HeroCatalogTest {
protected:
    SkinsOfAHero() {
        Login();
        Give("itm", "cosmetic/aska", 1);
        WaitFor([this] { return ItemQuantity("cosmetic/aska") == 1; });
    }
};

TEST_F(SkinsOfAHero, AreTriedOnAndPutOn) {
    const auto picture = [&](float width) {
        TestScreens player({}, TestScreens::Outputs::Offscreen, width);
        GameUIManager::Instance().Store.Dispatch(SetZEKRoot(client.Root));
        std::string sent;
        const auto staging = GameUIManager::OnUIMessage<TrovHeroDetailsMessage>().Subscribe(
            [&](const auto& asked) { sent += asked.CosmeticId + " "; });
        const auto dressing = GameUIManager::OnUIMessage<TrovHeroCosmeticMessage>().Subscribe(
            [&](const auto& asked) { sent += "puts on " + asked.CosmeticItemId + " "; });
        const auto all = HeroInfoDataBuilder::BuildHeroDetails(
            client.Get<heroes::CharactersManager>().CreateCharacterProxy("aska", "", {12, 1, 0}));
        all->ChoosePage("skins");
        auto& screen = player.Show<HeroInfoScreen>(std::make_shared<HeroInfoScreenData>(
            all->Hero, std::vector{all->Pages.at(all->PageIndex)}));
        const auto look = [&] {
            auto& equip = MustQFromInstance<StandardButton>(screen, "equip-button");
            const auto* const data = equip.DataSourceOfType();
            return std::exchange(sent, "") + MustQ<LineHeightLabel>(screen, "costume-name").Text() +
                   (!data->IsVisible()  ? ""
                    : data->IsEnabled() ? ", EQUIP"
                                        : ", worn");
        };
        EXPECT_EQ(look(), " Aska, worn");
        EXPECT_EQ(MustQ<toolkit::Label>(screen, "collection-status").Text(), "1/2 collected");
        const auto cards = screen.All<CostumeCardButton>();
        player.Tap(*cards.at(1));
        EXPECT_EQ(look(), "cosmetic/aska-lifeguard Lifeguard");
        player.Run(1);
        const engine::Image shown = player.Test.Application.ReadScreen();
        if (ItemQuantity("cosmetic/aska-lifeguard") == 0) {
            Give("itm", "cosmetic/aska-lifeguard", 1);
            WaitFor([this] { return ItemQuantity("cosmetic/aska-lifeguard") == 1; });
        }
        player.Run(0.1f);
        EXPECT_EQ(look(), "Lifeguard, EQUIP");
        player.Press("equip-button");
        EXPECT_EQ(sent, "puts on cosmetic/aska-lifeguard ");
        return shown;
    };
    EXPECT_TRUE(LooksInEachShape("screens/herodetails/testing/Skins", picture));
}

}  // namespace
}  // namespace ui
