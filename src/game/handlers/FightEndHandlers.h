#pragma once

#include "base/Task.h"
#include "ui/core/messages/FightMessages.h"

namespace ui {
class PostMatchScreenData;
}

namespace game {

/// Reports the end of a fight and shows the result. If the server can't be reached, the player can
/// try again or continue without rewards.
base::Task<> OnGameOver(ui::TrovFightOverMessage message);
/// Returns the data of the result screen once the fight has been finalized, or else null.
std::shared_ptr<ui::PostMatchScreenData> CompleteResult();
base::Task<> OnFinalizeFight(ui::TrovFinalizeFightMessage message);
/// Reports that the player has forfeited. The message's callback is called even if that fails.
base::Task<> OnGameForfeited(ui::TrovFightForfeitedMessage message);

}  // namespace game
