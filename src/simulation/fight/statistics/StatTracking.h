#pragma once

#include "simulation/core/System.h"
#include "simulation/model/MatchComponents.h"
#include "simulation/model/StatisticsComponents.h"

namespace simulation {

/// Statistics are kept for each fighter, for its team and for the match as a whole; the team and
/// the world always have them.
namespace StatTracking {

/// The match's.
inline TrackedStats& GetGameStats(Frame& f) {
    return f.Get<StatTrackingComponent>(f.SingletonEntity<WorldComponent>()).Stats;
}

/// Calls `change` with the statistics of all three.
template <class Change>
void Update(Frame& f, EntityRef fighter, EntityRef team, Change&& change) {
    if (auto* tracking = f.TryGet<StatTrackingComponent>(fighter)) change(tracking->Stats);
    change(f.Get<StatTrackingComponent>(team).Stats);
    change(GetGameStats(f));
}

inline void ResetStats(Frame& f, EntityRef entity) {
    f.Get<StatTrackingComponent>(entity).Stats = {};
}

}  // namespace StatTracking

/// Statistics begin at zero, whatever the entity's prototype says.
class StatTrackingSetupSystem : public System, public IOnComponentAdded<StatTrackingComponent> {
public:
    void OnAdded(Frame& f, EntityRef entity, StatTrackingComponent&) override {
        StatTracking::ResetStats(f, entity);
    }
};

}  // namespace simulation
