#pragma once

#include <cstdint>

#include "hex/assets/math/common/coordinate_systems.fwd.h"

namespace hex::assets::math::common {

/// The third coordinate, which follows from the others.
int32_t S(const AxialCoord& axial);

namespace Conversions {

AxialCoord CubeToAxial(const CubeCoord& cube);
CubeCoord AxialToCube(const AxialCoord& axial);

}  // namespace Conversions

}  // namespace hex::assets::math::common
