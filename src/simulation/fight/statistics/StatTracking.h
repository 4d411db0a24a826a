#pragma once

#include "simulation/core/System.h"
#include "simulation/model/MatchComponents.h"
#include "simulation/model/StatisticsComponents.h"

namespace simulation {

/// Statistics are kept for each fighter, for each team and for the whole match. Teams and the world
/// always have a `StatTrackingComponent`.
namespace StatTracking {

/// Returns the statistics of the match.
inline TrackedStats& GetGameStats(Frame& f) {
    return f.Get<StatTrackingComponent>(f.SingletonEntity<WorldComponent>()).Stats;
}

/// Calls `change` with the statistics of the fighter, the team and the match.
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

/// Resets new statistics to zero, whatever the entity's prototype contains.
class StatTrackingSetupSystem : public System, public IOnComponentAdded<StatTrackingComponent> {
public:
    void OnAdded(Frame& f, EntityRef entity, StatTrackingComponent&) override {
        StatTracking::ResetStats(f, entity);
    }
};

}  // namespace simulation
