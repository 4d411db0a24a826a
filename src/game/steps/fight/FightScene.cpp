/*
 * Feeds the fight's performance monitor from two sides: the component's update, and the frames
 * that the simulation reports as finished.
 */
#include "game/steps/fight/FightScene.h"

#include "engine/core/World.h"
#include "game/diagnostics/PerfMonitor.h"
#include "game/steps/fight/SimulationSteps.h"
#include "simulation/session/Runners.h"

namespace game {

using simulation::Runners;

GameBehaviour* GameBehaviour::Instance() { return engine::World::Current().Find<GameBehaviour>(); }

void GameBehaviour::OnCreate() {
    _simulated =
        Runners::Instance().Simulated().Subscribe([](const Runners::SimulateFinished& frame) {
            // All runners report here, so frames of other runners and of fights that aren't online
            // are dropped.
            if (frame.Of->Id() != FIGHT_RUNNER || !frame.Of->IsOnline()) return;
            PerfMonitor::Fight().OnFrameSimulated(frame.Tick, frame.IsPredicted);
        });
}

void GameBehaviour::Update() { PerfMonitor::Fight().Update(); }

}  // namespace game
