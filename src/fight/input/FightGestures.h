#pragma once

#include "fight/input/FightButton.h"
#include "fight/input/SwipeDetector.h"
#include "simulation/core/Input.h"

namespace fight {

/// What the player's fingers mean in a fight. The left half of the screen blocks; on the right one
/// a tap attacks and a finger that stays charges. Swipes dodge, attack, launch and tag in.
class FightGestures {
public:
    explicit FightGestures(const engine::Input& input);

    struct Output {
        simulation::InputButtons Buttons = simulation::InputButtons::None;
        int TagIn = 0;  ///< 1 for a tag-in, 2 for an enhanced one
        // What that was made of.
        SwipeOutput Swipe;
        FightButtonOutput Block, Attack;
    };
    struct Situation {
        float Delta = 0;
        double Now = 0;          ///< seconds of real time
        bool CanCharge = false;  ///< or does so already
    };
    /// Once a frame.
    Output Update(const Situation& situation);
    /// In place of that, while the fight stands still: what is held, touched or half done then
    /// isn't meant for it.
    void Cancel();

    TouchDetector Touches;
    SwipeDetector Swipes;
    FightButton BlockButton, AttackButton;

private:
    void PlaceButtons();
};

}  // namespace fight
