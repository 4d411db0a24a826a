#pragma once

#include "pursuits/battlepasses/BattlepassWithState.h"
#include "ui/widgets/buttons/StandardButton.h"

namespace ui {

/// Leads to the battle pass, and tells of it: the season, the player's level and XP, and how many
/// levels have rewards that wait. Without a season it is locked.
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
