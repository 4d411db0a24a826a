#pragma once

#include <functional>
#include <optional>

#include "engine/core/SceneBehaviourWithSubscriptions.h"
#include "fight/input/InputDebugTrace.h"

namespace fight {

class VisualFighter;

/// Passes the player's input to the fight. The player's team is always the left one. Since frames
/// and ticks aren't synchronous, a short press is kept until the next tick, and no two ticks
/// receive the same press.
class GameInput final : public engine::SceneBehaviourWithSubscriptions {
public:
    OBJECT_FIELDS(GameInput, Component)

    /// Returns null outside of fights.
    static GameInput* Instance();

    /// Returns whether a finger that goes down belongs to the UI.
    std::function<bool(const TouchInstance&)> IsOverUI;
    /// Returns the buttons that are pressed on other devices than the touchscreen. Called in each
    /// frame with input.
    std::function<simulation::InputButtons()> ProcessPlayerDebugInput;

    /// Reads the input. Call it in each frame before updating the simulation.
    void Sample();
    /// Returns the buttons for a new tick.
    simulation::InputButtons ConsumeSampledInput();

    // These do nothing outside of a fight or while it is paused.
    static void OnTagInClicked(bool isEnhanced = false);
    /// The simulation checks whether there is enough energy.
    static void OnSpecialButtonClicked(int index);
    static void SkipCinematic();

    // For developers.
    bool TouchControlsEnabled = true;  ///< if false, only the buttons of the UI work
    const FightGestures& Gestures() const { return *_gestures; }
    const InputDebugSnapshot& DebugSnapshot() const { return _debugSnapshot; }

    void OnCreate() override;

private:
    void ProcessInput(const VisualFighter& fighter, float delta);

    std::optional<FightGestures> _gestures;
    simulation::InputButtons _sampledInputs = simulation::InputButtons::None;
    float _pendingEdgeAge = 0;  // age in seconds of a short press that no tick has received
    InputDebugSnapshot _debugSnapshot;
};

}  // namespace fight
