#pragma once

#include <map>
#include <string>

#include "base/Stopwatch.h"
#include "base/Task.h"
#include "game/flow/BehaviourTree.h"

namespace game {

/// Id of the text that the loading screen shows during a step that has no text of its own.
inline constexpr const char* DEFAULT_LOCALIZED_STRING = "ID_COMMON_BOOT_BASE_LOADING";

/// A step of the game's flow, named after its class. When it starts, it reports its name to the
/// crash reporter and its text to the loading screen.
class TrovBehaviour : public BehaviourNode {
public:
    explicit TrovBehaviour(std::string name,
                           std::string localizedStepName = DEFAULT_LOCALIZED_STRING);

    /// Returns the id of a text, or an empty string.
    const std::string& LocalizedStepName() const { return _localizedStepName; }
    /// Returns the name in snake case and without its prefix: "load_screen" for
    /// Behaviour_LoadScreen.
    std::string TelemetryName() const;

protected:
    void OnInitialize(GameStateContext& context) override;

private:
    const std::string _localizedStepName;
    int _initCount = 0;
};

/// A step that reports its duration to telemetry.
class TrovTimedBehaviour : public TrovBehaviour {
public:
    using TrovBehaviour::TrovBehaviour;

protected:
    base::Ticks ElapsedTime() const { return _stopwatch.Elapsed(); }

    void OnInitialize(GameStateContext& context) override;
    void OnTerminate(BehaviourStatus status) override;
    void OnReset(BehaviourStatus lastStatus) override;

private:
    base::Stopwatch _stopwatch;
};

/// A step that waits for a task. It fails if the task fails; a canceled task counts as a success.
class TrovAsyncBehaviour : public TrovBehaviour {
public:
    using TrovBehaviour::TrovBehaviour;

    /// Returns the part of the step's duration that was spent waiting for the player.
    virtual base::Ticks InteractiveTime() const { return base::Ticks::zero(); }

protected:
    base::Ticks ElapsedTime() const { return _stopwatch.Elapsed(); }

    /// Starts the task; returns an empty one if there is nothing to wait for. A coroutine may
    /// outlive the step, so it must own everything it uses after a `co_await`.
    virtual base::AnyTask DoTask(GameStateContext& context) = 0;

    virtual std::string TelemetryFightID() const { return {}; }
    virtual std::map<std::string, std::string> BuildTelemetryMetadata() const { return {}; }

    void OnInitialize(GameStateContext& context) override;
    BehaviourStatus OnUpdate(GameStateContext& context) override;
    void OnTerminate(BehaviourStatus status) override;
    void OnReset(BehaviourStatus lastStatus) override;

private:
    base::AnyTask _task;
    base::Stopwatch _stopwatch;
};

}  // namespace game
