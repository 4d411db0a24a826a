#include "base/PortableMath.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <numbers>

namespace base::PortableMath {

namespace {

// These functions only add, multiply and divide doubles, which all processors round identically.
// Their errors are far smaller than the last bit of a float.

/// Returns the natural logarithm of a positive, finite number.
double Ln(double value) {
    int exponent = 0;
    double mantissa = std::frexp(value, &exponent);
    if (mantissa < std::numbers::sqrt2 / 2) {
        mantissa *= 2;
        --exponent;
    }
    const double s = (mantissa - 1) / (mantissa + 1);
    double sum = 0;
    for (int i = 23; i > 0; i -= 2) sum = sum * s * s + 1.0 / i;
    return exponent * std::numbers::ln2 + 2 * s * sum;
}

double Exp2(double exponent) {
    exponent = std::clamp(exponent, -1000.0, 1000.0);
    const double whole = std::floor(exponent + 0.5);
    const double rest = (exponent - whole) * std::numbers::ln2;
    double sum = 1;
    for (int i = 15; i > 0; --i) sum = 1 + sum * rest / i;
    return std::ldexp(sum, static_cast<int>(whole));
}

bool IsPositive(float value) { return value > 0 && std::isfinite(value); }

}  // namespace

// The C standard defines the results for zeros, infinities and NaN, so the C library computes
// those.

float Pow(float base, float exponent) {
    if (base == 0 || !std::isfinite(base) || !std::isfinite(exponent)) {
        return std::pow(base, exponent);
    }
    if (base < 0) {
        if (exponent != std::trunc(exponent)) return std::numeric_limits<float>::quiet_NaN();
        const float power = Pow(-base, exponent);
        return std::fmod(exponent, 2.0f) == 0 ? power : -power;
    }
    return static_cast<float>(Exp2(exponent * (Ln(base) / std::numbers::ln2)));
}

float Log(float value) {
    return IsPositive(value) ? static_cast<float>(Ln(value)) : std::log(value);
}

float Log10(float value) {
    return IsPositive(value) ? static_cast<float>(Ln(value) / std::numbers::ln10)
                             : std::log10(value);
}

}  // namespace base::PortableMath
