#pragma once

#include "screens/fightsetup/DuelTeam.h"
#include "ui/foundation/elements/VisualElementWithSubscriptionsOf.h"

namespace ui {

class PvPGameModeSubScreenNonDuelsData : public VisualElementDataWithComputedProperties {
public:
    explicit PvPGameModeSubScreenNonDuelsData(std::shared_ptr<DuelTeam> team)
        : Team(std::move(team)) {}

    const std::shared_ptr<DuelTeam> Team;

    /// The mode isn't open: its team is only to be looked at.
    UI_PROP(bool, IsReadOnly, false)
};

/// The two heroes with whom the player goes into a match, in the `MatchScreenDuo` of
/// "pvp-game-mode-sub-screen-non-duels__fighters", and their power, in the `TeamPower` of
/// "pvp-game-mode-sub-screen-non-duels__team-power". A tap on either opens the drawer with all.
class PvPGameModeSubScreenNonDuels
    : public VisualElementWithEditorConfigSwitch<PvPGameModeSubScreenNonDuelsData> {
protected:
    void Bind() override;
    bool OnDataSourceChanged(PvPGameModeSubScreenNonDuelsData* data) override;
};

}  // namespace ui
