#include "screens/store/Elements.h"

#include "screens/store/BundleOfferModal.h"
#include "screens/store/ModalPurchaseConfirmation.h"
#include "screens/store/OfferCard.h"
#include "screens/store/OfferCardGroup.h"
#include "screens/store/StoreItem.h"
#include "screens/store/StoreScreen.h"
#include "toolkit/look/Documents.h"

namespace ui {

void RegisterStoreScreens(toolkit::ElementRegistry& registry) {
    registry.Add<BundleOfferModal, CostWithAnchor, HeroOfferCard, ItemOfferCard, MarketingLabel,
                 ModalPurchaseConfirmation, OfferCardCosts, OfferCardGroup, OfferSubtitleLabel,
                 StoreItem, StoreScreen>();
}

}  // namespace ui
