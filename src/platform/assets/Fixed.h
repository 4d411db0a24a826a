#pragma once

#include "base/FP.h"
#include "zek/assets/fixedpoint/common/q4816.fwd.h"

/// `Fixed` is how content writes a `base::FP`; an absent one reads as zero.
namespace zek::assets::fixedpoint::common {

Fixed ToFixed(base::FP value);
/// Truncates toward zero.
Fixed ToFixed(float value);

base::FP ToFP(const Fixed& value);
float AsFloat(const Fixed& value);

}  // namespace zek::assets::fixedpoint::common
