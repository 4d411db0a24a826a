#pragma once

#include <optional>

#include "base/FP.h"
#include "zek/assets/curves/common/curves.fwd.h"

/// Curves map a level, a rank or an amount to a value, using the first segment that accepts the
/// input. Values that affect fights use the fixed-point curves. All curves give the same results on
/// every device.
namespace zek::assets::curves::common {

/// Returns nullopt if no segment accepts `x`.
std::optional<float> Evaluate(const Curve& curve, float x);
std::optional<base::FP> Evaluate(const FixedCurve& curve, base::FP x);

/// Returns zero if no segment accepts `x`.
float Calculate(const Curve& curve, float x);
base::FP Calculate(const FixedCurve& curve, base::FP x);
float Calculate(const CurveAsset& curve, float x);
base::FP Calculate(const FixedCurveAsset& curve, base::FP x);

/// Returns the value of a constant curve, or nullopt if the curve has a slope or several segments.
/// The segment's bounds are ignored.
std::optional<float> IsConstant(const Curve& curve);
std::optional<base::FP> IsConstant(const FixedCurve& curve);
std::optional<float> IsConstant(const CurveAsset& curve);
std::optional<base::FP> IsConstant(const FixedCurveAsset& curve);

Curve NewConstantCurve(double value);
FixedCurve NewConstantCurve(base::FP value);

}  // namespace zek::assets::curves::common
