#pragma once

#include "simulation/core/Frame.h"
#include "simulation/model/Enums.h"

namespace simulation::UpdatePeriodExtentions {

/// Returns the period in seconds, or 0 if the update rate is 0.
inline FP GetPeriodFP(UpdatePeriod period, int updateRate) {
    return updateRate ? FP::FromRaw((static_cast<int64_t>(period) << 16) / updateRate) : FP();
}

}  // namespace simulation::UpdatePeriodExtentions
