#pragma once

#include <map>
#include <string>

#include "base/Stopwatch.h"
#include "base/Task.h"
#include "game/flow/BehaviourTree.h"

namespace game {

/// What a step tells the player while it runs, unless it has something better.
inline constexpr const char* DEFAULT_LOCALIZED_STRING = "ID_COMMON_BOOT_BASE_LOADING";

/// A step of the game's flow, named after its class. When it starts it leaves its name for crash
/// reports and its text for the loading screen.
class TrovBehaviour : public BehaviourNode {
public:
    explicit TrovBehaviour(std::string name,
                           std::string localizedStepName = DEFAULT_LOCALIZED_STRING);

    /// The id of a text, or empty.
    const std::string& LocalizedStepName() const { return _localizedStepName; }
    /// "load_screen" for Behaviour_LoadScreen.
    std::string TelemetryName() const;

protected:
    void OnInitialize(GameStateContext& context) override;

private:
    const std::string _localizedStepName;
    int _initCount = 0;
};

/// A step that reports how long it took.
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

/// A step that waits for a task and fails as that does. A cancelled task counts as a success.
class TrovAsyncBehaviour : public TrovBehaviour {
public:
    using TrovBehaviour::TrovBehaviour;

    /// How much of its time the player took.
    virtual base::Ticks InteractiveTime() const { return base::Ticks::zero(); }

protected:
    base::Ticks ElapsedTime() const { return _stopwatch.Elapsed(); }

    /// None when there is nothing to wait for. A coroutine may outlive the step: what it uses after
    /// a `co_await` it must hold itself.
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
