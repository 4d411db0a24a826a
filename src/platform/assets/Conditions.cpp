/*
 * Compares a quantity with a watch's threshold, using the operator that the watch names.
 */
#include "platform/assets/Conditions.h"

#include "zek/assets/conditions/common/conditions.pb.h"

namespace zek::assets::conditions::common {

bool EvaluateWatch(const Watch& watch, float quantity) {
    // Every float converts to double exactly, so this step doesn't alter the quantity.
    const double value = quantity;
    switch (watch.op()) {
        case COMPARISON_OP_EQUAL:
            return value == watch.value();
        case COMPARISON_OP_NOT_EQUAL:
            return value != watch.value();
        case COMPARISON_OP_LT:
            return value < watch.value();
        case COMPARISON_OP_GT:
            return value > watch.value();
        case COMPARISON_OP_LTE:
            return value <= watch.value();
        case COMPARISON_OP_GTE:
            return value >= watch.value();
        // An unspecified operator, or one with no case here such as COMPARISON_OP_IN, never holds.
        default:
            return false;
    }
}

}  // namespace zek::assets::conditions::common
