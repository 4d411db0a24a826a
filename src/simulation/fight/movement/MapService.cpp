/*
 * Looks up the arena behind the current map and, when a MapComponent is added, stores the arena's
 * environment tags in the tags variable of the world entity.
 */
#include "simulation/fight/movement/MapService.h"

#include "base/Exception.h"
#include "simulation/core/Prototypes.h"
#include "simulation/variables/VariablesService.h"

namespace simulation {

const MapCustomData& MapService::GetMapData(const Frame& f) {
    const Map* map = f.FindAsset(f.Globals().Map);
    // A missing map and a map without an arena both end up as null here, so the one check below
    // covers both.
    const auto* data = map ? f.FindAsset(AssetRef<MapCustomData>(map->UserAsset)) : nullptr;
    if (!data) throw base::InvalidOperationError("The fight has no map, or its map no arena");
    return *data;
}

void MapSystem::OnAdded(Frame& f, EntityRef, MapComponent&) {
    const MapCustomData& data = MapService::GetMapData(f);
    const EntityRef world = f.SingletonEntity<WorldComponent>();
    if (!world) return;
    Variables(f).SetVariable(f, world, VariableConstants::tags,
                             data.EnvironmentTags.Load(f, world));
}

}  // namespace simulation
