#pragma once

#include "game/fight/FightConfig.h"

namespace game {

/// Returns true while one of the server's fights is being loaded or played. No other fight may
/// start then, because its result would be reported for the first one.
bool IsFighting();
/// Throws if `IsFighting`. Call it before asking the server to start a fight.
void ExpectNoFight();

/// Enters a fight that the server has set up. `screenOnReturn` is the snapshot of the screens to
/// restore afterwards; empty for the home screen. If the fight can't be played, it is reported as
/// abandoned, and the task fails.
base::Task<> StartFight(FightSetupPtr setup, std::string screenOnReturn = {}, bool isDuel = false);
/// For developers: starts a fight, optionally in training mode, or plays the replay file `replay`
/// instead.
base::Task<> StartDebugFight(FightSetupPtr setup, bool isTraining, std::string replay);

/// Loads and enters a fight; all fights start here. If that fails, the player returns to the menus
/// and sees an error message.
void EnterFight(FightConfigPtr config);

/// Returns from a fight to the state and the screens from which the player started it.
void ReturnFromFight(std::function<void()> onArrival = {});

/// Returns true if the current fight was set up by the server, which must be told its result.
bool IsInServersFight();

}  // namespace game
