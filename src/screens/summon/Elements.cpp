/*
 * Makes the summon screens, modals and smaller elements known to the toolkit by passing their
 * types to the given registry in a single Add call. To register a further element, include its
 * header and add its type to that list.
 */
#include "screens/summon/Elements.h"

#include "screens/summon/GachaGuaranteedProgress.h"
#include "screens/summon/GachaHeroDetailBadge.h"
#include "screens/summon/GachaOddsModal.h"
#include "screens/summon/GachaOpenScreen.h"
#include "screens/summon/GachaPreviewItem.h"
#include "screens/summon/GachaScreen.h"
#include "screens/summon/GachaSummaryLegend.h"
#include "screens/summon/GachaSummaryScreen.h"
#include "screens/summon/GachaSummonsScreen.h"
#include "screens/summon/GachaWishlistScreen.h"
#include "toolkit/controls/Documents.h"

namespace ui {

void RegisterSummonElements(toolkit::ElementRegistry& registry) {
    registry.Add<GachaGuaranteedProgress, GachaHeroDetailBadge, GachaOddsModal, GachaOpenScreen,
                 GachaPreviewItem, GachaScreen, GachaSummaryLegend, GachaSummaryScreen,
                 GachaSummonsScreen, GachaWishlistScreen>();
}

}  // namespace ui
