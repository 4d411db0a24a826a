#pragma once

#include "base/FP.h"
#include "zek/assets/fixedpoint/common/q4816.fwd.h"

/// `Fixed` represents a `base::FP` in the config data. A missing value reads as zero.
namespace zek::assets::fixedpoint::common {

Fixed ToFixed(base::FP value);
/// Truncates toward zero.
Fixed ToFixed(float value);

base::FP ToFP(const Fixed& value);
float AsFloat(const Fixed& value);

}  // namespace zek::assets::fixedpoint::common
