#pragma once

#include "economy/inventory/InventoryManager.h"
#include "heroes/gears/GearWithState.h"
#include "heroes/roster/ICharacter.h"
#include "ui/core/utils/InventoryUnits.h"
#include "ui/widgets/base/Rarity.h"

namespace ui {

/// Something that the player has, with the values by which the inventory sorts, filters and sells
/// it.
struct InventoryThing {
    InventoryUnit Unit;
    economy::InventoryManager::ItemPtr Item;  ///< null for a gear
    heroes::GearPtr Gear;                     ///< null for an item
    heroes::GearWithState::ValuesPtr Now;     ///< current values of `Gear`
    std::optional<ui::Rarity> Rarity;
    economy::GamestoreManager::PricePtr SellPrice;  ///< null if it can't be sold
    std::optional<int64_t> Value;                   ///< soft currency that one of them brings
    // Positions in the alphabetical order of all names.
    int NameOrder = 0, SetOrder = 0;

    bool IsWorn() const { return Now && !Now->Equip.EquipId.empty(); }
    /// Returns the hero who has equipped it, or null if there is none.
    heroes::ICharacterPtr Wearer() const;
};
using InventoryThings = std::vector<InventoryThing>;

/// Returns the player's things of that category, in the order of their IDs.
InventoryThings ThingsOf(InventoryUnitCategory category,
                         const economy::InventoryManager::Items& items,
                         const std::vector<heroes::GearPtr>& gears,
                         const economy::GamestoreManager::Prices& prices);

/// Returns the current state of the unit, or nullopt if the player no longer has it.
std::optional<InventoryThing> FindThing(const InventoryUnit& unit);

}  // namespace ui
