#pragma once

#include "screens/herodetails/Feeding.h"

namespace toolkit {
class Element;
}

namespace ui {

/// Shows an `ItemRow` for each available food, in which the player selects the quantity. `meal`
/// must live as long as the list.
void ShowFoods(toolkit::Element& list, Feeding& meal, bool hasMaxButtons = false);

}  // namespace ui
