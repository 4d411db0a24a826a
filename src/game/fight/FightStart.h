#pragma once

#include "game/fight/FightConfig.h"

namespace game {

/// Whether one of the server's fights is being loaded or fought. It takes no other one beside it:
/// the second one's report would tell of the first.
bool IsFighting();
/// Fails then. Before the server is asked to begin a fight.
void ExpectNoFight();

/// Leads into a fight that the server has begun. After it, the screens are as in that snapshot;
/// without one, at home. Where the fight can't be fought, the server is told so, and the task
/// fails.
base::Task<> StartFight(FightSetupPtr setup, std::string screenOnReturn = {}, bool isDuel = false);
/// For developers: a fight to train in, or the file of a replay that is shown in its place.
base::Task<> StartDebugFight(FightSetupPtr setup, bool isTraining, std::string replay);

/// Enters a fight that is ready, which it loads. All kinds of fights pass here. If that fails, the
/// player comes back and reads so.
void EnterFight(FightConfigPtr config);

/// Leads from a fight back to where the player came from, as it was then.
void ReturnFromFight(std::function<void()> onArrival = {});

/// Whether the fight that the player is in is one of the server's, which learns of its end.
bool IsInServersFight();

}  // namespace game
