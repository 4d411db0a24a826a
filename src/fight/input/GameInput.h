#pragma once

#include <functional>
#include <optional>

#include "engine/core/SceneBehaviourWithSubscriptions.h"
#include "fight/input/InputDebugTrace.h"

namespace fight {

class VisualFighter;

/// Hands the player's wishes to the fight, in which he always has the left team. Frames and ticks
/// don't keep step: what is pressed for a moment waits for the next tick, and no tick gets it
/// twice.
class GameInput final : public engine::SceneBehaviourWithSubscriptions {
public:
    OBJECT_FIELDS(GameInput, Component)

    /// Null outside of a fight.
    static GameInput* Instance();

    /// Whether a finger that goes down belongs to the interface.
    std::function<bool(const TouchInstance&)> IsOverUI;
    /// What is pressed on other devices than the screen; asked in every sampled frame.
    std::function<simulation::InputButtons()> ProcessPlayerDebugInput;

    /// Reads the input, in every frame before the simulation.
    void Sample();
    /// The buttons of a new tick.
    simulation::InputButtons ConsumeSampledInput();

    // These do nothing outside of a fight.
    static void OnTagInClicked(bool isEnhanced = false);
    /// The simulation knows whether there is enough energy.
    static void OnSpecialButtonClicked(int index);
    static void SkipCinematic();

    // For developers.
    bool TouchControlsEnabled = true;  ///< otherwise the player can't do anything but press buttons
    const FightGestures& Gestures() const { return *_gestures; }
    const InputDebugSnapshot& DebugSnapshot() const { return _debugSnapshot; }

    void OnCreate() override;

private:
    void ProcessInput(const VisualFighter& fighter, float delta);

    std::optional<FightGestures> _gestures;
    simulation::InputButtons _sampledInputs = simulation::InputButtons::None;
    float _pendingEdgeAge = 0;  // seconds
    InputDebugSnapshot _debugSnapshot;
};

}  // namespace fight
