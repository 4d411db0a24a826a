#pragma once

#include "simulation/core/Frame.h"

namespace simulation {

/// A named number that scripts send to what an entity looks and sounds like.
class DataFlow : public AssetObject {
public:
    FP Min;
    FP Max = 1;
    FP Default;
    OBJECT_FIELDS(DataFlow, AssetObject, Min, Max, Default)

    /// The default while nobody sends it. An error if there is no such flow.
    static FP GetValue(const Frame& f, EntityRef entity, AssetRef<DataFlow> flow);
    static void SetValue(Frame& f, EntityRef entity, AssetRef<DataFlow> flow, FP value);
    static void DeleteFlow(Frame& f, EntityRef entity, AssetRef<DataFlow> flow);
};

}  // namespace simulation
