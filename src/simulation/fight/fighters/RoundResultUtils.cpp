/*
 * Decides a round by putting a result component on the team entities; the round counts as over as
 * soon as one such component exists.
 */
#include "simulation/fight/fighters/RoundResultUtils.h"

#include "base/Exception.h"
#include "simulation/fight/fighters/TeamUtils.h"
#include "simulation/model/FighterComponents.h"
#include "simulation/model/Signals.h"

namespace simulation::RoundResultUtils {

void Win(Frame& f, EntityRef team) {
    if (!f.Has<TeamComponent>(team)) {
        throw base::InvalidOperationError("f.Has<TeamComponent>(teamEntity)");
    }
    f.Set(team, TeamRoundResultsComponent{RoundResult::Win});
    const EntityRef enemy = TeamUtils::GetEnemyTeam(f, team);
    if (enemy) f.Set(enemy, TeamRoundResultsComponent{RoundResult::Loss});
    f.Signal(&IOnGameEnd::OnGameEnd);
}

void Draw(Frame& f, EntityRef team) {
    const EntityRef enemy = TeamUtils::GetEnemyTeam(f, team);
    // Without an enemy team the `&&` short-circuits, so no random number is drawn and the given
    // team wins.
    Win(f, enemy && f.RngSession().Next(0, 2) == 1 ? enemy : team);
}

bool IsRoundOver(const Frame& f) { return f.Count<TeamRoundResultsComponent>() > 0; }

}  // namespace simulation::RoundResultUtils
