/*
 * Measures a stretch of a behaviour tree with a stopwatch that the steps share by pointer. The
 * start step restarts it, the stop step halts it and logs the time, and the telemetry step sends a
 * duration that it gets from a function. The work happens in `OnInitialize`, ahead of the call to
 * the base class.
 */
#include "game/steps/flow/LoadTimeSteps.h"

#include "base/CompositeFormat.h"
#include "engine/device/Log.h"
#include "game/diagnostics/LoadTimeTelemetry.h"

namespace game {

Behaviour_StartStopwatch::Behaviour_StartStopwatch(StopwatchPtr stopwatch, std::string name)
    : TrovBehaviour("Behaviour_StartStopwatch"),
      _stopwatch(std::move(stopwatch)),
      _stopwatchName(std::move(name)) {}

void Behaviour_StartStopwatch::OnInitialize(GameStateContext& context) {
    // Restarting discards the time of an earlier run: after runs of 4 s and 3 s the stopwatch
    // shows 3 s, not 7 s.
    _stopwatch->Restart();
    engine::Log::Information("Started load time stopwatch; name = " + _stopwatchName);
    TrovBehaviour::OnInitialize(context);
}

Behaviour_StopStopwatch::Behaviour_StopStopwatch(StopwatchPtr stopwatch, std::string name)
    : TrovBehaviour("Behaviour_StopStopwatch"),
      _stopwatch(std::move(stopwatch)),
      _stopwatchName(std::move(name)) {}

void Behaviour_StopStopwatch::OnInitialize(GameStateContext& context) {
    // Stopped before the message is built, so that logging doesn't add to the measured time.
    _stopwatch->Stop();
    engine::Log::Information(
        base::CompositeFormat("Stopped load time stopwatch; name = {0}; elapsed time = {1}",
                              _stopwatchName, _stopwatch->Elapsed()));
    TrovBehaviour::OnInitialize(context);
}

Behaviour_SendLoadTimeTelemetry::Behaviour_SendLoadTimeTelemetry(
    std::string loadType, std::function<base::Ticks()> getLoadTime, std::string fightId,
    std::map<std::string, std::string> metadata)
    : TrovBehaviour("Behaviour_SendLoadTimeTelemetry"),
      _loadType(std::move(loadType)),
      _getLoadTime(std::move(getLoadTime)),
      _fightId(std::move(fightId)),
      _metadata(std::move(metadata)) {}

void Behaviour_SendLoadTimeTelemetry::OnInitialize(GameStateContext& context) {
    LoadTimeTelemetry::SendLoadTimeTelemetry(_loadType, _getLoadTime(), _fightId, _metadata);
    TrovBehaviour::OnInitialize(context);
}

}  // namespace game
