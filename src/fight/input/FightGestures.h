#pragma once

#include "fight/input/FightButton.h"
#include "fight/input/SwipeDetector.h"
#include "simulation/core/Input.h"

namespace fight {

/// Translates the player's touches into the actions of a fight. The left half of the screen blocks.
/// On the right half, a tap attacks and holding charges. Swipes dodge, attack, launch and tag in.
class FightGestures {
public:
    explicit FightGestures(const engine::Input& input);

    struct Output {
        simulation::InputButtons Buttons = simulation::InputButtons::None;
        int TagIn = 0;  ///< 1 for a tag-in, 2 for an enhanced one
        // The gestures behind these actions.
        SwipeOutput Swipe;
        FightButtonOutput Block, Attack;
    };
    struct Situation {
        float Delta = 0;
        double Now = 0;          ///< seconds of real time
        bool CanCharge = false;  ///< or is already charging
    };
    /// Called once a frame.
    Output Update(const Situation& situation);
    /// Called instead of `Update` while the fight is paused. Touches and unfinished gestures from
    /// before or during the pause are ignored.
    void Cancel();

    TouchDetector Touches;
    SwipeDetector Swipes;
    FightButton BlockButton, AttackButton;

private:
    void PlaceButtons();
};

}  // namespace fight
