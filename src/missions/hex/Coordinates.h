#pragma once

#include <cstdint>

#include "hex/assets/math/common/coordinate_systems.fwd.h"

namespace hex::assets::math::common {

/// Returns the third cube coordinate, which follows from the other two.
int32_t S(const AxialCoord& axial);

namespace Conversions {

AxialCoord CubeToAxial(const CubeCoord& cube);
CubeCoord AxialToCube(const AxialCoord& axial);

}  // namespace Conversions

}  // namespace hex::assets::math::common
