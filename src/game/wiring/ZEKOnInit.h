#pragma once

#include "game/client/ZEK.h"

namespace game {

/// Returns the functions that connect the game to the platform's client, in the order in which they
/// are called.
std::span<const ZEKOnInit> ZEKOnInits();

// Functions that are defined in other files.
void ZEKOnInit_DuoLobby(platform::Root& root, base::DisposableCollection& subs);
void ZEKOnInit_Ferrox(platform::Root& root, base::DisposableCollection& subs);

}  // namespace game
