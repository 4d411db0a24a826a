/*
 * Works out what XP items are worth, how far their XP takes a level, and which of them to use for
 * a given amount. `ObserveXPPriceItems` joins the store's prices with the inventory in a table, on
 * which the calculations with items rely. The level calculations read the cost of each level from
 * a curve and return nullopt where it has no value. Amounts are rounded to whole numbers along the
 * way, so the order of rounding and adding matters.
 */
#include "economy/trovinventory/XPItems.h"

#include <algorithm>
#include <cmath>

#include "base/Operators.h"
#include "platform/assets/Curves.h"
#include "platform/core/Root.h"
#include "zek/assets/brokerage/common/brokerage.pb.h"
#include "zek/assets/curves/common/curves.pb.h"

namespace economy::TrovInventory {

namespace {

constexpr std::string_view priceSuffix = "/xp";

double QuantityOf(const zek::assets::brokerage::common::BrokerageEntryAsset& entry) {
    // The shared pointer owns nothing and merely points to `entry`, so the entry is neither copied
    // nor freed. The wrapper is gone before this returns and can't outlive it.
    return BrokerageEntryAsset({std::shared_ptr<void>(), &entry}).Q();
}

// `ids` and `table` are filled in step, so the same index means the same item in both.
// `CalculateAutoXPItems` depends on that.
XPPriceItems BuildTable(const std::string& category, const InventoryManager::Items& items,
                        const GamestoreManager::Prices& prices) {
    std::vector<std::string> ids;
    std::vector<std::shared_ptr<const XPPriceItem>> table;
    for (const auto& price : prices.Entities()) {
        const std::string& priceId = price->i_d();
        if (price->entry().type() != category || !priceId.starts_with(category + "/") ||
            !priceId.ends_with(priceSuffix)) {
            continue;
        }
        // With the category "a", the price id "a/b/xp" belongs to the item "a/b".
        ids.push_back(priceId.substr(0, priceId.size() - priceSuffix.size()));
        const auto item = std::ranges::find(items, ids.back(), &InventoryItemState::ID);
        // A price without soft currency is entered as 0, and an item that the inventory lacks as
        // null, so the table also covers items the player doesn't have.
        table.push_back(std::make_shared<const XPPriceItem>(
            XPPriceItem{GetSoftCurrency(&price->buy_price(), false).value_or(0),
                        WholeQuantity64(QuantityOf(price->entry())), price,
                        item == items.end() ? nullptr : *item}));
    }
    return {std::move(ids), std::move(table)};
}

/// Returns the XP needed to get from `level` to the next one.
std::optional<int64_t> CostOf(const Curve& levelCurve, int32_t level) {
    const auto value = Evaluate(levelCurve, static_cast<float>(level));
    if (!value) return std::nullopt;
    // Rounded up, so that a level is never reached too early: 99.2 costs 100.
    return WholeQuantity64(std::ceil(*value));
}

}  // namespace

base::Observable<XPPriceItems> ObserveXPPriceItems(platform::Root& root,
                                                   const std::string& xpItemCategory) {
    const auto* const gamestore = root.GetManagerOfType<GamestoreManager>();
    // Without a gamestore there are no prices, and the result never emits.
    if (!gamestore) return base::Subject<XPPriceItems>();
    // The inventory starts with an empty list, so the table appears as soon as the prices are
    // known, even if no items have arrived.
    return base::CombineLatest(
        [xpItemCategory](const InventoryManager::Items& items,
                         const GamestoreManager::Prices& prices) {
            return BuildTable(xpItemCategory, items, prices);
        },
        root.MustGetManagerOfType<InventoryManager>()
            .ObserveItemsPrefix(xpItemCategory + "/")
            .StartWith({}),
        gamestore->Pricings());
}

int32_t CalculateXPFromItems(const std::vector<UseXPItem>& items, const XPPriceItems& table) {
    // A double can hold sums beyond the range of `int32_t` until the final conversion. 3 items of
    // 100 XP and 1 of 500 give 800.
    double total = 0;
    for (const UseXPItem& item : items) {
        const auto entry = table.Find(item.ID);
        if (!entry) throw base::ArgumentError("Item " + item.ID + " is not a valid XP item");
        total += static_cast<double>(item.Quantity) * static_cast<double>(entry->XP);
    }
    return WholeQuantity(total);
}

std::optional<int64_t> CalculateXPToLevelCap(const Curve& levelCurve, int32_t currentLevel,
                                             int32_t currentXP, int32_t levelCap) {
    if (currentLevel >= levelCap) return std::nullopt;
    // XP already earned on the current level is deducted. With costs of 100 and 150 for levels 1
    // and 2, going from level 1 with 30 XP to a cap of 3 takes -30 + 100 + 150 = 220.
    double required = -static_cast<double>(currentXP);
    for (int32_t level = currentLevel; level < levelCap; ++level) {
        const auto cost = CostOf(levelCurve, level);
        if (!cost) return std::nullopt;
        required += static_cast<double>(*cost);
    }
    return WholeQuantity64(required);
}

std::optional<NewLevelXP> CalculateNewLevelXP(const Curve& levelCurve, int32_t currentLevel,
                                              int32_t currentXP, int32_t xp, int32_t levelGate) {
    if (xp < 0 || currentLevel >= levelGate) return std::nullopt;
    int32_t level = currentLevel;
    // Added in 64 bits, since the sum of two `int32_t` values may not fit into 32.
    int64_t left = int64_t(currentXP) + xp;
    while (true) {
        const auto cost = CostOf(levelCurve, level);
        // A level that costs nothing would use up no XP, so the loop could run on without end.
        if (!cost || *cost < 1) return std::nullopt;
        const int32_t levelXP = WholeQuantity(static_cast<double>(*cost));
        // With costs of 100 and 150 for levels 1 and 2, 30 XP on level 1 plus 120 new ones leave
        // 50 on level 2, out of 150.
        if (left < *cost) return NewLevelXP{level, static_cast<int32_t>(left), levelXP};
        left -= *cost;
        // At the gate, surplus XP is dropped, and the reported cost is that of the level just
        // completed.
        if (++level == levelGate) return NewLevelXP{level, 0, levelXP};
    }
}

std::vector<UseXPItem> CalculateAutoXPItems(const InventoryManager& inventory, int64_t requiredXP,
                                            const XPPriceItems& table,
                                            const std::string& idPrefix) {
    std::vector<OwnedXPItem> owned;
    std::string smallItemId;
    int64_t smallestXP = 0;
    for (size_t i = 0; i < table.Ids().size(); ++i) {
        const std::string& id = table.Ids()[i];
        const XPPriceItem& entry = *table.Entities()[i];
        if (!id.starts_with(idPrefix)) continue;
        // Looks at all items with the prefix, even those the player doesn't own. If the smallest
        // one isn't owned, the selection never exceeds the required XP. Among equals, the first
        // one wins.
        if (smallItemId.empty() || entry.XP < smallestXP) {
            smallItemId = id;
            smallestXP = entry.XP;
        }
        if (const auto item = inventory.GetItem(id)) {
            owned.push_back({id, item->Quantity(), entry.SoftCurrency, entry.XP});
        }
    }
    const auto softCurrency = inventory.GetResource(SoftCurrencyId);
    return CalculateAutoXPItems(requiredXP,
                                softCurrency ? WholeQuantity64(softCurrency->Quantity()) : 0,
                                std::move(owned), smallItemId);
}

// Takes as many as possible of the most valuable items first, and only the smallest kind may
// exceed the target. For 250 XP with 5 free items each of 100 and 30 XP, it picks 2 of the first,
// which leaves 50, then 2 of the second, for 260 in total.
std::vector<UseXPItem> CalculateAutoXPItems(int64_t xpTarget, int64_t softCurrency,
                                            std::vector<OwnedXPItem> owned,
                                            const std::string& smallItemId) {
    std::ranges::stable_sort(owned, std::greater(), &OwnedXPItem::XP);
    std::vector<UseXPItem> chosen;
    for (const OwnedXPItem& item : owned) {
        // The items are sorted in descending order, so after one without XP no useful ones follow.
        // This also prevents a division by zero below.
        if (xpTarget <= 0 || item.XP <= 0) break;
        const int64_t fitting = xpTarget / item.XP;
        const bool overshoots = fitting * item.XP < xpTarget && item.ID == smallItemId;
        int64_t quantity = std::min(fitting + (overshoots ? 1 : 0), item.Quantity);
        if (item.SoftCurrency > 0) {
            // With 50 soft currency left and a price of 20, at most 2 can be used.
            quantity = std::min(quantity, softCurrency / item.SoftCurrency);
        }
        // Goes on to the smaller items, which may still fit or be affordable.
        if (quantity < 1) continue;
        chosen.push_back({item.ID, quantity});
        softCurrency -= quantity * item.SoftCurrency;
        // One more than fits means that the target is exceeded, so the rest is set to 0 and the
        // loop ends.
        xpTarget = quantity > fitting ? 0 : xpTarget - quantity * item.XP;
    }
    return chosen;
}

std::optional<int64_t> GetSoftCurrency(
    const zek::assets::brokerage::common::BrokerageListAsset* list, bool requireSoftCurrencyOnly) {
    if (!list) return std::nullopt;
    double sum = 0;
    for (const auto& entry : list->entries()) {
        if (entry.type() == InventoryManager::ResourceBrokerType && entry.i_d() == SoftCurrencyId) {
            // Each entry is cut to a whole number before it is added, so 1.5 and 1.5 give 2. An
            // empty list gives 0, unlike a null one.
            sum += std::trunc(QuantityOf(entry));
        } else if (requireSoftCurrencyOnly) {
            return std::nullopt;
        }
    }
    return WholeQuantity64(sum);
}

}  // namespace economy::TrovInventory
