#pragma once

#include "simulation/core/Frame.h"
#include "simulation/model/Strings.h"

namespace simulation {

/// A counter that scripts update. `Value` is the name under which the fight's results report it.
class TelemetryStatDef : public SimString {
public:
    OBJECT_FIELDS(TelemetryStatDef, SimString)
};

/// Counters of scripts. With `propagate`, a change also applies to the entity's owners: the
/// fighter, its team and the match.
namespace TelemetryUtils {

using Stat = AssetRef<TelemetryStatDef>;

void IncrementStat(Frame& f, EntityRef entity, Stat stat, FP amount, bool propagate);
void MaxStat(Frame& f, EntityRef entity, Stat stat, FP value, bool propagate);
/// Returns 0 if nothing was counted.
FP GetStat(const Frame& f, EntityRef entity, Stat stat);
/// Returns the owner to which a change propagates next, or null at the end of the chain.
EntityRef PropagateUp(const Frame& f, EntityRef entity);

}  // namespace TelemetryUtils

}  // namespace simulation
