/*
 * Keeps the player's selection of XP items in step with prices, inventory and balance. New prices
 * or items go through Serve, which rebuilds the list and carries the selection over, while a new
 * balance leaves the list alone. Both paths and each change of the selection end in Tell, which
 * updates `_isEnough` and calls the follower. Until SetMissingXP sets a positive amount, the
 * selection counts as enough and Step refuses to add.
 */
#include "screens/herodetails/Feeding.h"

#include <algorithm>
#include <limits>

namespace ui {

Feeding::Feeding(const economy::InventoryManager& inventory, const std::string& prefix,
                 const base::Observable<Prices>& prices, std::string except)
    : _except(std::move(except)) {
    _subs.Add(prices.ObserveOnMainThread().Subscribe([this](const Prices& now) {
        _prices = now;
        Serve();
    }));
    _subs.Add(
        inventory.ObserveItemsPrefix(prefix).ObserveOnMainThread().Subscribe([this](auto& now) {
            _items = now;
            Serve();
        }));
    _subs.Add(inventory.ObserveResource(economy::TrovInventory::SoftCurrencyId)
                  .ObserveOnMainThread()
                  .Subscribe([this](const auto& balance) {
                      _balance = balance ? static_cast<int64_t>(balance->Quantity()) : 0;
                      Tell();
                  }));
}

void Feeding::Serve() {
    std::vector<Food> foods;
    for (const auto& item : _items) {
        const auto price = _prices.Find(item->ID());
        // Requiring at least 1 XP also protects the division in ChooseMost.
        if (!price || price->XP < 1 || item->Quantity() < 1) continue;
        // An empty `_except` would be found in each ID and exclude all items, hence the first
        // check.
        if (!_except.empty() && item->ID().find(_except) != std::string::npos) continue;
        // Find still searches the old list, which is replaced below. If 5 were selected and 3 are
        // left, 3 stay selected.
        const Food* const before = Find(item->ID());
        foods.push_back({item, price->XP, price->SoftCurrency,
                         before ? std::min(before->Chosen, item->Quantity()) : 0});
    }
    std::ranges::sort(foods, {},
                      [](const Food& food) { return std::pair(food.XP, food.Item->ID()); });
    _foods = std::move(foods);
    Tell();
}

// The follower isn't called, so it may set this amount itself without being called again.
void Feeding::SetMissingXP(int64_t xp) {
    _missingXP = xp;
    _isEnough.SetValue(IsEnough());
}

void Feeding::Tell() const {
    _isEnough.SetValue(IsEnough());
    if (_changed) _changed();
}

const Feeding::Food* Feeding::Find(const std::string& id) const {
    const auto found =
        std::ranges::find(_foods, id, [](const Food& food) { return food.Item->ID(); });
    return found == _foods.end() ? nullptr : &*found;
}

bool Feeding::Step(const std::string& id, int step) {
    Food* const food = Get(id);
    if (!food) return false;
    // Adding is refused once the selection is enough, but the last step may overshoot: with 90 of
    // 100 XP, food worth 50 is still accepted. Removing 3 when 2 are selected is refused.
    if (step > 0 ? food->Left() < step || IsEnough() : food->Chosen < -step) return false;
    food->Chosen += step;
    Tell();
    return true;
}

void Feeding::ChooseMost(const std::string& id) {
    Food* const food = Get(id);
    if (!food) return;
    const int64_t missing = std::max<int64_t>(_missingXP - XPBeside(food), 0);
    // The division rounds up. With 250 XP missing and 40 from other food, 210 remain, and food
    // worth 50 gives (210 + 49) / 50 = 5. If the other food suffices, the result is 0.
    food->Chosen = std::min((missing + food->XP - 1) / food->XP, food->Item->Quantity());
    Tell();
}

void Feeding::Clear() {
    for (Food& food : _foods) food.Chosen = 0;
    Tell();
}

// The sum is built in 64 bits and capped, so a huge selection can't turn negative.
int32_t Feeding::XP() const {
    return static_cast<int32_t>(
        std::min<int64_t>(XPBeside(nullptr), std::numeric_limits<int32_t>::max()));
}

int64_t Feeding::XPBeside(const Food* without) const {
    int64_t xp = 0;
    // Food is compared by address, so `without` must point into `_foods`. Null leaves nothing out.
    for (const Food& food : _foods) xp += &food == without ? 0 : food.XP * food.Chosen;
    return xp;
}

int64_t Feeding::Cost() const {
    int64_t cost = 0;
    for (const Food& food : _foods) cost += food.SoftCurrency * food.Chosen;
    return cost;
}

std::vector<Feeding::UseXPItem> Feeding::Chosen() const {
    std::vector<UseXPItem> chosen;
    for (const Food& food : _foods) {
        if (food.Chosen > 0) chosen.push_back({food.Item->ID(), food.Chosen});
    }
    return chosen;
}

LevelProgress Feeding::Progress(
    const heroes::LevelXP& now, int32_t nextLevelXP, int32_t lastLevel,
    const std::optional<economy::TrovInventory::NewLevelXP>& next) const {
    LevelProgress progress{.Level = now.Level,
                           .XP = now.XP,
                           .NewXP = now.XP,
                           .NextLevelXP = nextLevelXP,
                           .XPToGain = XP()};
    if (next) {
        progress.NewXP = next->XP;
        progress.NextLevelXP = next->LevelXP;
        progress.LevelsToGain = next->Level - now.Level;
    }
    // Going from level 10 to 12 gains 2 levels, which is the maximum if `lastLevel` is 12.
    progress.IsMax = progress.Level + progress.LevelsToGain >= lastLevel;
    return progress;
}

}  // namespace ui
