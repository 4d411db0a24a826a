/*
 * Turns the player's items and gears into one common form that the inventory can sort, filter and
 * sell. `ThingsOf` builds the list for a category in three passes: it collects the matching
 * things, adds their sell prices and values, and finally ranks their names. `FindThing` looks up a
 * single unit afresh in the managers, but fills in neither price nor value nor name positions.
 */
#include "screens/inventory/InventoryThing.h"

#include <map>

#include "base/Culture.h"
#include "economy/trovinventory/XPItems.h"
#include "heroes/gears/GearsManager.h"
#include "heroes/roster/CharactersManager.h"
#include "trov/assets/gears/client/gears.pb.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/widgets/base/RarityLook.h"

namespace ui {

using economy::InventoryManager;

namespace {

// `Rarity` stays unset for an item whose asset has no rarity, which differs from having the lowest
// one.
InventoryThing Make(InventoryUnitCategory category, const InventoryManager::ItemPtr& item) {
    using zek::assets::presentables::common::presentables::RarityPresentable;
    InventoryThing thing{.Unit = UnitOf(category, *item), .Item = item};
    if (const auto rarity = item->TryGetPresentable<RarityPresentable>()) {
        thing.Rarity = static_cast<Rarity>(rarity->rarity());
    }
    return thing;
}

InventoryThing Make(InventoryUnitCategory category, const heroes::GearPtr& gear) {
    // Taken once, so that `Now` and `Rarity` come from the same values.
    const auto now = gear->Now();
    return {.Unit = UnitOf(category, *gear),
            .Gear = gear,
            .Now = now,
            .Rarity = RarityOf(now->Template->presentables())};
}

/// Returns an empty string for a thing without a set, which sorts before all sets.
std::string SetNameOf(const InventoryThing& thing) {
    return thing.Now && thing.Now->Template->has_gear_set()
               ? Name(thing.Now->Template->gear_set().presentable())
               : "";
}

// Replaces text comparison by integers: things named Bow and Axe, the latter of set Wolf, give the
// sorted names "", "", Axe, Bow, Wolf. So Axe gets `NameOrder` 1 and `SetOrder` 3, Bow gets 2 and
// 0. The numbers are comparable only within one list, since they depend on the names in it.
void PlaceByNames(InventoryThings& things) {
    std::vector<std::string> names = {""};
    for (const auto& thing : things) {
        names.push_back(thing.Unit.Name);
        names.push_back(SetNameOf(thing));
    }
    base::SortTexts(names);
    std::map<std::string, int> places;
    // `emplace` ignores a name that is already there, so equal names share a position and the
    // positions have no gaps.
    for (const auto& name : names) places.emplace(name, static_cast<int>(places.size()));
    for (auto& thing : things) {
        thing.NameOrder = places[thing.Unit.Name];
        thing.SetOrder = places[SetNameOf(thing)];
    }
}

}  // namespace

heroes::ICharacterPtr InventoryThing::Wearer() const {
    const auto* const heroes = GameUIManager::ManagerOfType<heroes::CharactersManager>();
    // `IsWorn` also makes sure that `Now` isn't null, so it has to come before the use of `Now`.
    return heroes && IsWorn() ? heroes->TryGetCharacter(Now->Equip.EquipId) : nullptr;
}

InventoryThings ThingsOf(InventoryUnitCategory category, const InventoryManager::Items& items,
                         const std::vector<heroes::GearPtr>& gears,
                         const economy::GamestoreManager::Prices& prices) {
    InventoryThings things;
    for (const auto& item : items) {
        // An item whose quantity has dropped to 0 may still be in the list, but the player no
        // longer has it.
        if (item->Quantity() > 0 && CategoryOfItem(item->ID()) == category) {
            things.push_back(Make(category, item));
        }
    }
    for (const auto& gear : gears) {
        if (CategoryOfGear(gear->Now()->TemplateID) == category) {
            things.push_back(Make(category, gear));
        }
    }
    for (auto& thing : things) {
        thing.SellPrice = SellPriceOf(thing.Unit, prices);
        // Without a sell price `Value` stays empty, which keeps "can't be sold" apart from a value
        // of 0.
        if (!thing.SellPrice) continue;
        thing.Value =
            economy::TrovInventory::GetSoftCurrency(&thing.SellPrice->sell_price(), false);
    }
    PlaceByNames(things);
    return things;
}

std::optional<InventoryThing> FindThing(const InventoryUnit& unit) {
    // Any broker type other than that of items is looked up as a gear.
    if (unit.BrokerType == InventoryManager::ItemBrokerType) {
        const auto* const inventory = GameUIManager::ManagerOfType<InventoryManager>();
        const auto item = inventory ? inventory->GetItem(unit.ModelId) : nullptr;
        if (item && item->Quantity() > 0) return Make(unit.Category, item);
    } else {
        const auto* const gears = GameUIManager::ManagerOfType<heroes::GearsManager>();
        const auto gear = gears ? gears->TryGetGear(unit.ModelId) : nullptr;
        if (gear) return Make(unit.Category, gear);
    }
    return std::nullopt;
}

}  // namespace ui
