/*
 * Checks which card each kind of hero reward gets, how the cards look and what a tap on them
 * opens. CardOf asks the registered providers, as the game does, and the tests either inspect the
 * returned data or put it into a BrokerageItemCard and compare pictures. The fixture supplies the
 * catalog and the client that the lookups depend on.
 */
#include "economy/brokerage/SimpleBrokerage.h"
#include "screens/ScreensTesting.h"
#include "screens/heroes/HeroSkinCard.h"
#include "ui/core/store/Actions.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/foundation/cache/AsyncImage.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/PicturesTesting.h"
#include "ui/widgets/ScreenTesting.h"
#include "ui/widgets/brokerage/BrokerageCardDataManager.h"
#include "ui/widgets/brokerage/BrokerageItemCard.h"
#include "ui/widgets/heroes/HeroCatalogTesting.h"

namespace ui {
namespace {

/// Rewards that have to do with heroes.
class HeroRewards : public HeroCatalogTest {
protected:
    // Each entry asks for a quantity of 3, so a card that reports 1 shows that its provider
    // ignored the entry's amount. Get waits for the task, and the result is null if no provider
    // has a card.
    static BrokerageItemCardDataPtr CardOf(const char* type, const std::string& id) {
        return BrokerageCardDataManager::Get()
            .TryGetProviderCardAsync(std::make_shared<economy::SimpleBrokerageEntry>(type, id, 3))
            .Get();
    }

    /// Compares the screen after a tap on the reward's card with the reference picture `name`.
    testing::AssertionResult TellsAsItShould(const std::string& name, const char* type,
                                             const std::string& id) {
        return LooksInEachShape("screens/heroes/testing/" + name, [&](float width) {
            TestScreens player({}, TestScreens::Outputs::Offscreen, width);
            GameUIManager::Instance().Store.Dispatch(SetZEKRoot(client.Root));
            // Inserted at index 0, the background comes before the card among the root's children
            // and doesn't cover it.
            const auto ground = std::make_shared<AsyncImage>();
            ground->AddClass("layer");
            ground->AddClass("background");
            ground->SetImageKey("screen_bg_08");
            player.Screens->Root()->Insert(0, ground);
            auto& card = AddInstance<BrokerageItemCard>(*player.Screens->Root());
            card.SetDataSource(CardOf(type, id));
            // The card gets a moment to appear before the tap, and the overlay gets longer to open
            // before the screen is read.
            player.Run(0.1f);
            player.Tap(card);
            player.Run(2);
            return player.Test.Application.ReadScreen();
        });
    }
};

TEST_F(HeroRewards, HaveACardForEachType) {
    // An empty Look with Quantity 0 stands for "no card". The token alone keeps the 3 from CardOf;
    // the skin and the moves are reduced to 1. The "itm" rows cover three outcomes for one type: a
    // skin, a token and an item without a card.
    const struct {
        const char *Type, *Id, *Look;
        int Quantity;
    } cases[] = {{"chr", "torv", "HeroCardPortraitElement", 1},
                 {"itm", "cosmetic/borin-obsidian", "HeroSkinCard", 1},
                 {"itm", "token/rising-tide", "SpecialMoveItem", 3},
                 {"smal", "keystone", "SpecialMoveItem", 1},
                 {"csm", "keystone", "SpecialMoveItem", 1},
                 {"chr", "nobody", "", 0},
                 {"itm", "consumable/heal", "", 0},
                 {"csm", "nothing", "", 0}};
    EXPECT_TRUE(LooksAsItShould("screens/heroes", "Rewards", [&](toolkit::Element& all) {
        for (const auto& [type, id, look, quantity] : cases) {
            const auto card = CardOf(type, id);
            EXPECT_EQ(card ? card->TemplateKey() : "", look) << type << ' ' << id;
            EXPECT_EQ(card ? card->Quantity() : 0, quantity) << type << ' ' << id;
            if (card) AddInstance<BrokerageItemCard>(*all.Q("cards")).SetDataSource(card);
        }
        // The skin provider doesn't set a size, so the large layout is covered with data made by
        // hand.
        const auto skin = std::make_shared<HeroSkinCardData>();
        skin->SetSize(HeroSkinSize::Large);
        skin->SetName("Lifeguard");
        skin->SetPortrait("aska_lifeguard_pose");
        all.Q("large")->Q<HeroSkinCard>()->SetDataSource(skin);
    }));
}

// An entry that isn't a token opens the SpecialMoveDetailsModal.
TEST_F(HeroRewards, ShowDetailsOfASpecialMove) {
    EXPECT_TRUE(TellsAsItShould("MoveDetails", "csm", "keystone"));
}

// A token opens the SpecialMoveTokenDetailsModal, which also lists heroes.
TEST_F(HeroRewards, ShowWhichHeroCanUseAToken) {
    EXPECT_TRUE(TellsAsItShould("TokenDetails", "itm", "token/rising-tide"));
}

}  // namespace
}  // namespace ui
