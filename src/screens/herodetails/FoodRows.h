#pragma once

#include "screens/herodetails/Feeding.h"

namespace toolkit {
class Element;
}

namespace ui {

/// An `ItemRow` for all that there is to eat, by which the player chooses how much of it. The meal
/// lives as long as the list.
void ShowFoods(toolkit::Element& list, Feeding& meal, bool hasMaxButtons = false);

}  // namespace ui
