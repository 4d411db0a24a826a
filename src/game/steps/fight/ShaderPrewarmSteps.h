#pragma once

#include <optional>

#include "engine/core/Routine.h"
#include "game/flow/TrovBehaviour.h"

/// While a fight is loaded, the graphics device makes the programs that it will need. None of these
/// steps ever fails: what goes wrong is logged, and the fight begins all the same.
namespace game {

/// From here on everything that is loaded is noted.
class Behaviour_BeginShaderPrewarm : public TrovBehaviour {
public:
    Behaviour_BeginShaderPrewarm() : TrovBehaviour("Behaviour_BeginShaderPrewarm") {}

protected:
    BehaviourStatus OnUpdate(GameStateContext& context) override;
};

/// Draws all of that once, behind the loading screen.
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

/// Once the fight is over.
class Behaviour_ReportShaderPrewarm : public TrovBehaviour {
public:
    Behaviour_ReportShaderPrewarm() : TrovBehaviour("Behaviour_ReportShaderPrewarm") {}

protected:
    BehaviourStatus OnUpdate(GameStateContext& context) override;
};

}  // namespace game
