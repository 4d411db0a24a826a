/*
 * Keeps a list of item rows in step with the foods of a meal, and words the prompt that goes with
 * it. Presses on a row change the meal but not the row, so `ShowFoods` has to run again after a
 * change to show the new quantities.
 */
#include "screens/herodetails/FoodRows.h"

#include <algorithm>

#include "economy/brokerage/BrokerageEntry.h"
#include "ui/core/strings/HeroStrings.h"
#include "ui/core/strings/StringUtils.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/base/TrovImage.h"
#include "ui/widgets/items/ItemRow.h"

namespace ui {

namespace {

void AddRow(toolkit::Element& list, Feeding& meal, const Feeding::Food& food, bool hasMaxButton) {
    const std::string id = food.Item->ID();
    const auto icon = std::make_shared<TrovImage>();
    icon->AddClass("layer");
    icon->SetImageOrNone(food.Item->Icon());
    auto& row = AddInstance<ItemRow>(list);
    row.SetData(
        {.IconVE = icon,
         .Id = id,
         .ItemLabel = StringUtils::ToUpper(food.Item->Name()),
         .ItemSubLabel = base::CompositeFormat("+{0} {1}", food.XP, std::string(CommonStrings::XP)),
         .HasSelector = true,
         .HasMaxButton = hasMaxButton,
         .IsAtMax = meal.IsEnoughAsObservable()});
    // The handlers copy the ID instead of referring to `food`, because the meal's list of foods
    // can change while the row exists.
    row.OverrideOnSelectorPressed([&meal, id](int step) { meal.Step(id, step); });
    row.OnMaxPressed = [&meal, id] { meal.ChooseMost(id); };
}

}  // namespace

void ShowFoods(toolkit::Element& list, Feeding& meal, bool hasMaxButtons) {
    const auto& foods = meal.Foods();
    auto rows = list.All<ItemRow>();
    // Rebuilds the rows only if the IDs or their order differ. Otherwise the same rows stay and
    // just get new numbers, also while the player is pressing their buttons. Either way, row i
    // belongs to food i afterwards, which the loop below relies on.
    if (!std::ranges::equal(
            rows, foods, {}, [](const ItemRow* row) { return row->Data().Id; },
            [](const Feeding::Food& food) { return food.Item->ID(); })) {
        list.Clear();
        for (const Feeding::Food& food : foods) AddRow(list, meal, food, hasMaxButtons);
        rows = list.All<ItemRow>();
    }
    for (size_t i = 0; i < foods.size(); ++i) {
        rows[i]->UpdateAmountAndLabel(
            economy::WholeQuantity(static_cast<double>(foods[i].Item->Quantity())));
        rows[i]->SetSelectedAmount(economy::WholeQuantity(static_cast<double>(foods[i].Chosen)));
    }
}

// Having no food takes precedence over lacking coins, and `choose` is returned if neither applies.
std::string FoodPrompt(const Feeding& meal, const Text& choose, const std::string& name) {
    if (meal.Foods().empty()) return StringUtils::Format(RuneStrings::NoMaterials, name);
    if (!meal.CanPay()) {
        return StringUtils::Format(Text{"ID_SCREENS_RUNES_BASE_NO_COINS"},
                                   StringUtils::FormatNumber(meal.MissingCoins()));
    }
    return StringUtils::Format(choose, name);
}

}  // namespace ui
