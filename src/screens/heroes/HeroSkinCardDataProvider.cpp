/*
 * Turns a reward or cost entry into card data when its ID is that of a known cosmetic item. The
 * brokerage manager calls the provider for entries of type "itm"; a null result means that this
 * provider has no card for the entry.
 */
#include "screens/heroes/HeroSkinCardDataProvider.h"

#include <algorithm>

#include "heroes/roster/CharactersManager.h"
#include "screens/heroes/HeroSkinCard.h"
#include "trov/assets/cosmetics/common/presentables/cosmetics.pb.h"
#include "ui/core/store/GameUIManager.h"

namespace ui {

void HeroSkinCardDataProvider::RegisterHeroSkinCardDataProvider() {
    static const auto provider = std::make_shared<HeroSkinCardDataProvider>();
    BrokerageCardDataManager::Get().RegisterBrokerageTemplateProvider("itm", provider);
}

base::Task<BrokerageItemCardDataPtr> HeroSkinCardDataProvider::TryGetBrokerageCardData(
    economy::PresentationEntryPtr entry) {
    const auto* const heroes = GameUIManager::ManagerOfType<heroes::CharactersManager>();
    if (!entry || !entry->Source || !heroes) co_return nullptr;
    // This local list must outlive the iterator found in it, which is read below.
    const auto skins = heroes->CosmeticItems();
    const auto skin = std::ranges::find(skins, entry->Source->ID(), &heroes::CosmeticItem::ID);
    if (skin == skins.end()) co_return nullptr;
    const auto shown = std::make_shared<HeroSkinCardData>();
    shown->SetName(skin->Item->Name());
    shown->SetPortrait(skin->Cosmetic->portrait());
    const auto card = std::make_shared<BrokerageItemCardData>();
    // The template key and the type of TemplateData belong together: the HeroSkinCard template
    // reads a HeroSkinCardData. Change them as a pair.
    card->SetTemplateKey("HeroSkinCard");
    card->TemplateData = shown;
    card->SetQuantity(1);
    card->QuantityNumberFormatter = [](int32_t) { return ""; };  // a skin is owned only once
    co_return card;
}

}  // namespace ui
