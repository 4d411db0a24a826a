#pragma once

#include "screens/battlepass/BattlePassWidgets.h"

namespace ui {

/// The active season, as the player stands in it: a title, the level with its XP, and the time that
/// is left. It follows the battle pass by itself.
class BattlePassSeasonDetails final : public TrovVisualElement {
protected:
    void ApplicationBind() override;

private:
    void ShowPass(const pursuits::BattlepassWithState& pass);

    std::optional<base::UtcTime> _end;
};

}  // namespace ui
