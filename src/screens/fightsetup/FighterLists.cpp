#include "screens/fightsetup/FighterLists.h"

namespace ui {

void FighterListContainer::Bind() {
    ItemViewSingleSelectionContainer::Bind();
    // The screen decides which item is selected.
    View().AutoAdjustItemSelected = false;
    RegisterPropertyChangeCallback("Fighters", [this](VisualElementData& data) {
        View().SetItemsSource(
            toolkit::MakeItems(static_cast<const FighterListData&>(data).Fighters()));
    });
}

}  // namespace ui
