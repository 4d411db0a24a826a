#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "economy/gamestore/GamestoreManager.h"
#include "economy/inventory/InventoryManager.h"
#include "zek/assets/curves/common/curves.fwd.h"

/// How heroes and gears gain levels, and the items that they are fed with. Those of a category have
/// ids that begin with it and "/"; the price of "<id>/xp" tells how much XP an item gives and what
/// feeding it costs.
namespace economy::TrovInventory {

inline constexpr const char* SoftCurrencyId = "currency/sc";

struct XPPriceItem {
    int64_t SoftCurrency = 0;
    int64_t XP = 0;
    GamestoreManager::PricePtr Price;
    InventoryManager::ItemPtr Item;  ///< null while the player has never had one
};

/// Items that give XP with their prices, by the items' ids and in the order of the prices.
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
    int32_t LevelXP = 0;  ///< what the level needs for the next

    bool operator==(const NewLevelXP&) const = default;
};

/// The XP items of a category, "cxp" for heroes and "gxp" for gears. Nothing without a game store.
base::Observable<XPPriceItems> ObserveXPPriceItems(platform::Root& root,
                                                   const std::string& xpItemCategory);

/// What the items give together. Throws for one that isn't in the table.
int32_t CalculateXPFromItems(const std::vector<UseXPItem>& items, const XPPriceItems& table);

/// Puts them into a request that feeds a hero or a gear, with where that is expected to lead.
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

// `levelCurve` tells what each level needs for the next; it is rounded up. None at the level where
// it ends, and at the last one.
using Curve = zek::assets::curves::common::Curve;
/// The XP that are missing until `levelCap`.
std::optional<int64_t> CalculateXPToLevelCap(const Curve& levelCurve, int32_t currentLevel,
                                             int32_t currentXP, int32_t levelCap);
/// Where `xp` more lead to. At `levelGate` the rest is lost.
std::optional<NewLevelXP> CalculateNewLevelXP(const Curve& levelCurve, int32_t currentLevel,
                                              int32_t currentXP, int32_t xp, int32_t levelGate);

/// The player's items that give `requiredXP`, as far as there are enough of them and of the soft
/// currency: those first that give most. Only the smallest kind may give more than is needed.
/// `idPrefix` narrows the category.
std::vector<UseXPItem> CalculateAutoXPItems(const InventoryManager& inventory, int64_t requiredXP,
                                            const XPPriceItems& table, const std::string& idPrefix);
std::vector<UseXPItem> CalculateAutoXPItems(int64_t xpTarget, int64_t softCurrency,
                                            std::vector<OwnedXPItem> owned,
                                            const std::string& smallItemId);

/// The soft currency in a list, whole units of each entry. None for no list and, with
/// `requireSoftCurrencyOnly`, for one that has other things too.
std::optional<int64_t> GetSoftCurrency(
    const zek::assets::brokerage::common::BrokerageListAsset* list, bool requireSoftCurrencyOnly);

}  // namespace economy::TrovInventory
