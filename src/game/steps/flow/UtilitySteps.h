#pragma once

#include <functional>
#include <string>

#include "engine/core/Object.h"
#include "game/flow/TrovBehaviour.h"

namespace game {

class BootDependencies;

/// Changes the text of the current step on the loading screen.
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

/// Waits until the interface's materials are loaded, but not longer than `TimeoutSeconds`.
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

/// Creates the operator, which handles the messages of views from then on. Unhandled errors are
/// logged and shown to the player.
class Behaviour_InitOperators : public TrovTimedBehaviour {
public:
    Behaviour_InitOperators() : TrovTimedBehaviour("Behaviour_InitOperators") {}

protected:
    BehaviourStatus OnUpdate(GameStateContext& context) override;
};

/// Only leaves a trail for crash reports. Assets are released as soon as nothing refers to them.
class Behaviour_UnloadUnusedAssets : public TrovTimedBehaviour {
public:
    Behaviour_UnloadUnusedAssets() : TrovTimedBehaviour("Behaviour_UnloadUnusedAssets") {}

protected:
    BehaviourStatus OnUpdate(GameStateContext&) override { return BehaviourStatus::Succeeded; }
};

/// Returns freed memory to the system, and leaves a trail for crash reports.
class Behaviour_GCCollect : public TrovTimedBehaviour {
public:
    explicit Behaviour_GCCollect(std::string site);

protected:
    void OnInitialize(GameStateContext& context) override;
    BehaviourStatus OnUpdate(GameStateContext&) override { return BehaviourStatus::Succeeded; }

private:
    const std::string _site;
};

/// Publishes the version of the build to the interface.
class Behaviour_LoadBuildInfo : public TrovAsyncBehaviour {
public:
    Behaviour_LoadBuildInfo() : TrovAsyncBehaviour("Behaviour_LoadBuildInfo") {}

protected:
    base::AnyTask DoTask(GameStateContext& context) override;
};

/// Waits for the task that the function starts.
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
