#pragma once

#include <optional>

#include "base/FP.h"
#include "zek/assets/curves/common/curves.fwd.h"

/// Curves map a level, a rank or an amount to a value, by the first segment that accepts it. The
/// fixed ones are for values that enter fights; all give the same results on every device.
namespace zek::assets::curves::common {

/// None where no segment accepts `x`.
std::optional<float> Evaluate(const Curve& curve, float x);
std::optional<base::FP> Evaluate(const FixedCurve& curve, base::FP x);

/// Zero where no segment accepts `x`.
float Calculate(const Curve& curve, float x);
base::FP Calculate(const FixedCurve& curve, base::FP x);
float Calculate(const CurveAsset& curve, float x);
base::FP Calculate(const FixedCurveAsset& curve, base::FP x);

/// The constant, or none for a curve with a slope or with several segments. Bounds don't count.
std::optional<float> IsConstant(const Curve& curve);
std::optional<base::FP> IsConstant(const FixedCurve& curve);
std::optional<float> IsConstant(const CurveAsset& curve);
std::optional<base::FP> IsConstant(const FixedCurveAsset& curve);

Curve NewConstantCurve(double value);
FixedCurve NewConstantCurve(base::FP value);

}  // namespace zek::assets::curves::common
