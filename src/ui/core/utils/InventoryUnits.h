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

/// The kinds of things that a player can own. Each has its own panel in the inventory.
enum class InventoryUnitCategory : int32_t { Consumable, Upgrade, Gear, SpecialMove };

/// Returns `std::nullopt` if no panel shows the item. Ids that contain "use" are never shown.
std::optional<InventoryUnitCategory> CategoryOfItem(const std::string& itemId);
/// The same for the id of a gear template.
std::optional<InventoryUnitCategory> CategoryOfGear(const std::string& templateId);

/// An item or a piece of gear that the player owns and may sell.
struct InventoryUnit {
    InventoryUnitCategory Category = InventoryUnitCategory::Consumable;
    std::string ModelId;  ///< the id of the item or gear
    std::string Name;
    int32_t Amount = 1;
    // The key of its prices in the game store, and the context that a sale requires.
    std::string BrokerType, BrokerID;
    economy::GamestoreManager::PriceContext PriceContext;

    bool operator==(const InventoryUnit&) const = default;
};

/// The amount of a unit to be sold.
struct InventoryUnitSelection {
    InventoryUnit Unit;
    int32_t SelectedAmount = Unit.Amount;
};

InventoryUnit UnitOf(InventoryUnitCategory category, const economy::InventoryItemState& item);
InventoryUnit UnitOf(InventoryUnitCategory category, const heroes::GearWithState& gear);

/// Returns the first price at which the game store buys the unit, or null if it doesn't.
economy::GamestoreManager::PricePtr SellPriceOf(const InventoryUnit& unit,
                                                const economy::GamestoreManager::Prices& prices);

}  // namespace ui
