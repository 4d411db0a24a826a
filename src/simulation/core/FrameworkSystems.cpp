/*
 * Builds a map's authored entities when it becomes current, and compares each player's connection
 * with a bit kept in the globals to detect a loss.
 */
#include "simulation/core/FrameworkSystems.h"

#include "simulation/core/Prototypes.h"

namespace simulation {

void EntityPrototypeSystem::OnMapChanged(Frame& f, AssetRef<Map>) {
    const Map* map = f.FindAsset(f.Globals().Map);
    if (!map) return;
    // Create every entity before adding components, because prototypes refer to each other by
    // index in this list.
    std::vector<EntityRef> entities(map->Entities.size());
    for (EntityRef& entity : entities) entity = f.Create();
    AddPrototypes(f, entities, map->Entities);
}

void PlayerConnectedSystem::Update(Frame& f) {
    Globals& globals = f.Globals();
    globals.PlayerConnectedCount = 0;
    for (PlayerRef player = 0; player < f.PlayerCount(); ++player) {
        const bool wasConnected = globals.PlayerLastConnectionState.IsSet(player);
        if (f.IsPlayerConnected(player)) {
            globals.PlayerLastConnectionState.Set(player);
            ++globals.PlayerConnectedCount;
        } else if (wasConnected) {
            // Clearing the bit makes the signal go out once per loss.
            globals.PlayerLastConnectionState.Clear(player);
            f.Signal(&IOnPlayerDisconnected::OnPlayerDisconnected, player);
        }
    }
}

}  // namespace simulation
