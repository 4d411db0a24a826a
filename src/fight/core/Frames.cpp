/*
 * Finds the fight's session by its runner ID and picks the frames of it that the view reads;
 * without a session the frame getters return null.
 */
#include "fight/core/Frames.h"

#include "simulation/session/Runners.h"

namespace fight {

Frames Frames::Of(const simulation::Session& session) {
    return {session.PreviousPredictedFrame(), session.PredictedFrame(),
            engine::Clamp01(static_cast<float>(session.InterpolationFactor()))};
}

namespace LattixUtils {

simulation::Session* GetLattixGame() {
    return simulation::Runners::Instance().Find(simulation::FIGHT_RUNNER).get();
}

const simulation::Frame* GetVerifiedFrame() {
    const simulation::Session* const game = GetLattixGame();
    return game ? game->VerifiedFrame() : nullptr;
}

const simulation::Frame* GetInterpolatedPredictedFrame() {
    const simulation::Session* const game = GetLattixGame();
    const Frames frames = game ? Frames::Of(*game) : Frames();
    // `Shown` would dereference a null `Curr`, which is what both a missing session and one that
    // hasn't started give.
    return frames.Curr ? &frames.Shown() : nullptr;
}

}  // namespace LattixUtils
}  // namespace fight
