#pragma once

#include <functional>
#include <vector>

#include "base/DisposableCollection.h"
#include "economy/trovinventory/XPItems.h"
#include "heroes/schemas/LevelXP.h"
#include "ui/widgets/heroes/LevelProgress.h"

namespace ui {

/// The meal that the player puts together for a hero or a rune: what there is to eat, how much of
/// it is chosen, and what that costs. It follows the inventory and the balance. Main thread.
class Feeding {
public:
    using Prices = economy::TrovInventory::XPPriceItems;
    using UseXPItem = economy::TrovInventory::UseXPItem;

    struct Food {
        economy::InventoryManager::ItemPtr Item;
        int64_t XP = 0, SoftCurrency = 0;  ///< what one gives and costs
        int64_t Chosen = 0;

        int64_t Left() const { return Item->Quantity() - Chosen; }
    };

    /// Only items whose ids begin with `prefix` and that have a price can be eaten, and none with
    /// `except` in its id.
    Feeding(const economy::InventoryManager& inventory, const std::string& prefix,
            const base::Observable<Prices>& prices, std::string except = {});

    /// What is missing until the last level there is.
    void SetMissingXP(int64_t xp) { _missingXP = xp; }
    /// Calls back whenever there is something else, or another choice.
    void Follow(std::function<void()> changed) { _changed = std::move(changed); }

    /// What gives least comes first. What is used up isn't there.
    const std::vector<Food>& Foods() const { return _foods; }
    /// Null for what isn't there.
    const Food* Find(const std::string& id) const;

    /// Takes one more, or one less. False where there is none, or where more would be wasted.
    bool Step(const std::string& id, int step);
    /// Takes as many as lead to the last level, with all else that is chosen, or all there are.
    void ChooseMost(const std::string& id);
    void Clear();

    int32_t XP() const;
    int64_t Cost() const;
    bool CanPay() const { return Cost() <= _balance; }
    /// Whether what is chosen leads to the last level.
    bool IsEnough() const { return XP() >= _missingXP; }
    /// What is chosen.
    std::vector<UseXPItem> Chosen() const;
    /// Where that leads from a level; `next` is none where it leads nowhere.
    LevelProgress Progress(const heroes::LevelXP& now, int32_t nextLevelXP, int32_t lastLevel,
                           const std::optional<economy::TrovInventory::NewLevelXP>& next) const;

private:
    Food* Get(const std::string& id) { return const_cast<Food*>(Find(id)); }
    /// Of all that is chosen but that one.
    int64_t XPBeside(const Food* food) const;
    void Serve();
    void Tell() const;

    const std::string _except;
    std::function<void()> _changed;
    economy::InventoryManager::Items _items;
    Prices _prices;
    std::vector<Food> _foods;
    int64_t _missingXP = 0, _balance = 0;
    base::DisposableCollection _subs;
};

}  // namespace ui
