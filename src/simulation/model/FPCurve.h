/*
 * Wraps an animation curve as an asset object of its own.
 */
#pragma once

#include "simulation/core/Assets.h"

namespace simulation {

class FPCurve : public AssetObject {
public:
    base::FPAnimationCurve Curve;
    OBJECT_FIELDS(FPCurve, AssetObject, Curve)
};

}  // namespace simulation
