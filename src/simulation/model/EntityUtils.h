#pragma once

#include "simulation/core/Frame.h"
#include "simulation/core/Prototypes.h"

/// All of the game's entities are made here.
namespace simulation::EntityUtils {

inline constexpr int kMaxIndex = 6140;

/// An error for an entity beyond the capacity.
void ValidateEntityCount(EntityRef entity);

EntityRef Create(Frame& f);
EntityRef Create(Frame& f, const EntityPrototype* prototype);
EntityRef Create(Frame& f, AssetRef<EntityPrototype> prototype);

}  // namespace simulation::EntityUtils
