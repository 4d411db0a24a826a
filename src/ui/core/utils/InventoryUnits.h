#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>

#include "economy/gamestore/GamestoreManager.h"
#include "economy/inventory/InventoryState.h"

namespace heroes {
class GearWithState;
}

namespace ui {

/// The kinds of things that a player has; each has a panel in the inventory.
enum class InventoryUnitCategory : int32_t { Consumable, Upgrade, Gear, SpecialMove };

/// None for what no panel shows. Ids that contain "use" are never shown.
std::optional<InventoryUnitCategory> CategoryOfItem(const std::string& itemId);
/// The same for the id of a gear's template.
std::optional<InventoryUnitCategory> CategoryOfGear(const std::string& templateId);

/// Something that the player has and may sell.
struct InventoryUnit {
    InventoryUnitCategory Category = InventoryUnitCategory::Consumable;
    std::string ModelId;  ///< the item's or the gear's
    std::string Name;
    int32_t Amount = 1;
    // What the game store has its prices under, and what a sale has to say beside that.
    std::string BrokerType, BrokerID;
    economy::GamestoreManager::PriceContext PriceContext;

    bool operator==(const InventoryUnit&) const = default;
};

/// What is to be sold of it.
struct InventoryUnitSelection {
    InventoryUnit Unit;
    int32_t SelectedAmount = Unit.Amount;
};

InventoryUnit UnitOf(InventoryUnitCategory category, const economy::InventoryItemState& item);
InventoryUnit UnitOf(InventoryUnitCategory category, const heroes::GearWithState& gear);

/// The first price at which the game store buys it; null where it doesn't.
economy::GamestoreManager::PricePtr SellPriceOf(const InventoryUnit& unit,
                                                const economy::GamestoreManager::Prices& prices);

}  // namespace ui
