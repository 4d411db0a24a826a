#pragma once

#include "screens/pvp/GameModeData.h"
#include "ui/drawers/SideDrawerBaseOverlay.h"

namespace ui {

class PvPGameModeSelectionOverlayData : public SideDrawerBaseOverlayData {
public:
    PvPGameModeSelectionOverlayData() = default;
    PvPGameModeSelectionOverlayData(GameModes modes, std::function<void(const std::string&)> select)
        : OnGameModeSelected(std::move(select)) {
        SetAvailableGameModes(std::move(modes));
        SetContentAddressable("PvPGameModeSelectionContent");
    }

    UI_PROP(GameModes, AvailableGameModes)  ///< changes when they arrive from the server
    std::function<void(const std::string& id)> OnGameModeSelected;
};

/// A drawer with a button for each game mode, in the first `ItemListView` of its body. Choosing a
/// mode closes the drawer.
class PvPGameModeSelectionOverlay : public SideDrawerBaseOverlay<PvPGameModeSelectionOverlayData> {
protected:
    void Bind() override;
};

}  // namespace ui
