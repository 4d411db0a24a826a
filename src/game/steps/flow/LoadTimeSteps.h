/*
 * Declares steps that act when they are initialized and succeed on their first update. To measure
 * a stretch, its start and stop steps must be given the same stopwatch.
 */
#pragma once

#include <functional>

#include "game/flow/TrovBehaviour.h"

namespace game {

using StopwatchPtr = std::shared_ptr<base::Stopwatch>;

// Steps that measure a part of a tree and report its duration.

class Behaviour_StartStopwatch : public TrovBehaviour {
public:
    Behaviour_StartStopwatch(StopwatchPtr stopwatch, std::string name);

protected:
    void OnInitialize(GameStateContext& context) override;
    BehaviourStatus OnUpdate(GameStateContext&) override { return BehaviourStatus::Succeeded; }

private:
    const StopwatchPtr _stopwatch;
    // Appears only in the log message. The pointer, not this name, decides which stopwatch is
    // used.
    const std::string _stopwatchName;
};

class Behaviour_StopStopwatch : public TrovBehaviour {
public:
    Behaviour_StopStopwatch(StopwatchPtr stopwatch, std::string name);

protected:
    void OnInitialize(GameStateContext& context) override;
    BehaviourStatus OnUpdate(GameStateContext&) override { return BehaviourStatus::Succeeded; }

private:
    const StopwatchPtr _stopwatch;
    const std::string _stopwatchName;
};

class Behaviour_SendLoadTimeTelemetry : public TrovBehaviour {
public:
    // The last two arguments can be left out for a load that has no fight or no details, and are
    // then sent empty.
    Behaviour_SendLoadTimeTelemetry(std::string loadType, std::function<base::Ticks()> getLoadTime,
                                    std::string fightId = {},
                                    std::map<std::string, std::string> metadata = {});

protected:
    void OnInitialize(GameStateContext& context) override;
    BehaviourStatus OnUpdate(GameStateContext&) override { return BehaviourStatus::Succeeded; }

private:
    const std::string _loadType;
    // Called when the step runs, because the duration may not be known yet when the tree is built.
    // It must not be empty, since calling an empty `std::function` throws.
    const std::function<base::Ticks()> _getLoadTime;
    const std::string _fightId;
    const std::map<std::string, std::string> _metadata;
};

}  // namespace game
