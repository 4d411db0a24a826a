#include "screens/hud/FightOffers.h"

#include "ui/core/store/GameUIManager.h"

namespace ui {

FightOffers FightOffers::Now() {
    const auto fight = GameUIManager::Instance().Store.State();
    const auto is = [&](const char* state) {
        return fight->GameState == std::string("VisualWorldState") + state;
    };
    const bool isLocal = fight->IsNetworkGame == false;
    const bool isFight = is("Fight") || is("Countdown");
    return {.Skip = isLocal && is("Intro"),
            .Pause = isLocal && isFight && !fight->PausingDisabled,
            .Leave = isFight || is("Intro") || is("Cinematic") || is("WallBreak")};
}

}  // namespace ui
