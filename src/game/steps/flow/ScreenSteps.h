#pragma once

#include <memory>
#include <string>

#include "game/flow/TrovBehaviour.h"
#include "render/pipeline/MxRendererWorldContext.h"

namespace game {

/// Closes all screens, or those above the named one.
class Behaviour_ClearScreens : public TrovTimedBehaviour {
public:
    explicit Behaviour_ClearScreens(std::string clearToLocation = {});

protected:
    void OnInitialize(GameStateContext& context) override;
    BehaviourStatus OnUpdate(GameStateContext& context) override;

private:
    const std::string _clearToLocation;
    std::shared_ptr<bool> _clearCompleted;
};

// Between these two steps only the interface is rendered, not the 3D scene.

class Behaviour_SuspendCameraRendering : public TrovBehaviour {
public:
    Behaviour_SuspendCameraRendering() : TrovBehaviour("Behaviour_SuspendCameraRendering") {}

protected:
    BehaviourStatus OnUpdate(GameStateContext& context) override;
};

class Behaviour_ResumeCameraRendering : public TrovBehaviour {
public:
    Behaviour_ResumeCameraRendering() : TrovBehaviour("Behaviour_ResumeCameraRendering") {}

protected:
    BehaviourStatus OnUpdate(GameStateContext& context) override;
};

/// Tells the renderer which part of the game is about to be shown.
class Behaviour_SetRendererWorldSubStateId : public TrovTimedBehaviour {
public:
    explicit Behaviour_SetRendererWorldSubStateId(render::MxRendererWorldSubStateId subStateId);

protected:
    BehaviourStatus OnUpdate(GameStateContext& context) override;

private:
    const render::MxRendererWorldSubStateId _subStateId;
};

/// Shows or hides the layers of the menus that would lie behind a fight.
class Behaviour_ToggleClearDepthPanel : public TrovTimedBehaviour {
public:
    explicit Behaviour_ToggleClearDepthPanel(bool toggleOn);

protected:
    BehaviourStatus OnUpdate(GameStateContext& context) override;

private:
    const bool _toggleOn;
};

/// Shows the home menu, or restores the screens from which the player started a fight.
class Behaviour_ShowHomeMenu : public TrovBehaviour {
public:
    Behaviour_ShowHomeMenu() : TrovBehaviour("Behaviour_ShowHomeMenu") {}

protected:
    BehaviourStatus OnUpdate(GameStateContext& context) override;
};

/// Connects the interface's labels to the localized texts, and marks the screens that can't be left
/// with the back button.
class Behaviour_SetupUIGlobals : public TrovTimedBehaviour {
public:
    Behaviour_SetupUIGlobals() : TrovTimedBehaviour("Behaviour_SetupUIGlobals") {}

protected:
    BehaviourStatus OnUpdate(GameStateContext& context) override;
};

}  // namespace game
