#pragma once

#include <functional>
#include <vector>

#include "base/DisposableCollection.h"
#include "economy/trovinventory/XPItems.h"
#include "heroes/schemas/LevelXP.h"
#include "ui/widgets/heroes/LevelProgress.h"

namespace ui {

/// The food that the player selects for a hero or a rune: what is available, how much of it is
/// selected, and what that costs. It follows the inventory and the player's balance. Main thread
/// only.
class Feeding {
public:
    using Prices = economy::TrovInventory::XPPriceItems;
    using UseXPItem = economy::TrovInventory::UseXPItem;

    struct Food {
        economy::InventoryManager::ItemPtr Item;
        int64_t XP = 0, SoftCurrency = 0;  ///< gain and cost of a single item
        int64_t Chosen = 0;

        int64_t Left() const { return Item->Quantity() - Chosen; }
    };

    /// Offers the items that have a price and whose ID begins with `prefix`, except those with
    /// `except` in their ID.
    Feeding(const economy::InventoryManager& inventory, const std::string& prefix,
            const base::Observable<Prices>& prices, std::string except = {});

    /// Sets the XP missing until the highest possible level.
    void SetMissingXP(int64_t xp);
    /// Calls `changed` whenever the available food, the selection or the balance changes.
    void Follow(std::function<void()> changed) { _changed = std::move(changed); }

    /// Returns the available food, beginning with the one that gives the least XP. Food that is
    /// used up isn't included.
    const std::vector<Food>& Foods() const { return _foods; }
    /// Returns null if the food isn't available.
    const Food* Find(const std::string& id) const;

    /// Changes the selected quantity by `step`. Returns false if there isn't enough, or if more
    /// would be wasted.
    bool Step(const std::string& id, int step);
    /// Selects as many as are needed to reach the highest level together with the rest of the
    /// selection, or all of them if there are fewer.
    void ChooseMost(const std::string& id);
    void Clear();

    int32_t XP() const;
    int64_t Cost() const;
    int64_t MissingCoins() const { return std::max<int64_t>(Cost() - _balance, 0); }
    bool CanPay() const { return MissingCoins() == 0; }
    /// True if the selection is enough to reach the highest level.
    bool IsEnough() const { return XP() >= _missingXP; }
    base::Observable<bool> IsEnoughAsObservable() const { return _isEnough; }
    /// Returns the selected food.
    std::vector<UseXPItem> Chosen() const;
    /// Returns the progress that the selection would bring. `now` is the current level, and `next`
    /// the resulting one, or nullopt if nothing would change.
    LevelProgress Progress(const heroes::LevelXP& now, int32_t nextLevelXP, int32_t lastLevel,
                           const std::optional<economy::TrovInventory::NewLevelXP>& next) const;

private:
    Food* Get(const std::string& id) { return const_cast<Food*>(Find(id)); }
    /// Returns the XP of the selection without `food`.
    int64_t XPBeside(const Food* food) const;
    void Serve();
    void Tell() const;

    const std::string _except;
    std::function<void()> _changed;
    economy::InventoryManager::Items _items;
    Prices _prices;
    std::vector<Food> _foods;
    int64_t _missingXP = 0, _balance = 0;
    base::BehaviorSubject<bool> _isEnough;
    base::DisposableCollection _subs;
};

}  // namespace ui
