#pragma once

#include "screens/fightsetup/DuelTeam.h"
#include "ui/foundation/elements/VisualElementWithSubscriptionsOf.h"

namespace ui {

class PvPGameModeSubScreenNonDuelsData : public VisualElementDataWithComputedProperties {
public:
    explicit PvPGameModeSubScreenNonDuelsData(std::shared_ptr<DuelTeam> team)
        : Team(std::move(team)) {}

    const std::shared_ptr<DuelTeam> Team;

    /// True while the mode isn't open. The team can't be changed then.
    UI_PROP(bool, IsReadOnly, false)
};

/// Shows the player's team of two heroes in the `MatchScreenDuo` of
/// "pvp-game-mode-sub-screen-non-duels__fighters" and its power in the `TeamPower` of
/// "pvp-game-mode-sub-screen-non-duels__team-power". Tapping a hero opens the drawer in which the
/// team is chosen.
class PvPGameModeSubScreenNonDuels
    : public VisualElementWithEditorConfigSwitch<PvPGameModeSubScreenNonDuelsData> {
protected:
    void Bind() override;
    bool OnDataSourceChanged(PvPGameModeSubScreenNonDuelsData* data) override;
};

}  // namespace ui
