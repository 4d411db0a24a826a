#pragma once

#include "simulation/core/Frame.h"
#include "simulation/core/Prototypes.h"

/// All entities of the game are created through these functions, which enforce a limit.
namespace simulation::EntityUtils {

inline constexpr int kMaxIndex = 6140;

/// Throws if the entity's index is greater than `kMaxIndex`.
void ValidateEntityCount(EntityRef entity);

EntityRef Create(Frame& f);
EntityRef Create(Frame& f, const EntityPrototype* prototype);
EntityRef Create(Frame& f, AssetRef<EntityPrototype> prototype);

}  // namespace simulation::EntityUtils
