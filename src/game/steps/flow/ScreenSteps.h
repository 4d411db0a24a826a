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

// Between these two the world isn't drawn, only the interface.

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

/// Tells the renderer what the game is about to show.
class Behaviour_SetRendererWorldSubStateId : public TrovTimedBehaviour {
public:
    explicit Behaviour_SetRendererWorldSubStateId(render::MxRendererWorldSubStateId subStateId);

protected:
    BehaviourStatus OnUpdate(GameStateContext& context) override;

private:
    const render::MxRendererWorldSubStateId _subStateId;
};

/// Shows or hides what of the menus lies behind a fight.
class Behaviour_ToggleClearDepthPanel : public TrovTimedBehaviour {
public:
    explicit Behaviour_ToggleClearDepthPanel(bool toggleOn);

protected:
    BehaviourStatus OnUpdate(GameStateContext& context) override;

private:
    const bool _toggleOn;
};

/// Shows the home menu, or the screens from which the player left for a fight.
class Behaviour_ShowHomeMenu : public TrovBehaviour {
public:
    Behaviour_ShowHomeMenu() : TrovBehaviour("Behaviour_ShowHomeMenu") {}

protected:
    BehaviourStatus OnUpdate(GameStateContext& context) override;
};

/// Lets the labels of the interface find their texts, and keeps the back button from leaving the
/// screens that wait for the player or the game.
class Behaviour_SetupUIGlobals : public TrovTimedBehaviour {
public:
    Behaviour_SetupUIGlobals() : TrovTimedBehaviour("Behaviour_SetupUIGlobals") {}

protected:
    BehaviourStatus OnUpdate(GameStateContext& context) override;
};

}  // namespace game
