/*
 * Turns owned items and gear into one common record that can be shown and sold. An id is first
 * sorted into a category by its prefix. `UnitOf` then builds the unit with its broker type and
 * broker id, and `SellPriceOf` matches those two against the entries of the game store.
 */
#include "ui/core/utils/InventoryUnits.h"

#include <algorithm>

#include "economy/inventory/InventoryManager.h"
#include "heroes/gears/GearsManager.h"
#include "heroes/gears/GearsUtils.h"

namespace ui {

std::optional<InventoryUnitCategory> CategoryOfItem(const std::string& itemId) {
    // Comes first because it overrides the prefixes: "consumable_use_1" has no category although
    // it starts with "consumable". The match counts anywhere in the id, even within a longer word
    // such as "house".
    if (itemId.find("use") != std::string::npos) return std::nullopt;
    if (itemId.starts_with("consumable")) return InventoryUnitCategory::Consumable;
    for (const char* const material : {"rankup", "cxp", "gxp"}) {
        if (itemId.starts_with(material)) return InventoryUnitCategory::Upgrade;
    }
    return std::nullopt;
}

std::optional<InventoryUnitCategory> CategoryOfGear(const std::string& templateId) {
    if (templateId.starts_with("rune")) return InventoryUnitCategory::Gear;
    if (templateId.starts_with("move")) return InventoryUnitCategory::SpecialMove;
    return std::nullopt;
}

InventoryUnit UnitOf(InventoryUnitCategory category, const economy::InventoryItemState& item) {
    return {.Category = category,
            .ModelId = item.ID(),
            .Name = item.Name(),
            .Amount = economy::WholeQuantity(static_cast<double>(item.Quantity())),
            .BrokerType = economy::InventoryManager::ItemBrokerType,
            .BrokerID = item.ID()};
}

// `Amount` keeps its default of 1, as each piece of gear is a unit of its own. The broker id is
// that of the template, so pieces of one template share their prices; the price context is made
// from the id of the piece itself.
InventoryUnit UnitOf(InventoryUnitCategory category, const heroes::GearWithState& gear) {
    const auto now = gear.Now();
    return {.Category = category,
            .ModelId = gear.ID(),
            .Name = now->Presentable.Name,
            .BrokerType = heroes::GearsManager::GearBrokerType,
            .BrokerID = now->TemplateID,
            .PriceContext = heroes::GearsUtils::NewGearContext(gear.ID())};
}

economy::GamestoreManager::PricePtr SellPriceOf(const InventoryUnit& unit,
                                                const economy::GamestoreManager::Prices& prices) {
    const auto& all = prices.Entities();
    const auto price = std::ranges::find_if(all, [&](const auto& each) {
        // An entry without sell prices is passed over, so a later one with the same key can still
        // match.
        return each->entry().type() == unit.BrokerType && each->entry().i_d() == unit.BrokerID &&
               each->sell_price().entries_size() > 0;
    });
    return price == all.end() ? nullptr : *price;
}

}  // namespace ui
