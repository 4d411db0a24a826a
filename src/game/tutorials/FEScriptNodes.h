#pragma once

#include <functional>
#include <memory>
#include <string>

#include "base/Subscription.h"
#include "simulation/core/Types.h"
#include "ui/foundation/screens/ScreenStateInfo.h"

namespace simulation {
class Session;
class TrovNode;
}  // namespace simulation

namespace game {

/// A script that runs, or one of its states. Several simulations have the same entities.
struct ScriptInstance {
    simulation::Session* Session = nullptr;
    simulation::EntityRef Entity;

    auto operator<=>(const ScriptInstance&) const = default;
};

/// Does for the player what a state of a script asks for, for as long as it lives. What comes of it
/// is reported to the script. Write one by deriving from it, and give it a row in the table of
/// `MakeFEStateNode`.
class FEScriptStateNode {
public:
    explicit FEScriptStateNode(const ScriptInstance& state) : _state(state) {}
    FEScriptStateNode(const FEScriptStateNode&) = delete;
    FEScriptStateNode& operator=(const FEScriptStateNode&) = delete;
    virtual ~FEScriptStateNode() = default;

    /// In each tick of the simulation.
    void Update();
    /// Before a fight, during which there are no more ticks: what this shows would lie on top of
    /// it. False if it is to be made anew after that.
    virtual bool Pause() { return false; }

protected:
    using ScreenCallback = std::function<void(const std::string& id, ui::ScreenStates state)>;

    const ScriptInstance& State() const { return _state; }

    /// The state ends, with an outcome unless that is 0. Once.
    void Advance(int outcome = 0);
    /// Reports an outcome and goes on.
    void Nudge(int outcome);
    void ShowSubgraph();
    void HideSubgraph();

    /// Tells of the screen that the player sees, now and after each change. Where overlays count,
    /// the topmost is taken for a screen that shows.
    void WatchScreens(bool withOverlays, ScreenCallback onScreen);
    /// `OnTimeoutElapsed` is called after that time; never if it isn't above 0.
    void StartTimeout(float seconds);

    virtual void OnTimeoutElapsed() {}
    virtual void OnUpdateNode() {}

    static bool IsGameplayActive();

private:
    void Flow(int outcome, bool keepAlive, int subgraph);

    const ScriptInstance _state;
    bool _isDone = false;
    double _timeoutEnd = 0;  ///< 0 for none
    base::Subscription _screens;
};

/// Null for a node that asks for nothing here.
std::unique_ptr<FEScriptStateNode> MakeFEStateNode(const simulation::TrovNode& node,
                                                   const ScriptInstance& state);
void ExecuteFEAction(const simulation::TrovNode& node, const ScriptInstance& script);

}  // namespace game
