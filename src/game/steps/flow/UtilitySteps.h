#pragma once

#include <functional>
#include <string>

#include "engine/core/Object.h"
#include "game/flow/TrovBehaviour.h"

namespace game {

class BootDependencies;

/// Tells the player something of its own.
class Behaviour_UpdateLoadStep : public TrovTimedBehaviour {
public:
    explicit Behaviour_UpdateLoadStep(std::string loadStep);

protected:
    void OnInitialize(GameStateContext& context) override;
    BehaviourStatus OnUpdate(GameStateContext&) override { return BehaviourStatus::Succeeded; }

private:
    const std::string _loadStep;
};

class Behaviour_WaitForBootDependencies : public TrovTimedBehaviour {
public:
    Behaviour_WaitForBootDependencies() : TrovTimedBehaviour("Behaviour_WaitForBootDependencies") {}

protected:
    BehaviourStatus OnUpdate(GameStateContext& context) override;

private:
    engine::Ref<BootDependencies> _dependencies;
};

/// Goes on after half a minute in any case.
class Behaviour_WaitForUiMaterialResidency : public TrovTimedBehaviour {
public:
    static constexpr double TimeoutSeconds = 30;
    Behaviour_WaitForUiMaterialResidency()
        : TrovTimedBehaviour("Behaviour_WaitForUiMaterialResidency") {}

protected:
    BehaviourStatus OnUpdate(GameStateContext& context) override;

private:
    double _startTime = -1;
};

/// From now on what views ask for reaches its handlers.
class Behaviour_InitOperators : public TrovTimedBehaviour {
public:
    Behaviour_InitOperators() : TrovTimedBehaviour("Behaviour_InitOperators") {}

protected:
    BehaviourStatus OnUpdate(GameStateContext& context) override;
};

/// Assets go when nobody holds them any more, and memory with its last user: what is left of these
/// two steps is the trail that they leave for crash reports.
class Behaviour_UnloadUnusedAssets : public TrovTimedBehaviour {
public:
    Behaviour_UnloadUnusedAssets() : TrovTimedBehaviour("Behaviour_UnloadUnusedAssets") {}

protected:
    BehaviourStatus OnUpdate(GameStateContext&) override { return BehaviourStatus::Succeeded; }
};

class Behaviour_GCCollect : public TrovTimedBehaviour {
public:
    explicit Behaviour_GCCollect(std::string site);

protected:
    void OnInitialize(GameStateContext& context) override;
    BehaviourStatus OnUpdate(GameStateContext&) override { return BehaviourStatus::Succeeded; }

private:
    const std::string _site;
};

/// Tells the interface which build this is.
class Behaviour_LoadBuildInfo : public TrovAsyncBehaviour {
public:
    Behaviour_LoadBuildInfo() : TrovAsyncBehaviour("Behaviour_LoadBuildInfo") {}

protected:
    base::AnyTask DoTask(GameStateContext& context) override;
};

/// Waits for the operation that the function starts.
class Behaviour_GenericAsync : public TrovAsyncBehaviour {
public:
    explicit Behaviour_GenericAsync(std::function<base::AnyTask()> taskFactory);

protected:
    base::AnyTask DoTask(GameStateContext&) override { return _taskFactory(); }

private:
    const std::function<base::AnyTask()> _taskFactory;
};

class Behaviour_Delay : public TrovAsyncBehaviour {
public:
    explicit Behaviour_Delay(base::Ticks delay);

protected:
    base::AnyTask DoTask(GameStateContext&) override { return base::Delay(_delay); }

private:
    const base::Ticks _delay;
};

}  // namespace game
