/*
 * Evaluates curves over float or fixed-point numbers with one set of templates. For a curve with
 * segments, the first segment that accepts the input and yields a value decides the result: its
 * constant or formula is computed, then its finalizer is applied. Curve assets hold a single
 * formula, so they go straight to it, without bounds or finalizer. The Calculate functions turn a
 * missing result into 0, and IsConstant reuses the check for constants that evaluation makes
 * first.
 */
#include "platform/assets/Curves.h"

#include <cmath>
#include <concepts>
#include <limits>

#include "base/PortableMath.h"
#include "platform/assets/Fixed.h"
#include "zek/assets/curves/common/curves.pb.h"

namespace zek::assets::curves::common {

namespace {

using base::FP;
using base::PortableMath::Log;
using base::PortableMath::Log10;
using base::PortableMath::Pow;

// Serves both as the size up to which a float multiplier counts as unset and as the tolerance for
// recognizing base 10.
constexpr float evaluateEpsilon = 0.00001f;

// Both kinds of curves use the same code, with `float` or `FP` as the number type. The following
// functions cover the differences between the two types.

float Read(float value) { return value; }
FP Read(const fixedpoint::common::Fixed& value) { return ToFP(value); }

float ToFloat(float value) { return value; }
float ToFloat(FP value) { return value.ToFloat(); }

template <class Number>
Number FromDouble(double value) {
    // The branch for the other type is discarded at compile time, so each instantiation returns
    // its own number type.
    if constexpr (std::same_as<Number, FP>) {
        return FP::FromDouble(value);
    } else {
        return static_cast<float>(value);
    }
}

// A float this close to zero, of either sign, counts as unset, while a fixed-point multiplier must
// be exactly zero.
bool IsUnset(float multiplier) { return std::abs(multiplier) <= evaluateEpsilon; }
bool IsUnset(FP multiplier) { return multiplier == 0; }

float EvaluatePolynomial(float x, float a, float b, float c, float d, float e) {
    return a * Pow(x, 4) + b * Pow(x, 3) + c * (x * x) + d * x + e;
}
// Each term is multiplied from left to right, starting with its coefficient. Fixed-point products
// can round, so regrouping the factors may change the result.
FP EvaluatePolynomial(FP x, FP a, FP b, FP c, FP d, FP e) {
    return a * x * x * x * x + b * x * x * x + c * x * x + d * x + e;
}

float Logarithm(float x, float base) {
    if (std::abs(base - 10) < evaluateEpsilon) return Log10(x);
    // Log(1) is 0, so base 1 would divide by zero. For base 0 or infinity the divisor is infinite,
    // and the quotient would be 0 for ordinary inputs instead of NaN. An input of 1 is let through
    // for those two bases, since its logarithm is 0.
    if (base == 1 || (x != 1 && (base == 0 || std::isinf(base)))) {
        return std::numeric_limits<float>::quiet_NaN();
    }
    // Change of base: 8 with base 2 gives about 2.079 / 0.693 = 3.
    return Log(x) / Log(base);
}

/// Returns a * value + c. An unset `a` counts as 1.
template <class Number>
Number Scale(float value, Number a, Number c) {
    // The power or logarithm arrives as a float and is converted first, so scaling and offset use
    // the curve's own number type. For value 8 and c 1, an `a` of 0 gives 9 and an `a` of 2 gives
    // 17.
    const auto number = FromDouble<Number>(value);
    return (IsUnset(a) ? number : number * a) + c;
}

/// `Formulas` is a segment or a curve without segments. Both hold one of the three formulas.
template <class Number, class Formulas>
std::optional<Number> EvaluateFormula(const Formulas& formulas, Number x) {
    switch (formulas.curve_case()) {
        case Formulas::kPolynomial: {
            const auto& f = formulas.polynomial();
            return EvaluatePolynomial(x, Read(f.a()), Read(f.b()), Read(f.c()), Read(f.d()),
                                      Read(f.e()));
        }
        case Formulas::kExponential: {
            const auto& f = formulas.exponential();
            return Scale(Pow(ToFloat(Read(f.b())), ToFloat(x)), Read(f.a()), Read(f.c()));
        }
        case Formulas::kLogarithmic: {
            const auto& f = formulas.logarithmic();
            return Scale(Logarithm(ToFloat(x), ToFloat(Read(f.b()))), Read(f.a()), Read(f.c()));
        }
        default:
            return std::nullopt;
    }
}

// Returns the offset if the other coefficients are exactly 0, and nullopt if one is set or there
// is no formula. The formula itself wouldn't give the offset: a float logarithm with a = 0, b = 0
// and c = 5 has base 0 and yields NaN for inputs other than 1, while this returns 5.
template <class Number, class Formulas>
std::optional<Number> ConstantOf(const Formulas& formulas) {
    const auto unlessSloped = [](const auto& f) -> std::optional<Number> {
        if (Read(f.a()) != 0 || Read(f.b()) != 0) return std::nullopt;
        return Read(f.c());
    };
    switch (formulas.curve_case()) {
        case Formulas::kPolynomial: {
            const auto& f = formulas.polynomial();
            // Here c belongs to the squared term and e is the offset, so unlessSloped only serves
            // to check a and b, and its value is dropped.
            if (Read(f.c()) != 0 || Read(f.d()) != 0 || !unlessSloped(f)) return std::nullopt;
            return Read(f.e());
        }
        case Formulas::kExponential:
            return unlessSloped(formulas.exponential());
        case Formulas::kLogarithmic:
            return unlessSloped(formulas.logarithmic());
        default:
            return std::nullopt;
    }
}

/// Returns nullopt for a finalizer that this version doesn't know.
template <class Number, class Finalizer>
std::optional<Number> Finalize(const Finalizer& finalizer, Number value) {
    const Number param = Read(finalizer.param());
    // Treats param as a step and rounds the value to a multiple of it. With value 7 and param 5
    // the count is 1.4, so rounding and floor give 5 and ceiling gives 10. The division is done in
    // float for both number types.
    const auto toMultiple = [&](auto round) {
        const float count = ToFloat(value) / ToFloat(param);
        return FromDouble<Number>(round(static_cast<double>(count)) *
                                  static_cast<double>(ToFloat(param)));
    };
    switch (finalizer.type()) {
        case SEGMENT_FINALIZER_TYPE_UNSPECIFIED:
            return value;
        case SEGMENT_FINALIZER_TYPE_MIN:
            // Keeps the smaller of the two, so param is an upper limit: 12 with param 10 becomes
            // 10. The next case makes it a lower limit.
            return value > param ? param : value;
        case SEGMENT_FINALIZER_TYPE_MAX:
            return value < param ? param : value;
        case SEGMENT_FINALIZER_TYPE_ROUND:
            // In the default rounding mode halves go to the even count: 12.5 with param 5 is 2.5
            // steps, which becomes 2 and gives 10.
            return toMultiple([](double count) { return std::nearbyint(count); });
        case SEGMENT_FINALIZER_TYPE_CEILING:
            return toMultiple([](double count) { return std::ceil(count); });
        case SEGMENT_FINALIZER_TYPE_FLOOR:
            return toMultiple([](double count) { return std::floor(count); });
        default:
            return std::nullopt;
    }
}

template <class Number, class Segment>
bool Accepts(const Segment& segment, Number x) {
    if (segment.has_start()) {
        const Number start = Read(segment.start());
        // By default the start is included and the end is not, so of two segments that meet at 10
        // only the second accepts 10. Negating the whole comparison makes a bound reject NaN.
        if (!(segment.start_exclusive() ? x > start : x >= start)) return false;
    }
    if (segment.has_end()) {
        const Number end = Read(segment.end());
        if (!(segment.end_inclusive() ? x <= end : x < end)) return false;
    }
    return true;
}

template <class Number, class PiecewiseCurve>
std::optional<Number> EvaluateSegments(const PiecewiseCurve& curve, Number x) {
    for (const auto& segment : curve.segments()) {
        if (!Accepts(segment, x)) continue;
        std::optional<Number> value = ConstantOf<Number>(segment);
        if (!value) value = EvaluateFormula(segment, x);
        // Constants pass through the finalizer, too. If there is no formula or the finalizer is
        // unknown, the value is empty and the search goes on with the next segment.
        if (value) value = Finalize(segment.finalizer(), *value);
        if (value) return value;
    }
    return std::nullopt;
}

}  // namespace

std::optional<float> Evaluate(const Curve& curve, float x) { return EvaluateSegments(curve, x); }
std::optional<FP> Evaluate(const FixedCurve& curve, FP x) { return EvaluateSegments(curve, x); }

float Calculate(const Curve& curve, float x) { return Evaluate(curve, x).value_or(0); }
FP Calculate(const FixedCurve& curve, FP x) { return Evaluate(curve, x).value_or(0); }
float Calculate(const CurveAsset& curve, float x) { return EvaluateFormula(curve, x).value_or(0); }
FP Calculate(const FixedCurveAsset& curve, FP x) { return EvaluateFormula(curve, x).value_or(0); }

std::optional<float> IsConstant(const Curve& curve) {
    // A curve without segments isn't constant by this test, although Calculate returns 0 for it
    // everywhere.
    return curve.segments_size() == 1 ? ConstantOf<float>(curve.segments(0)) : std::nullopt;
}
std::optional<FP> IsConstant(const FixedCurve& curve) {
    return curve.segments_size() == 1 ? ConstantOf<FP>(curve.segments(0)) : std::nullopt;
}
std::optional<float> IsConstant(const CurveAsset& curve) { return ConstantOf<float>(curve); }
std::optional<FP> IsConstant(const FixedCurveAsset& curve) { return ConstantOf<FP>(curve); }

Curve NewConstantCurve(double value) {
    Curve curve;
    // The segment has no bounds, so it accepts every input, and the unset coefficients read as 0,
    // so ConstantOf finds e.
    curve.add_segments()->mutable_polynomial()->set_e(static_cast<float>(value));
    return curve;
}

FixedCurve NewConstantCurve(FP value) {
    FixedCurve curve;
    *curve.add_segments()->mutable_polynomial()->mutable_e() = fixedpoint::common::ToFixed(value);
    return curve;
}

}  // namespace zek::assets::curves::common
