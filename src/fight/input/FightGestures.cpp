/*
 * Combines swipes and two half-screen buttons into the actions of one frame. `Update` reads the
 * swipes first, then both buttons, and a swipe wins: its action is returned alone, and the rest of
 * that touch no longer counts as a tap or a hold. Without a swipe, a block can be joined by an
 * attack or a charge.
 */
#include "fight/input/FightGestures.h"

#include "engine/device/Device.h"

namespace fight {

using simulation::InputButtons;

// `Touches` has to be declared before the other members, which are built from it. A block counts
// as long at once, an attack after 0.2 seconds.
FightGestures::FightGestures(const engine::Input& input)
    : Touches(input),
      Swipes(Touches),
      BlockButton(Touches, 0, false),
      AttackButton(Touches, 0.2f, true) {
    PlaceButtons();
}

// The edges belong to both buttons: on a screen 1000 pixels wide, a finger at x = 500 is on each
// of them.
void FightGestures::PlaceButtons() {
    const engine::Device& device = engine::Device::Current();
    const float half = static_cast<float>(device.ScreenWidth) / 2;
    const float height = static_cast<float>(device.ScreenHeight);
    BlockButton.Bounds = {0, 0, half, height};
    AttackButton.Bounds = {half, 0, half, height};
}

FightGestures::Output FightGestures::Update(const Situation& situation) {
    PlaceButtons();
    Output output;
    const SwipeOutput swipe = output.Swipe = Swipes.Update(situation.Now);
    if (swipe.SwipeCount > 0) {
        switch (swipe.Direction) {
            case SwipeDirection::Left:
                output.Buttons = InputButtons::Dodge;
                break;
            case SwipeDirection::Right:
                output.Buttons = InputButtons::MediumAttack;
                break;
            case SwipeDirection::Up:
                output.Buttons = InputButtons::Launcher | InputButtons::Throw;
                break;
            case SwipeDirection::Down:
                output.TagIn = swipe.SwipeCount;
                break;
        }
    }
    // Both buttons are updated even in a frame with a swipe, so that their presses keep up with
    // the fingers, and before the sampling ends.
    const FightButtonOutput block = output.Block = BlockButton.Update(situation.Delta);
    const FightButtonOutput attack = output.Attack = AttackButton.Update(situation.Delta);
    Touches.EndSampling();

    if (swipe.SwipeCount > 0) {
        AttackButton.Cancel();
        // A dodge doesn't end a block.
        if (swipe.Direction != SwipeDirection::Left) BlockButton.Cancel();
        return output;
    }
    if (block.Pressed) output.Buttons = InputButtons::Block;
    if (attack.Released) {
        // A finger whose downward swipe still waits for a second finger didn't tap.
        if (!Swipes.HasPendingSwipeDown() && !attack.LongPressedReleased) {
            output.Buttons = output.Buttons | InputButtons::LightAttack;
        }
    } else if (attack.LongPressed) {
        if (situation.CanCharge) {
            output.Buttons = output.Buttons | InputButtons::ChargeUpAction;
        } else {
            output.Buttons = output.Buttons | InputButtons::LightAttack;
            // Finishes the press, so that holding on gives a single attack instead of one per
            // frame.
            AttackButton.Cancel();
        }
    }
    return output;
}

void FightGestures::Cancel() {
    Touches.Forget();
    Swipes.Cancel();
    // `Reset` instead of `Cancel`, since a finished press would swallow a finger that goes down in
    // the first frame after the pause.
    BlockButton.Reset();
    AttackButton.Reset();
}

}  // namespace fight
