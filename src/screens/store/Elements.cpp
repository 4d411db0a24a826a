/*
 * Adds the element types of the store screens to a toolkit registry in a single call.
 */
#include "screens/store/Elements.h"

#include "screens/store/BundleOfferModal.h"
#include "screens/store/ModalNotEnoughResources.h"
#include "screens/store/ModalPurchaseConfirmation.h"
#include "screens/store/OfferCard.h"
#include "screens/store/OfferCardGroup.h"
#include "screens/store/ReplaceOfferModal.h"
#include "screens/store/SideDrawerRandomizedStore.h"
#include "screens/store/StoreItem.h"
#include "screens/store/StoreScreen.h"
#include "toolkit/controls/Documents.h"

namespace ui {

void RegisterStoreScreens(toolkit::ElementRegistry& registry) {
    // A new store element needs its type in this list and its header above. `OfferCard` is absent
    // because `AddOfferCard` only creates the two classes derived from it.
    registry.Add<BundleOfferModal, CostWithAnchor, HeroOfferCard, ItemOfferCard, MarketingLabel,
                 ModalNotEnoughResources, ModalPurchaseConfirmation, OfferCardCosts, OfferCardGroup,
                 OfferSubtitleLabel, ReplaceOfferModal, SideDrawerRandomizedStore, StoreItem,
                 StoreScreen>();
}

}  // namespace ui
