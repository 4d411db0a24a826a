#pragma once

#include <span>

namespace base {
class DisposableCollection;
}
namespace platform {
class Root;
}

namespace game {

/// Connects a part of the game to the platform's client as soon as that exists. What it subscribes
/// to goes into the collection, which ends with the client.
using ZEKOnInit = void (*)(platform::Root& root, base::DisposableCollection& subs);

/// All of them, in their order.
std::span<const ZEKOnInit> ZEKOnInits();

// Those that stand in files of their own.
void ZEKOnInit_DuoLobby(platform::Root& root, base::DisposableCollection& subs);
void ZEKOnInit_Ferrox(platform::Root& root, base::DisposableCollection& subs);

}  // namespace game
