/*
 * Registers the item widgets with the toolkit's element registry in a single call.
 */
#include "ui/widgets/Elements.h"

#include "toolkit/controls/Documents.h"
#include "ui/widgets/items/Avatar.h"
#include "ui/widgets/items/BuffInfo.h"
#include "ui/widgets/items/BuffsListView.h"
#include "ui/widgets/items/Cost.h"
#include "ui/widgets/items/CostsRow.h"
#include "ui/widgets/items/EventModifier.h"
#include "ui/widgets/items/GearElement.h"
#include "ui/widgets/items/HeroClassElement.h"
#include "ui/widgets/items/IconRow.h"
#include "ui/widgets/items/ItemCard.h"
#include "ui/widgets/items/ItemContainer.h"
#include "ui/widgets/items/ItemFacets.h"
#include "ui/widgets/items/ItemRow.h"
#include "ui/widgets/items/RarityTag.h"
#include "ui/widgets/items/ResourceBar.h"
#include "ui/widgets/items/RewardCard.h"
#include "ui/widgets/items/RewardChest.h"
#include "ui/widgets/items/RewardItem.h"
#include "ui/widgets/items/Tag.h"

namespace ui {

void RegisterItemElements(toolkit::ElementRegistry& registry) {
    // Including a header registers nothing, so a new element must also be named here. One header
    // can bring several types: GearElement.h declares `GearButton`, `GearElement` and
    // `GearRarityElement`. The names are in alphabetical order, which makes a missing one easier
    // to spot.
    registry.Add<ActiveSelection, Avatar, BuffInfo, BuffsListView, Cost, CostsRow, EventModifier,
                 GearButton, GearElement, GearRarityElement, HeroClassElement, IconRow, ItemCard,
                 ItemConsumable, ItemContainer, ItemContainerHeader, ItemGear, ItemRow,
                 ItemSpecialAbility, ItemStat, ItemTag, PlayerAvatar, RarityTag, ResourceBar,
                 ResourceItem, RewardCard, RewardChest, RewardItem, Tag, TagList, TrovIconBase>();
}

}  // namespace ui
