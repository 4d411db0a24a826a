#pragma once

#include "pursuits/battlepasses/BattlepassWithState.h"
#include "ui/widgets/buttons/StandardButton.h"

namespace ui {

/// Opens the battle pass, and summarizes it: the season, the player's level and XP, and the number
/// of levels with unclaimed rewards. Locked while there is no season.
class BattlePassButton final : public StandardButton {
protected:
    void Bind() override;
    void ApplyEnabledState(const BaseButtonData& data) override;
    void OnClick(BaseButtonData& data) override;

private:
    void ShowPass(const pursuits::BattlepassPtr& pass);
    void ShowBadge();

    pursuits::BattlepassPtr _pass;
};

}  // namespace ui
