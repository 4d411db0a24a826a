/*
 * Registers the card, details, list and screen elements for rifts with the toolkit in one call.
 */
#include "screens/missions/rifts/Elements.h"

#include "screens/missions/rifts/RiftCard.h"
#include "screens/missions/rifts/RiftSelectScreen.h"
#include "toolkit/controls/Documents.h"

namespace ui {

void RegisterRiftElements(toolkit::ElementRegistry& registry) {
    registry.Add<RiftCard, RiftDetails, RiftList, RiftSelectScreen>();
}

}  // namespace ui
