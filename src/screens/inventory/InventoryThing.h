#pragma once

#include "economy/inventory/InventoryManager.h"
#include "heroes/gears/GearWithState.h"
#include "heroes/roster/ICharacter.h"
#include "ui/core/utils/InventoryUnits.h"
#include "ui/widgets/base/Rarity.h"

namespace ui {

/// Something that the player has, with what the inventory orders, filters and sells it by.
struct InventoryThing {
    InventoryUnit Unit;
    economy::InventoryManager::ItemPtr Item;  ///< null for a gear
    heroes::GearPtr Gear;                     ///< null for an item
    heroes::GearWithState::ValuesPtr Now;     ///< the gear's
    std::optional<ui::Rarity> Rarity;
    economy::GamestoreManager::PricePtr SellPrice;  ///< null for what can't be sold
    std::optional<int64_t> Value;                   ///< the soft currency that one brings
    // Places in the order of all their names.
    int NameOrder = 0, SetOrder = 0;

    bool IsWorn() const { return Now && !Now->Equip.EquipId.empty(); }
    /// Null where none of the player's heroes wears it.
    heroes::ICharacterPtr Wearer() const;
};
using InventoryThings = std::vector<InventoryThing>;

/// Those of the category that the player has, by their ids.
InventoryThings ThingsOf(InventoryUnitCategory category,
                         const economy::InventoryManager::Items& items,
                         const std::vector<heroes::GearPtr>& gears,
                         const economy::GamestoreManager::Prices& prices);

/// By its unit, as it is now. None once the player no longer has it.
std::optional<InventoryThing> FindThing(const InventoryUnit& unit);

}  // namespace ui
