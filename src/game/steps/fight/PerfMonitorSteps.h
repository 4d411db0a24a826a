/*
 * Measures a fight with the shared monitor PerfMonitor::Fight(), which one step starts and the
 * other logs and stops. Both do their work in OnInitialize and succeed at their first update, so
 * they never hold up the flow.
 */
#pragma once

#include "engine/device/Log.h"
#include "game/diagnostics/PerfMonitor.h"
#include "game/flow/TrovBehaviour.h"

namespace game {

class Behaviour_StartFightPerfMonitor : public TrovBehaviour {
public:
    Behaviour_StartFightPerfMonitor() : TrovBehaviour("Behaviour_StartFightPerfMonitor") {}

protected:
    void OnInitialize(GameStateContext&) override { PerfMonitor::Fight().Start(); }
    BehaviourStatus OnUpdate(GameStateContext&) override { return BehaviourStatus::Succeeded; }
};

class Behaviour_StopFightPerfMonitor : public TrovBehaviour {
public:
    Behaviour_StopFightPerfMonitor() : TrovBehaviour("Behaviour_StopFightPerfMonitor") {}

protected:
    void OnInitialize(GameStateContext&) override {
        // The text is taken before Stop(), while the monitor is still running.
        engine::Log::Information(PerfMonitor::Fight().DebugString("Fight Perf Monitor"));
        PerfMonitor::Fight().Stop();
    }
    BehaviourStatus OnUpdate(GameStateContext&) override { return BehaviourStatus::Succeeded; }
};

}  // namespace game
