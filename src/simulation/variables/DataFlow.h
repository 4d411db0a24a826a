#pragma once

#include "simulation/core/Frame.h"

namespace simulation {

/// A named number that scripts set to control how an entity looks and sounds.
class DataFlow : public AssetObject {
public:
    FP Min;
    FP Max = 1;
    FP Default;
    OBJECT_FIELDS(DataFlow, AssetObject, Min, Max, Default)

    /// Returns the default if no script has set the value. Throws if the flow doesn't exist.
    static FP GetValue(const Frame& f, EntityRef entity, AssetRef<DataFlow> flow);
    static void SetValue(Frame& f, EntityRef entity, AssetRef<DataFlow> flow, FP value);
    static void DeleteFlow(Frame& f, EntityRef entity, AssetRef<DataFlow> flow);
};

}  // namespace simulation
