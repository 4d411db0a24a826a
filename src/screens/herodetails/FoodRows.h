#pragma once

#include "screens/herodetails/Feeding.h"
#include "ui/core/strings/Text.h"

namespace toolkit {
class Element;
}

namespace ui {

/// Shows an `ItemRow` for each available food, in which the player selects the quantity. `meal`
/// must live as long as the list.
void ShowFoods(toolkit::Element& list, Feeding& meal, bool hasMaxButtons = false);

/// Returns `choose`, or what is missing to level up the hero or rune with this name.
std::string FoodPrompt(const Feeding& meal, const Text& choose, const std::string& name);

}  // namespace ui
