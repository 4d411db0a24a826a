/*
 * Checks curve evaluation in two number formats at once. Curves are written as protobuf text and
 * parsed into float messages, and reflection then turns these into their fixed-point counterparts.
 * The main table runs each case through both forms and expects the same answer, so a change to one
 * evaluator that the other lacks shows up here. The remaining tests cover conversion limits,
 * invalid arithmetic, rounding, the detection of constant curves and formulas outside of segments.
 */
#include "platform/assets/Curves.h"

#include <google/protobuf/text_format.h>
#include <gtest/gtest.h>

#include <cmath>

#include "platform/assets/Fixed.h"
#include "zek/assets/curves/common/curves.pb.h"
#include "zek/assets/fixedpoint/common/q4816.pb.h"

namespace zek::assets::curves::common {
namespace {

using base::FP;
using base::operator""_fp;
using google::protobuf::Message;

template <class T>
T Parse(const std::string& text) {
    // A function that returns a value can't use `ASSERT_TRUE`, so a bad text is reported as a
    // failure and the test goes on with whatever was parsed.
    T message;
    EXPECT_TRUE(google::protobuf::TextFormat::ParseFromString(text, &message)) << text;
    return message;
}

/// Copies a message to its fixed-point counterpart, which has the same fields with `Fixed` instead
/// of `float`.
void CopyToFixed(const Message& from, Message& to) {
    using google::protobuf::FieldDescriptor;
    const auto& source = *from.GetReflection();
    const auto& target = *to.GetReflection();
    std::vector<const FieldDescriptor*> fields;
    // Lists only the fields that are set, so a field missing from the source stays missing in the
    // copy. The evaluators depend on this: `exponential { b: 2 c: 1 }` has no `a` and still gives
    // 2^3 + 1 = 9 at 3.
    source.ListFields(from, &fields);
    for (const auto* field : fields) {
        // Looked up by name, because a field descriptor belongs to one message type and can't be
        // used with the reflection of the other.
        const auto* twin = to.GetDescriptor()->FindFieldByName(field->name());
        if (field->is_repeated()) {
            // Repeated fields are taken to hold messages, as `segments` does. A repeated number
            // would need a branch of its own.
            for (int i = 0; i < source.FieldSize(from, field); ++i) {
                CopyToFixed(source.GetRepeatedMessage(from, field, i),
                            *target.AddMessage(&to, twin));
            }
        } else if (field->type() == FieldDescriptor::TYPE_FLOAT) {
            target.MutableMessage(&to, twin)->CopyFrom(
                fixedpoint::common::ToFixed(source.GetFloat(from, field)));
        } else if (field->type() == FieldDescriptor::TYPE_MESSAGE) {
            // `MutableMessage` marks the twin as set even if the nested message is empty, so
            // presence survives the copy here, too.
            CopyToFixed(source.GetMessage(from, field), *target.MutableMessage(&to, twin));
        } else if (field->type() == FieldDescriptor::TYPE_BOOL) {
            target.SetBool(&to, twin, source.GetBool(from, field));
        } else {
            // Any type not handled above ends up here and must be an enum. The value is passed as
            // a number, which doesn't depend on the enum's C++ type.
            target.SetEnumValue(&to, twin, source.GetEnumValue(from, field));
        }
    }
}

FixedCurve ToFixed(const Curve& curve) {
    FixedCurve fixed;
    CopyToFixed(curve, fixed);
    return fixed;
}

TEST(Fixed, ConvertsToAndFromFloats) {
    // Raw values are the number times 65536 without the fraction: 0.1 gives 6553.6 and thus 6553,
    // and -0.1 gives -6553. Numbers out of range stop at the limits of int64, and NaN becomes 0.
    const std::pair<float, int64_t> cases[] = {
        {1.5f, 98304}, {0.1f, 6553},       {-0.1f, -6553},      {-2.75f, -180224},
        {1e-5f, 0},    {1e30f, INT64_MAX}, {-1e30f, INT64_MIN}, {NAN, 0}};
    for (const auto& [number, raw] : cases) {
        EXPECT_EQ(fixedpoint::common::ToFixed(number).value(), raw) << number;
    }
    // If the value were rounded to a double first, the result would be one step lower.
    const FP large = FP::FromRaw((int64_t{1} << 62) + (int64_t{1} << 38) + 1);
    // The number is 2^46 + 2^22 + 2^-16. Floats of this size are 2^23 apart, so it lies just above
    // the middle between two of them, and the lowest raw bit alone decides that it rounds up.
    EXPECT_EQ(AsFloat(fixedpoint::common::ToFixed(large)), 0x1.000002p46f);
}

TEST(Curve, UsesTheFirstSegmentThatContainsX) {
    struct Case {
        const char* segments;
        float x;
        std::optional<float> value;
    };
    // A start belongs to its segment and an end doesn't, unless the flags say otherwise. A segment
    // without a formula is passed over. Polynomial terms run from x^4 down to the constant: at -2,
    // 16 - 16 + 12 - 8 + 5 = 9. Finalizer types 1 and 2 cap the result from above and below; 3, 4
    // and 5 round to a multiple of `param`, to the nearest, up and down. Ties go to the even
    // multiple: 12.5 is 2.5 steps of 5 and gives 10, while 17.5 is 3.5 steps and gives 20. An
    // unknown type gives no value.
    const Case cases[] = {
        {"segments { start: 1 end: 5 polynomial { e: 3 } }", 1, 3},
        {"segments { start: 1 end: 5 polynomial { e: 3 } }", 5, {}},
        {"segments { start: 1 end: 5 end_inclusive: true polynomial { e: 3 } }", 5, 3},
        {"segments { start: 1 start_exclusive: true polynomial { e: 3 } }", 1, {}},
        {"segments { end: 10 polynomial { e: 1 } } segments { polynomial { e: 2 } }", 9, 1},
        {"segments { end: 10 polynomial { e: 1 } } segments { polynomial { e: 2 } }", 10, 2},
        {"segments { } segments { polynomial { e: 2 } }", 0, 2},
        {"", 0, {}},

        {"segments { polynomial { a: 1 b: 2 c: 3 d: 4 e: 5 } }", 2, 57},
        {"segments { polynomial { a: 1 b: 2 c: 3 d: 4 e: 5 } }", -2, 9},
        {"segments { exponential { b: 2 c: 1 } }", 3, 9},
        {"segments { exponential { a: 3 b: 2 c: 1 } }", -1, 2.5f},
        {"segments { exponential { c: 1 } }", 0, 1},
        {"segments { logarithmic { a: 3 b: 10 c: 1 } }", 100, 7},
        {"segments { logarithmic { b: 2 } }", 32, 5},

        {"segments { polynomial { d: 1 } finalizer { type: 1 param: 50 } }", 70, 50},
        {"segments { polynomial { d: 1 } finalizer { type: 1 param: 50 } }", 30, 30},
        {"segments { polynomial { d: 1 } finalizer { type: 2 param: 50 } }", 70, 70},
        {"segments { polynomial { d: 1 } finalizer { type: 2 param: 50 } }", 30, 50},
        {"segments { polynomial { d: 1 } finalizer { type: 3 param: 5 } }", 12.5f, 10},
        {"segments { polynomial { d: 1 } finalizer { type: 3 param: 5 } }", 17.5f, 20},
        {"segments { polynomial { d: 1 } finalizer { type: 4 param: 5 } }", 11, 15},
        {"segments { polynomial { d: 1 } finalizer { type: 5 param: 5 } }", 14, 10},
        {"segments { polynomial { d: 1 } finalizer { type: 7 param: 5 } }", 14, {}},
    };
    for (const auto& [segments, x, value] : cases) {
        const auto curve = Parse<Curve>(segments);
        EXPECT_EQ(Evaluate(curve, x), value) << segments << " at " << x;
        // The inputs are whole numbers or halves, which fixed point holds exactly, so the results
        // can be compared without a tolerance.
        const auto fixed = Evaluate(ToFixed(curve), FP::FromDouble(x));
        EXPECT_EQ(fixed ? std::optional(fixed->ToFloat()) : std::nullopt, value)
            << "fixed " << segments << " at " << x;
    }
}

// The first case rounds to a multiple of a missing `param`, which reads as zero. The others use
// logarithm bases of 1 and 0 and a negative base with the fractional exponent 2.5. Fixed point has
// no NaN, so zero takes its place.
TEST(Curve, InvalidNumbersGiveNaNOrZeroInFixedPoint) {
    for (const std::string segment :
         {"polynomial { d: 1 } finalizer { type: 3 }", "logarithmic { b: 1 }",
          "logarithmic { a: 1 }", "exponential { b: -1 }"}) {
        const auto curve = Parse<Curve>("segments { " + segment + " }");
        EXPECT_TRUE(std::isnan(Calculate(curve, 2.5f))) << segment;
        EXPECT_EQ(Calculate(ToFixed(curve), 2.5_fp), 0) << segment;
    }
}

TEST(FixedCurve, RoundsEachProduct) {
    FixedCurve curve;
    // Raw 1 is the smallest step. Times 0.5 it is half a step, which has to round up to 1 again in
    // each of the four multiplications by x. Rounding just the final product, 1/16 of a step,
    // would give 0.
    curve.add_segments()->mutable_polynomial()->mutable_a()->set_value(1);
    EXPECT_EQ(Calculate(curve, 0.5_fp).Raw(), 1);
}

TEST(Curve, IsConstantWithoutASlope) {
    // The range of a lone segment doesn't matter: the first curve counts as constant although it
    // has no value outside of 1 to 2. Two segments never count, even with equal values, and
    // neither does a segment without a formula.
    const std::pair<const char*, std::optional<float>> cases[] = {
        {"segments { start: 1 end: 2 polynomial { e: 3 } }", 3},
        {"segments { polynomial { d: 1 e: 3 } }", {}},
        {"segments { exponential { c: 3 } }", 3},
        {"segments { logarithmic { a: 1 c: 3 } }", {}},
        {"segments { }", {}},
        {"segments { polynomial { e: 3 } } segments { polynomial { e: 3 } }", {}},
    };
    for (const auto& [segments, constant] : cases) {
        const auto curve = Parse<Curve>(segments);
        EXPECT_EQ(IsConstant(curve), constant) << segments;
        // The fixed-point result has another number type, so just its presence is compared.
        EXPECT_EQ(IsConstant(ToFixed(curve)).has_value(), constant.has_value()) << segments;
    }
    EXPECT_EQ(IsConstant(NewConstantCurve(3.5)), 3.5f);
    // 2.5 * 65536 = 163840, whatever the input is.
    EXPECT_EQ(Calculate(NewConstantCurve(2.5_fp), 7).Raw(), 163840);
}

TEST(CurveAsset, EvaluatesItsFormulaOutsideOfSegments) {
    // In a segment, this formula would be the constant 1.
    EXPECT_EQ(Calculate(Parse<CurveAsset>("exponential { c: 1 }"), 0), 2);
    // An asset with neither segments nor a formula gives zero instead of an error.
    EXPECT_EQ(Calculate(CurveAsset(), 5), 0);
}

}  // namespace
}  // namespace zek::assets::curves::common
