/*
 * Turns an entry for a hero into a card that shows the hero's portrait. The provider is registered
 * for the "chr" template, creates a hero from the entry's ID and wraps it in `HeroCardData`. It
 * answers with null if it can't create one.
 */
#include "screens/heroes/HeroCardDataProvider.h"

#include "heroes/roster/CharactersManager.h"
#include "screens/heroes/HeroCardData.h"
#include "ui/core/store/GameUIManager.h"

namespace ui {

void HeroCardDataProvider::RegisterHeroCardDataProvider() {
    static const auto provider = std::make_shared<HeroCardDataProvider>();
    BrokerageCardDataManager::Get().RegisterBrokerageTemplateProvider("chr", provider);
}

base::Task<BrokerageItemCardDataPtr> HeroCardDataProvider::TryGetBrokerageCardData(
    economy::PresentationEntryPtr entry) {
    const auto* const heroes = GameUIManager::ManagerOfType<heroes::CharactersManager>();
    // The entry, its source and the manager can each be missing. The result is then null, as it is
    // for an ID without a hero.
    const auto hero = entry && entry->Source && heroes
                          ? heroes->CreateCharacterProxy(entry->Source->ID(), "", {1, 1, 0})
                          : nullptr;
    if (!hero) co_return nullptr;
    const auto card = std::make_shared<BrokerageItemCardData>();
    card->SetTemplateKey("HeroCardPortraitElement");
    card->TemplateData = std::make_shared<HeroCardData>(hero);
    card->SetQuantity(1);
    co_return card;
}

}  // namespace ui
