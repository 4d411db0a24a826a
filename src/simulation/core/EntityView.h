#pragma once

#include "simulation/core/Assets.h"

namespace simulation {

/// Describes what the presentation creates for an entity that has the component `View`. The
/// simulation itself never uses the contents.
class EntityView : public AssetObject {
public:
    std::string Template;  ///< the address of the node template to instantiate
    OBJECT_FIELDS(EntityView, AssetObject, Template)
};

}  // namespace simulation
