#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "economy/gamestore/GamestoreManager.h"
#include "economy/inventory/InventoryManager.h"
#include "zek/assets/curves/common/curves.fwd.h"

/// Calculates how heroes and gears gain levels from the items that they are fed with. The ids of a
/// category's items begin with the category and "/". The price with the id "<item id>/xp" defines
/// how much XP an item gives and what it costs to feed it.
namespace economy::TrovInventory {

inline constexpr const char* SoftCurrencyId = "currency/sc";

struct XPPriceItem {
    int64_t SoftCurrency = 0;
    int64_t XP = 0;
    GamestoreManager::PricePtr Price;
    InventoryManager::ItemPtr Item;  ///< null if the player has never had one
};

/// The items that give XP and their prices, keyed by item id, in the order of the prices.
using XPPriceItems = platform::EntityState<std::string, XPPriceItem>;

struct OwnedXPItem {
    std::string ID;
    int64_t Quantity = 0;
    int64_t SoftCurrency = 0;
    int64_t XP = 0;
};

struct UseXPItem {
    std::string ID;
    int64_t Quantity = 0;

    bool operator==(const UseXPItem&) const = default;
};

struct NewLevelXP {
    int32_t Level = 0;
    int32_t XP = 0;       ///< within that level
    int32_t LevelXP = 0;  ///< needed for the next level; at the level gate, for the last one

    bool operator==(const NewLevelXP&) const = default;
};

/// Observes the XP items of a category: "cxp" for heroes, "gxp" for gears. Emits nothing if there
/// is no game store.
base::Observable<XPPriceItems> ObserveXPPriceItems(platform::Root& root,
                                                   const std::string& xpItemCategory);

/// Returns the total XP of the items. Throws if one of them isn't in the table.
int32_t CalculateXPFromItems(const std::vector<UseXPItem>& items, const XPPriceItems& table);

/// Adds the items to a request that feeds a hero or a gear, and sets the expected result.
template <class Request>
void SetXPItems(Request& request, const std::vector<UseXPItem>& items, int32_t expectedLevel,
                int32_t expectedXP) {
    request.set_expected_level(expectedLevel);
    request.set_expected_x_p(expectedXP);
    for (const UseXPItem& item : items) {
        if (item.Quantity < 1) continue;
        auto& used = *request.add_items();
        used.set_i_d(item.ID);
        used.set_quantity(item.Quantity);
    }
}

// `levelCurve` maps each level to the XP needed for the next one, which is rounded up. The result
// is nullopt if the curve ends too early or the level can't rise any further.
using Curve = zek::assets::curves::common::Curve;
/// Returns the XP still missing to reach `levelCap`.
std::optional<int64_t> CalculateXPToLevelCap(const Curve& levelCurve, int32_t currentLevel,
                                             int32_t currentXP, int32_t levelCap);
/// Returns the level reached with `xp` more. XP beyond `levelGate` is lost.
std::optional<NewLevelXP> CalculateNewLevelXP(const Curve& levelCurve, int32_t currentLevel,
                                              int32_t currentXP, int32_t xp, int32_t levelGate);

/// Selects items of the player that give `requiredXP`, or less if there aren't enough items or soft
/// currency. Items that give the most XP are used first, and only the smallest kind may exceed the
/// requirement. Only ids that begin with `idPrefix` are considered.
std::vector<UseXPItem> CalculateAutoXPItems(const InventoryManager& inventory, int64_t requiredXP,
                                            const XPPriceItems& table, const std::string& idPrefix);
std::vector<UseXPItem> CalculateAutoXPItems(int64_t xpTarget, int64_t softCurrency,
                                            std::vector<OwnedXPItem> owned,
                                            const std::string& smallItemId);

/// Returns the amount of soft currency in a list, truncating each entry to whole units. Returns
/// nullopt if `list` is null or, with `requireSoftCurrencyOnly`, if it contains anything else.
std::optional<int64_t> GetSoftCurrency(
    const zek::assets::brokerage::common::BrokerageListAsset* list, bool requireSoftCurrencyOnly);

}  // namespace economy::TrovInventory
