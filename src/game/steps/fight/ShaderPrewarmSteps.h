#pragma once

#include <optional>

#include "engine/core/Routine.h"
#include "game/flow/TrovBehaviour.h"

/// Steps that compile the shaders of a fight while it is loading. They never fail: errors are
/// logged, and the fight starts anyway.
namespace game {

/// Starts to record everything that is loaded.
class Behaviour_BeginShaderPrewarm : public TrovBehaviour {
public:
    Behaviour_BeginShaderPrewarm() : TrovBehaviour("Behaviour_BeginShaderPrewarm") {}

protected:
    BehaviourStatus OnUpdate(GameStateContext& context) override;
};

/// Renders all recorded objects once, behind the loading screen.
class Behaviour_EndShaderPrewarm : public TrovTimedBehaviour {
public:
    Behaviour_EndShaderPrewarm() : TrovTimedBehaviour("Behaviour_EndShaderPrewarm") {}

protected:
    BehaviourStatus OnUpdate(GameStateContext& context) override;
    void OnTerminate(BehaviourStatus status) override;
    void OnReset(BehaviourStatus lastStatus) override;

private:
    std::optional<engine::Routine> _run;
};

/// Ends the recording and reports its results after the fight.
class Behaviour_ReportShaderPrewarm : public TrovBehaviour {
public:
    Behaviour_ReportShaderPrewarm() : TrovBehaviour("Behaviour_ReportShaderPrewarm") {}

protected:
    BehaviourStatus OnUpdate(GameStateContext& context) override;
};

}  // namespace game
