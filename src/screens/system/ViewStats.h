#pragma once

#include "heroes/roster/ICharacter.h"
#include "ui/core/utils/StagedScreen.h"

namespace ui {

struct ViewStatsData : ScreenData {
    ViewStatsData();
};

/// What the local player has reached, with the heroes who make up the power of his team.
class ViewStats final : public StagedScreen<ViewStatsData> {
protected:
    void Bind() override;
    Parts PartsIn() override { return {Q("team-header"), Q("team-cards"), Q("featured-stats")}; }

private:
    static constexpr size_t TeamSize = 4;

    void ShowTeam(const std::vector<heroes::ICharacterPtr>& team);

    std::vector<heroes::ICharacterPtr> _team;  // on show
};

}  // namespace ui
