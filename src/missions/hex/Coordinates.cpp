/*
 * Converts hexagonal cells between axial and cube coordinates, deriving the third cube coordinate
 * as -q - r, so that the three add up to zero.
 */
#include "missions/hex/Coordinates.h"

#include "hex/assets/math/common/coordinate_systems.pb.h"

namespace hex::assets::math::common {

int32_t S(const AxialCoord& axial) {
    // Unsigned, so that an overflow wraps around.
    return static_cast<int32_t>(0u - static_cast<uint32_t>(axial.q()) -
                                static_cast<uint32_t>(axial.r()));
}

// Drops s without comparing it with q and r.
AxialCoord Conversions::CubeToAxial(const CubeCoord& cube) {
    AxialCoord axial;
    axial.set_q(cube.q());
    axial.set_r(cube.r());
    return axial;
}

CubeCoord Conversions::AxialToCube(const AxialCoord& axial) {
    CubeCoord cube;
    cube.set_q(axial.q());
    cube.set_r(axial.r());
    cube.set_s(S(axial));
    return cube;
}

}  // namespace hex::assets::math::common
