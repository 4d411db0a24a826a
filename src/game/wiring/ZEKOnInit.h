#pragma once

#include "game/client/ZEK.h"

namespace game {

/// What connects the game to the platform's client, in its order.
std::span<const ZEKOnInit> ZEKOnInits();

// Those that stand in files of their own.
void ZEKOnInit_DuoLobby(platform::Root& root, base::DisposableCollection& subs);
void ZEKOnInit_Ferrox(platform::Root& root, base::DisposableCollection& subs);

}  // namespace game
