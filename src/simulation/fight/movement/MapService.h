#pragma once

#include "simulation/core/System.h"
#include "simulation/model/MatchComponents.h"
#include "simulation/variables/Tags.h"

namespace simulation {

/// The game's description of an arena. The left and right ends of its bounds are its walls.
class MapCustomData : public AssetObject {
public:
    std::string Name;
    FPBounds2 Bounds;
    FPVector2 SpawnPoint;
    SerializedTagArray EnvironmentTags;
    OBJECT_FIELDS(MapCustomData, AssetObject, Name, Bounds, SpawnPoint, EnvironmentTags)
};

namespace MapService {
/// The description of the current map; an error if it has none.
const MapCustomData& GetMapData(const Frame& f);
}  // namespace MapService

/// Gives the world the tags of its arena.
class MapSystem : public System, public IOnComponentAdded<MapComponent> {
public:
    void OnAdded(Frame& f, EntityRef entity, MapComponent& map) override;
};

}  // namespace simulation
