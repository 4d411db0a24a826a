#pragma once

#include "simulation/core/System.h"
#include "simulation/model/Signals.h"

/// Statistics on what fighters do apart from hitting, and for how long.
namespace simulation {

class TagInStatsTrackingSystem : public System, public IOnTagOut, public IOnTagInSpecial {
public:
    void OnTagOut(Frame& f, EntityRef team, EntityRef tagInEntity, EntityRef tagOutEntity,
                  TagInType type) override;
    void OnTagInSpecial(Frame& f, EntityRef team, EntityRef tagInEntity, EntityRef tagOutEntity,
                        int32_t specialIndex) override;
};

class ThrowEscapeStatsTrackingSystem : public System, public IOnThrowEscape {
public:
    void OnThrowEscape(Frame& f, EntityRef attacker, EntityRef defender) override;
};

class MovementStatsTrackingSystem : public System, public IOnSwitchState {
public:
    void SwitchState(Frame& f, EntityRef entity, FighterStateMachineComponent& machine,
                     FightingEntityState state, const FighterStateContext& context) override;
};

/// Counts seconds while the match timer runs.
class TimeStatsTrackerSystem : public System {
public:
    void Update(Frame& f) override;
};

}  // namespace simulation
