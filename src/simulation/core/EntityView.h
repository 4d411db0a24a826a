#pragma once

#include "simulation/core/Assets.h"

namespace simulation {

/// What the presentation makes for an entity with the component `View` of it. The simulation itself
/// never looks inside.
class EntityView : public AssetObject {
public:
    std::string Template;  ///< the address of a template of nodes
    OBJECT_FIELDS(EntityView, AssetObject, Template)
};

}  // namespace simulation
