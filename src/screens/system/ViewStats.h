#pragma once

#include "heroes/roster/ICharacter.h"
#include "ui/core/utils/StagedScreen.h"

namespace ui {

struct ViewStatsData : ScreenData {
    ViewStatsData();
};

/// Shows the local player's stats, with the heroes who determine the team's power.
class ViewStats final : public StagedScreen<ViewStatsData> {
protected:
    void Bind() override;
    Parts PartsIn() override { return {Q("team-header"), Q("team-cards"), Q("featured-stats")}; }

private:
    static constexpr size_t TeamSize = 4;

    void ShowTeam(const std::vector<heroes::ICharacterPtr>& team);

    std::vector<heroes::ICharacterPtr> _team;  // currently shown
};

}  // namespace ui
