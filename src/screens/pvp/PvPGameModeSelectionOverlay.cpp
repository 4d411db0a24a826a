#include "screens/pvp/PvPGameModeSelectionOverlay.h"

#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/items/ItemListView.h"
#include "ui/foundation/screens/ScreenManager.h"

namespace ui {

void PvPGameModeSelectionOverlay::Bind() {
    SideDrawerBaseOverlay::Bind();
    RegisterPropertyChangeCallback(
        "AvailableGameModes", [this](PvPGameModeSelectionOverlayData& data) {
            for (const GameModeData::Ptr& mode : data.AvailableGameModes()) {
                mode->SetAvailability(mode->Window.State());
                // The modes outlive this overlay, so the callback must not capture `this`.
                mode->OnClick = [select = data.OnGameModeSelected, id = mode->Id()](auto&) {
                    if (select) select(id);
                    ScreenManager::Instance()->CloseOverlay<PvPGameModeSelectionOverlay>();
                };
            }
            // The drawer has no body if the data doesn't name one.
            if (auto* const list = Content()->Q<ItemListView>()) {
                list->SetItemsSource(toolkit::MakeItems(data.AvailableGameModes()));
            }
        });
}

}  // namespace ui
