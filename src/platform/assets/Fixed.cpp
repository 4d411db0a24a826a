/*
 * Stores a fixed-point number in its message as the raw integer, so `FP` values survive the round
 * trip exactly, while floats go through `FromDouble` first.
 */
#include "platform/assets/Fixed.h"

#include "zek/assets/fixedpoint/common/q4816.pb.h"

namespace zek::assets::fixedpoint::common {

Fixed ToFixed(base::FP value) {
    Fixed fixed;
    fixed.set_value(value.Raw());
    return fixed;
}

Fixed ToFixed(float value) { return ToFixed(base::FP::FromDouble(value)); }

base::FP ToFP(const Fixed& value) { return base::FP::FromRaw(value.value()); }

float AsFloat(const Fixed& value) { return ToFP(value).ToFloat(); }

}  // namespace zek::assets::fixedpoint::common
