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

/// A running script or one of its states. The session is included, because entities of different
/// simulations may be equal.
struct ScriptInstance {
    simulation::Session* Session = nullptr;
    simulation::EntityRef Entity;

    auto operator<=>(const ScriptInstance&) const = default;
};

/// Carries out one state of a script in the interface, for as long as the state is active, and
/// reports outcomes to the script. To add a node, derive from this class and add a row to the table
/// of `MakeFEStateNode`.
class FEScriptStateNode {
public:
    explicit FEScriptStateNode(const ScriptInstance& state) : _state(state) {}
    FEScriptStateNode(const FEScriptStateNode&) = delete;
    FEScriptStateNode& operator=(const FEScriptStateNode&) = delete;
    virtual ~FEScriptStateNode() = default;

    /// Called in each tick of the simulation.
    void Update();
    /// Called before a fight, during which the simulation doesn't tick and the node's overlays
    /// would cover the fight. Return false to destroy the node; it is then created again after the
    /// fight.
    virtual bool Pause() { return false; }

protected:
    using ScreenCallback = std::function<void(const std::string& id, ui::ScreenStates state)>;

    const ScriptInstance& State() const { return _state; }

    /// Ends the state and reports an outcome, unless that is 0. Only the first call has an effect.
    void Advance(int outcome = 0);
    /// Reports an outcome without ending the state.
    void Nudge(int outcome);
    void ShowSubgraph();
    void HideSubgraph();

    /// Calls `onScreen` for the current screen and after each change. With `withOverlays`, the
    /// topmost overlay counts as the current screen.
    void WatchScreens(bool withOverlays, ScreenCallback onScreen);
    /// Calls `OnTimeoutElapsed` after this time. Does nothing if `seconds` isn't positive.
    void StartTimeout(float seconds);

    virtual void OnTimeoutElapsed() {}
    virtual void OnUpdateNode() {}

    static bool IsGameplayActive();

private:
    void Flow(int outcome, bool keepAlive, int subgraph);

    const ScriptInstance _state;
    bool _isDone = false;
    double _timeoutEnd = 0;  ///< 0 if no timeout is running
    base::Subscription _screens;
};

/// Creates the handler of a state. Returns null if the node needs none.
std::unique_ptr<FEScriptStateNode> MakeFEStateNode(const simulation::TrovNode& node,
                                                   const ScriptInstance& state);
void ExecuteFEAction(const simulation::TrovNode& node, const ScriptInstance& script);

}  // namespace game
