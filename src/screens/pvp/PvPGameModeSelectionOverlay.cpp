#include "screens/pvp/PvPGameModeSelectionOverlay.h"

#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/items/ItemListView.h"
#include "ui/foundation/screens/ScreenManager.h"

namespace ui {

void PvPGameModeSelectionOverlay::OnSideDrawerContentLoaded() {
    for (const GameModeData::Ptr& mode : Data()->AvailableGameModes) {
        // The modes outlive this overlay, so the callback must not capture `this`.
        mode->OnClick = [select = Data()->OnGameModeSelected, id = mode->Id()](BaseButtonData&) {
            if (select) select(id);
            ScreenManager::Instance()->CloseOverlay<PvPGameModeSelectionOverlay>();
        };
    }
    MustQ<ItemListView>(*Content()).SetItemsSource(toolkit::MakeItems(Data()->AvailableGameModes));
}

}  // namespace ui
