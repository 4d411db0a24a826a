#include "screens/fightsetup/FighterLists.h"

namespace ui {

void FighterListContainer::Bind() {
    ItemViewSingleSelectionContainer::Bind();
    // What is selected is for the screen to say.
    View().AutoAdjustItemSelected = false;
    RegisterPropertyChangeCallback("Fighters", [this](VisualElementData& data) {
        View().SetItemsSource(
            toolkit::MakeItems(static_cast<const FighterListData&>(data).Fighters()));
    });
}

}  // namespace ui
