/*
 * Asks the card manager for hero rewards by ID, so that both the registration under "chr" and the
 * provider's answer are tested. A known hero must give a portrait card at level 1, an unknown one
 * no card.
 */
#include "screens/heroes/HeroCardDataProvider.h"

#include "economy/brokerage/SimpleBrokerage.h"
#include "screens/heroes/HeroCardData.h"
#include "ui/widgets/heroes/HeroCatalogTesting.h"

namespace ui {
namespace {

class HeroRewards : public HeroCatalogTest {
protected:
    HeroRewards() : HeroCatalogTest("torv", "") {}
};

TEST_F(HeroRewards, LookLikeTheirCards) {
    HeroCardDataProvider::RegisterHeroCardDataProvider();
    for (const auto& [id, isKnown] : {std::pair("torv", true), std::pair("nobody", false)}) {
        const auto card = BrokerageCardDataManager::Get()
                              .TryGetProviderCardAsync(
                                  std::make_shared<economy::SimpleBrokerageEntry>("chr", id, 1))
                              .Get();
        ASSERT_EQ(card != nullptr, isKnown) << id;
        // The unknown ID ends here, since its null card has nothing more to check.
        if (!card) continue;
        EXPECT_EQ(card->TemplateKey(), "HeroCardPortraitElement");
        // The cast to a reference throws if the data has another type, so the test fails instead
        // of reading wrong data.
        const auto& shown = dynamic_cast<const HeroCardData&>(*card->TemplateData);
        EXPECT_EQ(shown.Character()->Now()->TemplateID, id);
        EXPECT_EQ(shown.Level(), 1);
    }
}

}  // namespace
}  // namespace ui
