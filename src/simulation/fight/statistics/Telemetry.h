#pragma once

#include "simulation/core/Frame.h"
#include "simulation/model/Strings.h"

namespace simulation {

/// A counter of scripts. Its value is the name under which the fight's results report it.
class TelemetryStatDef : public SimString {
public:
    OBJECT_FIELDS(TelemetryStatDef, SimString)
};

/// What scripts count. With `propagate`, whoever the entity belongs to counts it too: up to a
/// fighter, its team and the match.
namespace TelemetryUtils {

using Stat = AssetRef<TelemetryStatDef>;

void IncrementStat(Frame& f, EntityRef entity, Stat stat, FP amount, bool propagate);
void MaxStat(Frame& f, EntityRef entity, Stat stat, FP value, bool propagate);
/// 0 if nothing was counted.
FP GetStat(const Frame& f, EntityRef entity, Stat stat);
/// Null at the end.
EntityRef PropagateUp(const Frame& f, EntityRef entity);

}  // namespace TelemetryUtils

}  // namespace simulation
