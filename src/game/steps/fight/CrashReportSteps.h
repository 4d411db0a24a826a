/*
 * Declares the pair of steps that bracket a fight for crash reporting. Both act in OnInitialize
 * and succeed on their first update, so neither holds up its sequence.
 */
#pragma once

#include "game/steps/fight/SimulationSteps.h"

namespace game {

/// Adds the details of the fight to crash reports.
class Behaviour_InitCrashReportHandlers : public TrovTimedBehaviour {
public:
    // The fight may be null; default data are then used.
    Behaviour_InitCrashReportHandlers(FightDataPtr fight, bool isMultiplayer);

protected:
    void OnInitialize(GameStateContext& context) override;
    BehaviourStatus OnUpdate(GameStateContext&) override { return BehaviourStatus::Succeeded; }

private:
    const FightDataPtr _fight;
    const bool _isMultiplayer;
};

// Empties the keys that the step above has set, for use when the fight is left.
class Behaviour_ClearCrashReportHandlers : public TrovTimedBehaviour {
public:
    Behaviour_ClearCrashReportHandlers()
        : TrovTimedBehaviour("Behaviour_ClearCrashReportHandlers") {}

protected:
    void OnInitialize(GameStateContext& context) override;
    BehaviourStatus OnUpdate(GameStateContext&) override { return BehaviourStatus::Succeeded; }
};

}  // namespace game
