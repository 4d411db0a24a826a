#pragma once

#include "simulation/core/System.h"
#include "simulation/model/MatchComponents.h"
#include "simulation/variables/Tags.h"

namespace simulation {

/// Describes an arena. The left and right edges of its bounds are the walls.
class MapCustomData : public AssetObject {
public:
    std::string Name;
    FPBounds2 Bounds;
    FPVector2 SpawnPoint;
    SerializedTagArray EnvironmentTags;
    OBJECT_FIELDS(MapCustomData, AssetObject, Name, Bounds, SpawnPoint, EnvironmentTags)
};

namespace MapService {
/// Returns the description of the current map. Throws if it has none.
const MapCustomData& GetMapData(const Frame& f);
}  // namespace MapService

/// Copies the arena's tags to the world entity.
class MapSystem : public System, public IOnComponentAdded<MapComponent> {
public:
    void OnAdded(Frame& f, EntityRef entity, MapComponent& map) override;
};

}  // namespace simulation
