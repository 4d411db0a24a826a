/*
 * Runs the comparison operators against a threshold of 10, with quantities on both sides of it,
 * equal to it, and NaN.
 */
#include "platform/assets/Conditions.h"

#include <gtest/gtest.h>

#include <cmath>

#include "zek/assets/conditions/common/conditions.pb.h"

namespace zek::assets::conditions::common {
namespace {

TEST(Watch, ComparesAQuantityWithItsThreshold) {
    struct Case {
        ComparisonOp op;
        // Expected results for the quantities 9, 10, 11 and NaN.
        bool below, equal, above, nan;
    };
    // NaN is unequal to every number and has no order, so only the not-equal operator holds for
    // it.
    const Case cases[] = {
        {COMPARISON_OP_UNSPECIFIED, false, false, false, false},
        {COMPARISON_OP_EQUAL, false, true, false, false},
        {COMPARISON_OP_NOT_EQUAL, true, false, true, true},
        {COMPARISON_OP_LT, true, false, false, false},
        {COMPARISON_OP_GT, false, false, true, false},
        {COMPARISON_OP_LTE, true, true, false, false},
        {COMPARISON_OP_GTE, false, true, true, false},
        {COMPARISON_OP_IN, false, false, false, false},
    };
    for (const auto& [op, below, equal, above, nan] : cases) {
        Watch watch;
        watch.set_value(10);
        watch.set_op(op);
        // The operator is printed on failure because all cases share these lines.
        EXPECT_EQ(EvaluateWatch(watch, 9), below) << op;
        EXPECT_EQ(EvaluateWatch(watch, 10), equal) << op;
        EXPECT_EQ(EvaluateWatch(watch, 11), above) << op;
        EXPECT_EQ(EvaluateWatch(watch, NAN), nan) << op;
    }
}

}  // namespace
}  // namespace zek::assets::conditions::common
