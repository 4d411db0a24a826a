#include "screens/herodetails/Feeding.h"

#include <algorithm>
#include <limits>

namespace ui {

// More than any level needs.
static int32_t ToXP(int64_t xp) {
    return static_cast<int32_t>(std::min<int64_t>(xp, std::numeric_limits<int32_t>::max()));
}

Feeding::Feeding(const economy::InventoryManager& inventory, const std::string& prefix,
                 const base::Observable<Prices>& prices, std::function<bool(int32_t xp)> isEnough)
    : _isEnough(std::move(isEnough)) {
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
        if (!price || item->Quantity() < 1) continue;
        const Food* const before = Find(item->ID());
        foods.push_back({item, price->XP, price->SoftCurrency,
                         before ? std::min(before->Chosen, item->Quantity()) : 0});
    }
    std::ranges::sort(foods, {},
                      [](const Food& food) { return std::pair(food.XP, food.Item->ID()); });
    _foods = std::move(foods);
    Tell();
}

void Feeding::Tell() const {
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
    if (step > 0 ? food->Left() < step || IsEnough() : food->Chosen < -step) return false;
    food->Chosen += step;
    Tell();
    return true;
}

void Feeding::ChooseMost(const std::string& id) {
    Food* const food = Get(id);
    if (!food) return;
    const int64_t others = XPBeside(food);
    int64_t least = 0, most = food->Item->Quantity();
    while (least < most) {
        const int64_t amount = (least + most) / 2;
        if (_isEnough(ToXP(others + amount * food->XP))) {
            most = amount;
        } else {
            least = amount + 1;
        }
    }
    food->Chosen = most;
    Tell();
}

void Feeding::Clear() {
    for (Food& food : _foods) food.Chosen = 0;
    Tell();
}

int32_t Feeding::XP() const { return ToXP(XPBeside(nullptr)); }

int64_t Feeding::XPBeside(const Food* without) const {
    int64_t xp = 0;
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

}  // namespace ui
