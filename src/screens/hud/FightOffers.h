#pragma once

namespace ui {

/// What the player may do with a fight as it stands now, whether by a button or by a key.
struct FightOffers {
    bool Skip = false;   ///< the intro
    bool Pause = false;  ///< only where nobody else has to wait
    bool Leave = false;  ///< until it is decided

    static FightOffers Now();
};

}  // namespace ui
