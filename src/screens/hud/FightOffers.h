#pragma once

namespace ui {

/// What the player can currently do with the fight, by a button or by a key.
struct FightOffers {
    bool Skip = false;   ///< skip the intro
    bool Pause = false;  ///< only if no other player has to wait
    bool Leave = false;  ///< until the fight is decided

    static FightOffers Now();
};

}  // namespace ui
