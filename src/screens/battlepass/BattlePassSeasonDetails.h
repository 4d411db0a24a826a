#pragma once

#include "screens/battlepass/BattlePassWidgets.h"

namespace ui {

/// Shows the player's progress in the active season: the title, the level with its XP, and the time
/// left. Updates itself when the battle pass changes.
class BattlePassSeasonDetails final : public TrovVisualElement {
protected:
    void ApplicationBind() override;

private:
    void ShowPass(const pursuits::BattlepassWithState& pass);

    std::optional<base::UtcTime> _end;
};

}  // namespace ui
