/*
 * Fills the dialog for a fight's statistics with the lines from its data each time it is
 * initialised.
 */
#include "ui/modals/GameStatsModal.h"

#include "ui/core/strings/FightStrings.h"

namespace ui {

GameStatsModalScreenData::GameStatsModalScreenData(StatsLines stats) : StatsData(std::move(stats)) {
    Title = BannerStrings::BattleStats;
}

void GameStatsModal::OnInit() {
    ModalBase::OnInit();
    const auto data = std::dynamic_pointer_cast<const GameStatsModalScreenData>(Data());
    auto* const block = Q<StatsBlock>();
    if (!block) return;
    // Cleared before the check of the data, so that lines from an earlier showing disappear even
    // if the new data is missing or of another type.
    block->ClearStats();
    if (!data) return;
    for (const auto& line : data->StatsData) block->AddStat(line);
}

}  // namespace ui
