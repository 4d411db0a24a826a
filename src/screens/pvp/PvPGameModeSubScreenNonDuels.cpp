/*
 * Connects the player's team to the widgets that show its heroes and its power, and opens the team
 * drawer on a tap unless the data is read-only.
 */
#include "screens/pvp/PvPGameModeSubScreenNonDuels.h"

#include "screens/fightsetup/FighterLists.h"
#include "ui/foundation/elements/VisualElementExtensions.h"

namespace ui {

void PvPGameModeSubScreenNonDuels::Bind() {
    RegisterPropertyChangeCallback("IsReadOnly", [this](PvPGameModeSubScreenNonDuelsData& data) {
        EnableClass("pvp-game-mode-sub-screen-non-duels--read-only", data.IsReadOnly());
    });
}

bool PvPGameModeSubScreenNonDuels::OnDataSourceChanged(PvPGameModeSubScreenNonDuelsData* data) {
    if (!data) return false;
    MustQFromInstance<MatchScreenDuo>(*this, "pvp-game-mode-sub-screen-non-duels__fighters")
        .SetupForScreenInit(data->Team->Fighters, [this](int, const auto&) {
            // Looked up at the time of the tap, because IsReadOnly can change after this setup
            // without another call of OnDataSourceChanged.
            const auto* const shown = DataSourceOfType();
            if (shown && !shown->IsReadOnly()) shown->Team->OpenDrawer(DrawerSide::Left);
        });
    MustQFromInstance<TeamPower>(*this, "pvp-game-mode-sub-screen-non-duels__team-power")
        .SetDataSource(data->Team->Power);
    return true;
}

}  // namespace ui
