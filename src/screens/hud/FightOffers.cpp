#include "screens/hud/FightOffers.h"

#include "fight/core/Frames.h"
#include "simulation/fight/fighters/RoundResultUtils.h"
#include "simulation/session/Session.h"
#include "ui/core/store/GameUIManager.h"

namespace ui {

namespace {

/// Returns false once a team has won. A knockout doesn't end the fight if the team has another
/// hero.
bool IsRoundOpen() {
    const simulation::Session* const fight = fight::LattixUtils::GetLattixGame();
    const simulation::Frame* const frame = fight ? fight->PredictedFrame() : nullptr;
    return frame && !simulation::RoundResultUtils::IsRoundOver(*frame);
}

}  // namespace

FightOffers FightOffers::Now() {
    const auto fight = GameUIManager::Instance().Store.State();
    const auto is = [&](const char* state) {
        return fight->GameState == std::string("VisualWorldState") + state;
    };
    const bool isLocal = fight->IsNetworkGame == false;
    const bool isFight = is("Fight") || is("Countdown");
    return {.Skip = isLocal && is("Intro"),
            .Pause = isLocal && isFight && !fight->PausingDisabled,
            .Leave = isFight || is("Intro") || is("Cinematic") || is("WallBreak") ||
                     (is("Dead") && IsRoundOpen())};
}

}  // namespace ui
