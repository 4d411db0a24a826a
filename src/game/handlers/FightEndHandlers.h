#pragma once

#include "base/Task.h"
#include "ui/core/messages/FightMessages.h"

namespace ui {
class PostMatchScreenData;
}

namespace game {

/// Reports the fight and shows its result. Where the server can't be reached, the player may try
/// that again or go on without rewards.
base::Task<> OnGameOver(ui::TrovFightOverMessage message);
/// That result, once nothing of the fight is to be sent any more; else null.
std::shared_ptr<ui::PostMatchScreenData> CompleteResult();
base::Task<> OnFinalizeFight(ui::TrovFinalizeFightMessage message);
/// The player leaves in any case.
base::Task<> OnGameForfeited(ui::TrovFightForfeitedMessage message);

}  // namespace game
